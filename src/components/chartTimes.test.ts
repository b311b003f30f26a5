/*
 * Checks which times get a label, over a week, a day and a series that misses the full hours.
 */
import { expect, test } from 'vitest'
import { timeLabels } from './chartTimes'

/**
 * The "Z" makes it UTC both ways, so the machine's time zone changes nothing.
 */
const row = (from: string, step: number, many: number) =>
  Array.from({ length: many }, (_, i) =>
    new Date(Date.parse(`${from}Z`) + i * step * 60_000).toISOString().slice(0, 19).replace('T', ' '),
  )
const labels = (times: string[]) =>
  timeLabels(times).flatMap((label, i) => (label ? [[times[i]!.slice(5, 16), label]] : []))

test('a week has a label for each midnight, a day for its full hours', () => {
  // 84 steps of two hours end on 01-06 at 08:00. 12-30 begins at 10:00 and stays bare.
  expect(labels(row('2026-12-30T10:00', 120, 84))).toEqual(
    ['12-31', '01-01', '01-02', '01-03', '01-04', '01-05', '01-06'].map((day) => [`${day} 00:00`, day]),
  )
  expect(labels(row('2026-12-31T13:45', 15, 96)).map(([, label]) => label)).toEqual(
    ['16', '20', '00', '04', '08', '12'].map((hour) => `${hour}:00`),
  )
  // another cloud measures at odd times
  expect(labels(row('2026-12-30T10:10', 105, 96))[0]).toEqual(['12-31 00:10', '12-31'])
})
