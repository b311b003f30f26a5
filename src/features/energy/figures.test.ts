/*
 * Checks how a change is rounded and how a typed price is read.
 */
import { expect, it } from 'vitest'
import { changeFigure, readPrice } from './figures'

it('tells a fall by its size', () => {
  expect(changeFigure(-6.24)).toEqual({ value: 6.2, isUp: false })
})

// The limit of 100 is tested before the digits are cut, so "100.001" is refused and not shortened
// to "100".
it.each([
  ['12.345', '12.34'],
  ['12.999', '12.99'],
  ['7.', '7'],
  ['0,85', '0.85'],
  ['.5', '0.5'],
  ['100', '100'],
  ['0', '0'],
  ['100.01', undefined],
  ['100.001', undefined],
  ['', undefined],
  ['-1', undefined],
  ['1e1', undefined],
  ['abc', undefined],
])('reads the price "%s" as %s', (typed, price) => {
  expect(readPrice(typed)).toBe(price)
})
