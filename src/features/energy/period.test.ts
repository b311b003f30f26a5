/*
 * Pins the date arithmetic for stepping through days, months and years, above all where months
 * differ in length and where the data ends.
 */
import { expect, it } from 'vitest'
import { sameDay } from '@/utils/days'
import { dateOf, datesOf, hasNext, nextOf } from './period'

// A day that the target month lacks becomes its last one: March 31 less a month is February 29 in
// 2024.
it.each([
  ['month', '2024-03-31', -1, '2024-02-29'],
  ['month', '2024-01-31', -1, '2023-12-31'],
  ['year', '2024-02-29', -1, '2023-02-28'],
  ['day', '2024-03-01', -1, '2024-02-29'],
  ['day', '2024-12-31', 1, '2025-01-01'],
] as const)('a %s from %s by %s', (step, date, by, expected) => {
  expect(sameDay(date, by, step)).toBe(expected)
})

it('covers whole periods', () => {
  expect(datesOf('day', '2024-02-10')).toEqual({ startDate: '2024-02-10', endDate: '2024-02-10' })
  expect(datesOf('month', '2024-02-10')).toEqual({ startDate: '2024-02-01', endDate: '2024-02-29' })
  expect(datesOf('year', '2024-02-10')).toEqual({ startDate: '2024-01-01', endDate: '2024-12-31' })
  expect([dateOf('day', '2024-05-20'), dateOf('month', '2023-07'), dateOf('year', '2022')]).toEqual([
    '2024-05-20',
    '2023-07-01',
    '2022-01-01',
  ])
})

it('stops at the newest data, by the period that is looked at', () => {
  // A month on would be 2024-05-25, beyond the newest data, so the latter wins.
  expect(nextOf('month', '2024-04-25', '2024-05-20')).toBe('2024-05-20')
  // Both dates are cut to "2024-05" and are equal, though days with data still follow; by day
  // there is a next one.
  expect(hasNext('month', '2024-05-01', '2024-05-20')).toBe(false)
  expect(hasNext('day', '2024-05-01', '2024-05-20')).toBe(true)
  expect(hasNext('year', '2023-12-31', '2024-05-20')).toBe(true)
})
