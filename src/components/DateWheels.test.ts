/*
 * Checks which numbers the date wheels offer and which text results, for a text that is handed in
 * and after a wheel was turned. Expected columns are written as the first and last number of each
 * wheel, from left to right. The clock is fixed before each test, because an empty text is read as
 * now.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dateText, type DateSet } from '@/utils/dates'
import { dateWheels, turnDate, type DateRules } from './DateWheels'

// Months count from 0 here, so now is 10 March 2026, 13:05:09; the rows with an empty text rely on
// it.
beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 2, 10, 13, 5, 9) }))
afterEach(() => void vi.useRealTimers())

/**
 * Keeps just the two ends of a wheel, so a gap between them would go unnoticed.
 */
const ends = (columns: readonly (readonly number[])[]) =>
  columns.map((all) => `${all[0]}-${all[all.length - 1]}`).join(' ')

// Equal bounds depend on whether they name a day. "2024-05-10" twice counts as no end, so the
// years run on to 2324; "2024-05" twice spans the 1st to the 31st and leaves that one month.
test.each<[string, DateSet, string, DateRules, string, string]>([
  [
    'the first month begins on the first day',
    'day',
    '2024-05-20',
    { min: '2024-05-10' },
    '2024-2299 5-12 10-31',
    '2024-05-20',
  ],
  ['a later month is whole', 'day', '2024-06-20', { min: '2024-05-10' }, '2024-2299 5-12 1-30', '2024-06-20'],
  [
    'the last month ends on the last day',
    'day',
    '2024-3-2',
    { min: '2024-1-10 00:00', max: '2024-3-5 00:00' },
    '2024-2024 1-3 1-5',
    '2024-03-02',
  ],
  ['no 29 February in 2100', 'day', '2100-02-01', {}, '1970-2299 1-12 1-28', '2100-02-01'],
  ['but in 2000', 'day', '2000-02-01', {}, '1970-2299 1-12 1-29', '2000-02-01'],
  ['before the first day: the first', 'day', '2020-01-01', { min: '2024-05-10' }, '2024-2299 5-12 10-31', '2024-05-10'],
  [
    'after the last day: the first',
    'day',
    '2029-01-01',
    { min: '2024-05-10', max: '2025-01-01' },
    '2024-2025 5-12 10-31',
    '2024-05-10',
  ],
  [
    'an end that is not after the start',
    'day',
    '2024-05-10',
    { min: '2024-05-10', max: '2024-05-10' },
    '2024-2324 5-12 10-31',
    '2024-05-10',
  ],
  ['one month alone', 'month', '2024-05', { min: '2024-05', max: '2024-05' }, '2024-2024 5-5', '2024-05'],
  ['an empty text is now', 'hour', '', {}, '1970-2299 1-12 1-31 0-23', '2026-03-10 13:00'],
  ['the current month of the first day', 'month', '', { min: '2026-03-10' }, '2026-2299 3-12', '2026-03'],
  ['a time of day', 'time', '7:05', {}, '0-23 0-59', '07:05'],
  ['seconds', 'minuteSecond', '05:09', {}, '0-59 0-59', '05:09'],
  [
    'every year',
    'day',
    '2024-07-01',
    { min: '2026-01-01', max: '2026-12-31', yearly: true },
    '2026-2026 1-12 1-31',
    '2026-07-01',
  ],
])('%s', (_, set, text, rules, columns, result) => {
  const wheels = dateWheels(set, text, rules)
  expect([ends(wheels.columns), wheels.text]).toEqual([columns, result])
})

// Parts are settled from left to right, and a corrected one decides what the next may be: 3 March
// 2024 with a start on 10 May first becomes month 5, and only then is day 3 raised to 10.
test.each<[string, DateSet, number[], DateRules, string]>([
  ['31 January to February', 'day', [2023, 2, 31], {}, '2023-02-01'],
  ['31 January to February, nearest', 'day', [2024, 2, 31], { nearest: true }, '2024-02-29'],
  ['back into the first year', 'day', [2024, 3, 3], { min: '2024-05-10' }, '2024-05-10'],
  [
    'October into a year that ends in June',
    'month',
    [2022, 10],
    { min: '2020-03', max: '2022-06', nearest: true },
    '2022-06',
  ],
])('turning %s', (_, set, shown, rules, result) => expect(turnDate(set, shown, rules).text).toBe(result))

test('the date is that of the moment, not of the start of the app', () => {
  // The clock moves after the import, so a date computed while the module loads would fail here.
  vi.setSystemTime(new Date(2027, 0, 1))
  expect(dateText('day')).toBe('2027-01-01')
})
