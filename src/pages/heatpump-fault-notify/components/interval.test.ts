/*
 * Checks the way from minutes to wheel positions and back. Position 0 means one hour, so 150
 * minutes give [1, 30]; 30 comes back as 60 and 9999 as 2880.
 */
import { expect, test } from 'vitest'
import { toMinutes, toWheels } from './interval'

test.each([
  [60, [0, 0], 60],
  [150, [1, 30], 150],
  [2880, [47, 0], 2880],
  [30, [0, 0], 60],
  [9999, [47, 0], 2880],
])('%i minutes', (minutes, wheels, sent) => {
  expect(toWheels(minutes)).toEqual(wheels)
  expect(toMinutes(toWheels(minutes))).toBe(sent)
})

test('after 48 hours no minutes count, whatever their wheel showed before', () => {
  expect(toMinutes([47, 30])).toBe(2880)
})
