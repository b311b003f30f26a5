/*
 * Puts each text through `phoneFault` twice, with `domestic` true and then false; a result of
 * undefined means that the number is good.
 */
import { expect, test } from 'vitest'
import { phoneFault } from './phone'

test.each([
  ['13812345678', true, true],
  ['0571-88888888', true, true],
  ['12812345678', false, true],
  ['+4940123456', false, true],
  ['-', false, false],
  ['+49 40 1234', false, true],
  ['123', false, false],
])('"%s" can be called: at home %s, overseas %s', (text, home, overseas) => {
  expect(!phoneFault(text, true)).toBe(home)
  expect(!phoneFault(text, false)).toBe(overseas)
})
