/*
 * Checks the dial in both directions, from a point to a value and back, and the single steps at
 * the ends of the range.
 */
import { describe, expect, it } from 'vitest'
import { pointOf, stepped, valueAt, type DialRange } from './dial'

const whole: DialRange = { min: 16, max: 30 }
const half: DialRange = { ...whole, half: true }

// The top is half of the sweep: 16 + 0.5 * 14 = 23.
describe('the value under a finger', () => {
  it.each([
    ['the top', { x: 100, y: 10 }, 23],
    ['the left half of the gap', { x: 90, y: 190 }, 16],
    ['the right half of the gap', { x: 110, y: 190 }, 30],
    ['six o’clock', { x: 100, y: 190 }, 30],
    ['the centre', { x: 100, y: 100 }, undefined],
  ])('%s', (_place, point, value) => expect(valueAt(point, whole)).toBe(value))

  // From .25 to .75 the half degree wins; outside that the value goes up to the next whole one.
  it.each([
    [20.1, 21],
    [20.25, 20.5],
    [20.75, 20.5],
    [20.8, 21],
    [20, 20],
  ])('%d in half degrees is %d', (raw, value) => expect(valueAt(pointOf(raw, half), half)).toBe(value))

  it('finds every value of the scale again', () => {
    // Fails without the rounding in `valueAt`, where a tiny excess would be lifted to the next
    // degree.
    for (let value = 16; value <= 30; value++) expect(valueAt(pointOf(value, whole), whole)).toBe(value)
  })
})

it.each([
  [30, 1, whole, 30],
  [29.5, 1, whole, 29.5],
  [16.5, -1, half, 16],
  [16, -1, half, 16],
] as const)('a step from %d by %d never leaves the range', (value, direction, range, result) =>
  expect(stepped(value, direction, range)).toBe(result),
)
