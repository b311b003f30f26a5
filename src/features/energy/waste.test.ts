/*
 * Checks the date ranges asked for around the ends of months.
 */
import { expect, it } from 'vitest'
import { lastMonths, thisMonth } from './waste'

// The range ends the day before this month begins, hence on February 29 in 2024.
it.each([
  ['2025-03-10', '2024-03-01', '2025-02-28', '2025-03-31'],
  ['2025-01-31', '2024-01-01', '2024-12-31', '2025-01-31'],
  ['2024-03-31', '2023-03-01', '2024-02-29', '2024-03-31'],
])('asks for whole months on %s', (today, from, to, end) => {
  expect(lastMonths(today)).toEqual({ startDate: from, endDate: to })
  expect(thisMonth(today).endDate).toBe(end)
})
