/*
 * Checks `reminderFor` row by row: a company's status, the settings and the moment go in, and the
 * expected reminder comes out, or undefined where nobody is to be reminded.
 */
import { expect, it } from 'vitest'
import { reminderFor } from './certification'

const before = { remind: 'true', deadline: '2026-06-30 00:00:00' }
/**
 * Neither these moments nor the deadline name a time zone, so all are read as local time and
 * compare alike wherever the tests run.
 */
const now = Date.parse('2026-06-01T00:00:00')
const after = Date.parse('2026-07-01T00:00:00')

// A missing deadline parses to NaN, which is less than no moment, so that row expects `late:
// false` even at `after`.
it.each([
  ['not certified', 0, before, now, { about: 'missing', late: false }],
  ['refused, too late', 3, before, after, { about: 'refused', late: true }],
  ['under review, in time', 2, before, now, undefined],
  ['under review, too late', 2, before, after, { about: 'review', late: true }],
  ['certified', 1, before, after, undefined],
  ['switched off', 0, { ...before, remind: 'FALSE' }, after, undefined],
  ['without a deadline', 0, {}, after, { about: 'missing', late: false }],
  ['a company that nobody knows', undefined, before, after, undefined],
] as const)('reminds a company that is %s', (_, status, rules, at, reminder) =>
  expect(reminderFor(status, rules, at)).toEqual(reminder),
)
