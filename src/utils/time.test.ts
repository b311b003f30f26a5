import { afterEach, expect, it, vi } from 'vitest'
import { getTZLabel, offsetUTC, timestampToTime } from './time'

afterEach(() => vi.restoreAllMocks())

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
