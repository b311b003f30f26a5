import { dayText, localText, now } from '../core/clock'
import { dayOff } from './holidays'

const DAY = 86_400_000

/** On which days a schedule runs. */
export interface Repeat {
  startDate: string
  endDate: string
  /** the period comes again every year, and may reach over New Year */
  alwaysEnable: boolean
  excludeDate: string
  repeatMode: number
  scheduleRule: string
  ignoreHoliday: boolean
}

/** Whether it runs on a day, "YYYY-MM-DD". Calendars, the check for conflicts and the commands all ask here. */
export function runsOn(one: Repeat, day: string): boolean {
  const yearly = one.alwaysEnable ? 5 : 0
  const [from, to, at] = [one.startDate.slice(yearly), one.endDate.slice(yearly), day.slice(yearly)]
  if (from <= to ? at < from || at > to : at < from && at > to) return false
  const holds = (part: string) => {
    const [first = '', last = first] = part.split('~')
    return first && day >= first && day <= last
  }
  if (one.excludeDate && one.excludeDate.split(',').some(holds)) return false
  const off = dayOff(day)
  if (one.repeatMode === 4) return off === 0
  if (one.repeatMode === 2 && off !== undefined) return off === 1
  if (off === 0 && one.ignoreHoliday) return false
  return one.scheduleRule.slice(10).includes(String(new Date(`${day}T00:00Z`).getUTCDay() || 7))
}

export function daysFrom(first: string, last: string): string[] {
  const from = Date.parse(`${first}T00:00Z`)
  const many = Math.floor((Date.parse(`${last}T00:00Z`) - from) / DAY) + 1
  return Array.from({ length: Math.min(Math.max(many || 0, 0), 800) }, (_, i) => dayText(from + i * DAY, 0))
}

/** The first day, beginning with `from`, on which all of these run. Whatever runs at all runs within a year. */
export function nextDay(from: string, ...all: readonly Repeat[]): string | undefined {
  const fixed = all.filter(({ alwaysEnable }) => !alwaysEnable)
  const first = [from, ...fixed.map(({ startDate }) => startDate)].sort().at(-1)!
  const last = [dayText(Date.parse(first) + 400 * DAY, 0), ...fixed.map(({ endDate }) => endDate)].sort()[0]!
  return daysFrom(first, last).find((day) => all.every((one) => runsOn(one, day)))
}

export const neverRuns = (one: Repeat) => nextDay(one.startDate, one) === undefined

/** The first day on which a time of day is still to come: today or tomorrow. */
export function dayAhead(runTime: string, zone: number): string {
  const [today = '', time = ''] = localText(now(), zone).split(' ')
  return runTime > time.slice(0, 5) ? today : dayText(now() + DAY, zone)
}

export function momentOf(day: string, runTime: string, zone: number): number {
  const [hour, minute] = runTime.split(':').map(Number)
  return Date.parse(`${day}T00:00Z`) + ((hour! - zone) * 60 + minute!) * 60_000
}
