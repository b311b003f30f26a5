/*
 * Checks that file names come out readable, or unchanged where they cannot be decoded.
 */
import { expect, test } from 'vitest'
import { addressOf, fileAt } from './address'

// In the second row only the space becomes `%20`, so the lone "%" survives decoding.
test.each([
  ['/files/%E5%8D%8F%E8%AE%AE.pdf?sign=1%2F2', '协议.pdf'],
  ['/files/50% off.pdf', '50% off.pdf'],
  ['/files/%D0%AD%D2%E9.pdf', '%D0%AD%D2%E9.pdf'],
  ['/files/', ''],
])('the file at %s is called "%s"', (address, name) =>
  expect(fileAt(addressOf(address, 'https://files.example')!)).toBe(name),
)
