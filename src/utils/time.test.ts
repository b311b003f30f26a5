import { afterEach, expect, it, vi } from 'vitest'
import { getTZLabel, keepTimeOf, offsetUTC, timestampToTime } from './time'

afterEach(() => {
  vi.restoreAllMocks()
  vi.unstubAllEnvs()
})

it('writes local time with two digits each', () => {
  expect(timestampToTime(new Date(2026, 2, 9, 8, 5, 0).getTime())).toBe('2026-03-09 08:05:00')
  expect(timestampToTime(0)).toBe('')
})

it.each([
  [8, 'GMT+08:00', 0, 'Start'],
  [1, 'GMT+08:00', -7, 'Start (GMT+08:00)'],
  [-5, 'GMT-05:00', 0, 'Start'],
  [5.5, 'GMT+05:30', 0, 'Start'],
  [1, 'GMT-03:30', 4.5, 'Start (GMT-03:30)'],
  [2, undefined, 2, 'Start ()'],
])('phone at UTC%d, project in %s', (phone, gmtZoneId, ahead, label) => {
  vi.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(-phone * 60)
  expect(offsetUTC({ gmtZoneId })).toBe(ahead)
  expect(getTZLabel({ gmtZoneId }, 'Start')).toBe(label)
})

it('tells the hour that the zone of the phone leaves out in spring', () => {
  vi.stubEnv('TZ', 'Europe/Berlin')
  keepTimeOf(() => ({ gmtZoneId: 'GMT+01:00' }))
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
