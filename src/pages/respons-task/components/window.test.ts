/*
 * Puts the deadline into `confirmLimitTime`, exactly `left` after the given now, so no case
 * depends on the real clock.
 */
import { expect, test } from 'vitest'
import { windowOf } from './window'

test.each([
  [1, 601_000, { still: 'min', left: 10 }],
  [2, 600_999, { still: 's', left: 600 }],
  [1, 500, { still: 's', left: 0 }],
  [1, 0, { never: false }],
  [0, 300_000, { never: true }],
])('a task of level %i with %i ms left', (responseLevel, left, window) => {
  expect(windowOf({ responseLevel, confirmLimitTime: 1e12 + left }, 1e12)).toEqual(window)
})
