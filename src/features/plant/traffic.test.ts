/*
 * Checks the used share and the remainder of a data plan at their limits.
 */
import { expect, it } from 'vitest'
import { restOf, shareOf } from './traffic'

it.each([
  [25.5, 100, 25.5, '74.50MB'],
  [120, 100, 100, '0.00MB'],
  [0, 100, 0, '100.00MB'],
  [5, 0, 100, '0.00MB'],
])('%s of %s MB fill %s %% of the plan and leave %s', (trafficValue, dataPlan, share, rest) => {
  // With a plan of 0, 5 / 0 is Infinity, which is capped at 100.
  expect(shareOf({ trafficValue, dataPlan })).toBe(share)
  expect(restOf({ trafficValue, dataPlan })).toBe(rest)
})
