/*
 * Checks which visits the repair form offers as the day goes on.
 */
import { expect, test } from 'vitest'
import { visits } from './repair'

// At 13 the morning is over, but both times that end at 18 remain; at 18 today has none left and
// drops out, which leaves six days.
test.each([
  [8, 7, 'all am pm', '2026-12-30'],
  [13, 7, 'all pm', '2026-12-30'],
  [18, 6, 'all am pm', '2026-12-31'],
])('at %i o’clock only later visits are offered', (hour, days, slots, first) => {
  const found = visits(new Date(2026, 11, 30, hour))
  expect(found).toHaveLength(days)
  expect(found[0]!.slots.map(({ text }) => text.split('.').at(-1)).join(' ')).toBe(slots)
  expect(found[0]!.slots.at(-1)).toMatchObject({ from: `${first} 12:00:00`, until: `${first} 18:00:00` })
  expect(found.at(-1)).toMatchObject({ date: '2027-01-05', weekday: 'page.repair.tue' })
})
