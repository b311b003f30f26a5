/*
 * Checks on which days a schedule still runs, which left-out days matter to its period, and when
 * units stay on for more than a day. Holidays come from the small table below instead of the
 * cloud. `everRuns` gets its current time as an argument, but `longRun` reads the clock itself, so
 * its test fakes the date.
 */
import { expect, it, vi } from 'vitest'
import { repeatOf } from './rule'
import { everRuns, longRun } from './runDays'
import { excludedIn } from './terms'

// Thursday and Friday are free, Saturday is worked instead
const off: Record<string, string> = { '2026-10-01': 'free', '2026-10-02': 'free', '2026-10-10': 'worked' }
// Vitest lifts this above the imports, so `off` may only be read inside `dayOff`, when a test
// calls it. With `knowsHolidays` true, mode 4 is decided by these days too.
vi.mock('./holidays', () => ({
  knowsHolidays: true,
  loadHolidays: () => Promise.resolve(),
  dayOff: (day: string) => off[day],
}))

it.each([
  ['a Monday within six days of Wednesday', '2026-09-02', '2026-09-07', repeatOf(0, [1]), true],
  ['the last Wednesday was yesterday', '2026-08-01', '2026-09-08', repeatOf(0, [3]), false],
  ['no Monday from Wednesday to Sunday', '2026-09-02', '2026-09-06', repeatOf(0, [1]), false],
  ['a holiday first, a working day later', '2026-10-01', '2026-10-05', repeatOf(2), true],
  ['holidays alone are no working days', '2026-10-01', '2026-10-02', repeatOf(2), false],
  ['a Saturday that is worked', '2026-10-10', '2026-10-10', repeatOf(2), true],
  ['a weekend', '2026-09-05', '2026-09-06', repeatOf(2), false],
  ['a Thursday, but it is free', '2026-10-01', '2026-10-06', repeatOf(0, [4], true), false],
  ['the same Thursday, holidays included', '2026-10-01', '2026-10-06', repeatOf(0, [4]), true],
  [
    'the only Monday left out',
    '2026-09-02',
    '2026-09-09',
    { ...repeatOf(0, [1]), excludeDate: '2026-09-06~2026-09-07' },
    false,
  ],
  ['no holiday', '2026-09-01', '2026-09-30', repeatOf(4), false],
])('%s', async (_, startDate, endDate, repeat, runs) => {
  // "24:00" sorts after any time of day, so today, 2026-09-03, still counts as a day to run.
  expect(await everRuns({ startDate, endDate, ...repeat }, '24:00', '2026-09-03 10:16')).toBe(runs)
  // A yearly schedule counts as running without a look at its days, even in the rows that give
  // false above.
  expect(await everRuns({ startDate, endDate, ...repeat, alwaysEnable: true })).toBe(true)
})

it.each([
  ['today, at a time to come', '2026-09-03', '10:17', '', true],
  ['today, at a time that is over', '2026-09-03', '10:16', '', false],
  ['tomorrow too', '2026-09-04', '00:00', '', true],
  ['tomorrow, but it is left out', '2026-09-04', '00:00', '2026-09-04', false],
])('only %s', async (_, endDate, runTime, excludeDate, runs) => {
  const times = { startDate: '2026-09-01', endDate, excludeDate, ...repeatOf(1) }
  // A run must be later than now: 10:17 still counts today, but 10:16 moves the search to
  // 2026-09-04, past the end of the period.
  expect(await everRuns(times, runTime, '2026-09-03 10:16')).toBe(runs)
})

it.each([
  ['once', ['2026-11-15~2026-12-02', '2026-12-25', '2027-03-31'], { startDate: '2026-12-01', endDate: '2027-03-31' }],
  [
    'every winter',
    ['2026-12-25', '2027-02-28~2027-03-09', '2028-12-25'],
    { startDate: '2026-12-01', endDate: '2026-03-01', alwaysEnable: true },
  ],
])('days stay left out of a period that comes %s, as long as they lie in it', (_, inside, period) => {
  // The first span ends the day before the period begins, and the last starts after it has ended.
  // Spans that overlap it only in part are kept whole. In the yearly row, 2028-12-25 is held
  // against the winter from 2028-12-01 to 2029-03-01.
  const all = ['2026-11-15~2026-11-30', ...inside, '2027-04-01~2027-04-02']
  expect(excludedIn(all.join(','), period)).toBe(inside.join(','))
})

const NIGHT = '22:00 06:00'
const year = { startDate: '2026-09-01', endDate: '2027-08-31' }
// At 22:30 on Thursday the 22:00 run is over, so the search starts on Friday 2026-09-04. On
// working days the next 06:00 is Monday's, hence a stretch from 2026-09-04 22:00 to 2026-09-07
// 06:00. In the 07:00 12:00 20:00 row the stretch starts at 20:00, the first ON after the last
// OFF, and lasts until 12:00 a week later.
it.each([
  ['a day', '08:00 18:00', { ...year, ...repeatOf(2) }, undefined],
  ['nothing is ever switched off', '22:00', { ...year, ...repeatOf(2) }, undefined],
  ['nights of working days', NIGHT, { ...year, ...repeatOf(2) }, '2026-09-04 22:00 to 2026-09-07 06:00'],
  ['every night, until the end', NIGHT, { ...year, ...repeatOf(1) }, '2027-08-31 22:00 to undefined'],
  ['every night of every year', NIGHT, { ...year, ...repeatOf(1), alwaysEnable: true }, undefined],
  [
    'nights over New Year, every year',
    NIGHT,
    { startDate: '2026-12-20', endDate: '2027-01-10', alwaysEnable: true, ...repeatOf(1) },
    '2027-01-10 22:00 to 2027-12-20 06:00',
  ],
  [
    'a day left out',
    NIGHT,
    { ...year, ...repeatOf(1), excludeDate: '2026-12-25~2026-12-26' },
    '2026-12-24 22:00 to 2026-12-27 06:00',
  ],
  [
    'public holidays left out',
    NIGHT,
    { ...year, ...repeatOf(0, [1, 2, 3, 4, 5, 6, 7], true) },
    '2026-09-30 22:00 to 2026-10-03 06:00',
  ],
  [
    'again before the night',
    '07:00 12:00 20:00',
    { ...year, ...repeatOf(0, [1]) },
    '2026-09-07 20:00 to 2026-09-14 12:00',
  ],
  ['the last evening is over', NIGHT, { startDate: '2026-09-01', endDate: '2026-09-03', ...repeatOf(1) }, undefined],
])('units stay on too long: %s', async (_, clock, times, long) => {
  // Only `Date` is faked, so real timers keep working while `longRun` is awaited.
  vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-09-03T22:30') })
  const commands = clock.split(' ').map((runTime) => ({ runTime, on: !['06:00', '12:00', '18:00'].includes(runTime) }))
  const run = await longRun(times, commands)
  // A stretch that nothing ends has no `off`, which prints as "undefined"; no long stretch at all
  // gives undefined itself.
  expect(run && `${run.on} to ${run.off}`).toBe(long)
  vi.useRealTimers()
})
