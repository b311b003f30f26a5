/*
 * Covers the edges: 601 whole seconds give 10 minutes, 600.999 count as 600 seconds, and half a
 * second still leaves 0 seconds.
 */
import { expect, test } from 'vitest'
import { rejectTimeOf } from './rejectTime'

test.each([
  [1, 601_000, { unit: 'min', left: 10 }],
  [2, 600_999, { unit: 's', left: 600 }],
  [1, 500, { unit: 's', left: 0 }],
  [1, 0, { never: false }],
  [0, 300_000, { never: true }],
])('a task of level %i with %i ms left', (responseLevel, left, time) => {
  expect(rejectTimeOf({ responseLevel }, 1e12 + left, 1e12)).toEqual(time)
})
