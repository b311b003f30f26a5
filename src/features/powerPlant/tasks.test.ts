/*
 * Checks the wording of achieved power and of the response rate, with missing and zero figures.
 */
import { expect, test } from 'vitest'
import { achieved, responseRate } from './tasks'

test.each([
  [12, 40, '12KW(30.00%)'],
  [0, 40, '-'],
  [12, undefined, '-'],
])('%s kW of %s is told as %s', (actualActiveCount, activeTarget, text) =>
  expect(achieved({ actualActiveCount, activeTarget })).toBe(text),
)

test.each([
  [5, 2, '40.0', '40'],
  [3, 2, '66.7', '66'],
  [0, 0, '0', '0'],
])('of %i tasks %i were answered', (allTaskNum, projectTaskNum, exact, whole) => {
  // 2 of 3 is 66.66…: one decimal rounds it to 66.7, none cuts it to 66.
  expect(responseRate({ allTaskNum, projectTaskNum }, 1)).toBe(exact)
  expect(responseRate({ allTaskNum, projectTaskNum })).toBe(whole)
})
