/*
 * Checks the project's clock against phones in various zones, both written out and read back to a
 * moment. The phone's zone is faked per case, and the project comes from `keepTimeOf`, whose
 * setting lives in the module and outlasts a test. So the tests that set a project end by taking
 * it away again.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { getTZLabel, keepTimeOf, momentOf, timestampToTime } from './time'

afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllEnvs()
})

it('writes local time with two digits each', () => {
  // Without a project both sides go by the phone's zone, so this holds on a machine in whatever
  // zone.
  expect(timestampToTime(new Date(2026, 2, 9, 8, 5, 0).getTime())).toBe('2026-03-09 08:05:00')
  expect(timestampToTime(0)).toBe('')
})

it.each([
  [8, 'GMT+08:00', 'Start'],
  [1, 'GMT+08:00', 'Start (GMT+08:00)'],
  [-5, 'GMT-05:00', 'Start'],
  [5.5, 'GMT+05:30', 'Start'],
  [1, 'GMT-03:30', 'Start (GMT-03:30)'],
  [2, undefined, 'Start ()'],
])('phone at UTC%d, project in %s', (phone, gmtZoneId, label) => {
  // The offset counts minutes from local time to UTC, so UTC+8 is -480.
  vi.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(-phone * 60)
  expect(getTZLabel({ gmtZoneId }, 'Start')).toBe(label)
})

it('tells the hour that the zone of the phone leaves out in spring', () => {
  vi.stubEnv('TZ', 'Europe/Berlin')
  keepTimeOf(() => ({ gmtZoneId: 'GMT+01:00' }))
  // Berlin jumps from 02:00 to 03:00 at 01:00Z that day, so 02:10 can't come from a local `Date`.
  expect(timestampToTime(Date.parse('2027-03-28T01:10Z'))).toBe('2027-03-28 02:10:00')
  keepTimeOf(() => undefined)
})

it.each([
  ['2026-12-23T17:00Z', 'Asia/Shanghai', 'GMT+01:00', '2026-12-23 18:00:00'],
  ['2026-12-23T17:00Z', 'Pacific/Honolulu', 'GMT+08:00', '2026-12-24 01:00:00'],
  ['2026-12-31T23:45Z', 'America/New_York', 'GMT+05:30', '2027-01-01 05:15:00'],
])('at %s a phone in %s shows the clock of a project in %s', (moment, phone, gmtZoneId, there) => {
  vi.stubEnv('TZ', phone)
  keepTimeOf(() => ({ gmtZoneId }))
  expect(timestampToTime(Date.parse(moment))).toBe(there)
  expect(timestampToTime(there), 'the cloud told it in this time').toBe(there)
  keepTimeOf(() => undefined)
})

it.each([
  [1_798_066_800_000, '2026-12-24 01:00:00'],
  ['1798066800000', '2026-12-24 01:00:00'],
  ['2026-12-23T23:00:00.000+0000', '2026-12-24 01:00:00'],
  ['2026-12-23T23:00:00Z', '2026-12-24 01:00:00'],
  ['2026-12-24 07:00:00+08:00', '2026-12-24 01:00:00'],
  ['2026-12-24T01:00:00', '2026-12-24 01:00:00'],
  ['2026/12/24 1:00', '2026-12-24 01:00:00'],
  ['2026-12-24', '2026-12-24 00:00:00'],
  ['yesterday', 'yesterday'],
])('reads the time %s wherever the phone is', (told, time) => {
  vi.stubEnv('TZ', 'Pacific/Honolulu')
  keepTimeOf(() => ({ gmtZoneId: 'GMT+02:00' }))
  expect(timestampToTime(told)).toBe(time)
  // The way back: 01:00 less two hours is 23:00Z the day before. Midnight and the unreadable text
  // stand for no such moment.
  if (time.startsWith('2026-12-24 01')) expect(momentOf(time)).toBe(1_798_066_800_000)
  keepTimeOf(() => undefined)
})
