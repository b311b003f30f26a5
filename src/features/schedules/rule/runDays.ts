import dayjs from 'dayjs'
import { rangeMarks } from './except'
import { dayOff, knowsHolidays, loadHolidays } from './holidays'
import { dateText } from '@/utils/dates'
import { addDays } from '@/utils/days'
import { daysOf, excludedParts, type Period, type Repeat } from './rule'
import { comingPeriod } from './terms'

type Times = Period & Partial<Repeat> & { excludeDate?: string }

function runsOn(day: string, times: Times): boolean {
  const { repeatMode, scheduleRule, ignoreHoliday, excludeDate } = times
  const { start, end } = comingPeriod(times, day)
  if (day < start || day > end) return false
  if (rangeMarks(excludedParts(excludeDate), day).length) return false
  const off = dayOff(day)
  if (repeatMode === 4) return off === 'free'
  if (repeatMode === 2 && off) return off === 'worked'
  if (ignoreHoliday && off === 'free') return false
  return daysOf(scheduleRule).includes(dayjs(day).day() || 7)
}

/** Whether the days of a schedule depend on public holidays that only the cloud knows. */
export const byUnknownHolidays = ({ repeatMode, ignoreHoliday }: Partial<Repeat>) =>
  !knowsHolidays && (repeatMode === 2 || repeatMode === 4 || !!ignoreHoliday)

/** How many days to look ahead: whatever runs at all runs once a year. */
const MOST = 400

/** the first day of its period on which there still is time for a run */
function firstAhead(times: Times, runTime: string, now: string): string {
  const [today = '', time = ''] = now.split(' ')
  const next = runTime > time ? today : addDays(today, 1)
  const { start } = comingPeriod(times, next)
  return start > next ? start : next
}

/** The next day on which a schedule, or its command of a certain time, runs. */
export async function nextRun(times: Times, runTime = '24:00', now = dateText('minute')): Promise<string | undefined> {
  const first = firstAhead(times, runTime, now)
  await loadHolidays(first.slice(0, 4), String(Number(first.slice(0, 4)) + 1))
  for (let i = 0, day = first; i < MOST; i++, day = addDays(day, 1)) if (runsOn(day, times)) return day
  return undefined
}

/** The same for a stored schedule, also if only the cloud knows on which days it runs: `runs` gives them for a span. */
export async function nextStoredRun(
  times: Times,
  runTime: string,
  runs: (start: string, end: string) => Promise<readonly string[]>,
): Promise<string | undefined> {
  if (!byUnknownHolidays(times)) return nextRun(times, runTime)
  let start = firstAhead(times, runTime, dateText('minute'))
  for (let i = 0; i < MOST; i += 31, start = addDays(start, 31)) {
    const [day] = await runs(start, addDays(start, 30))
    if (day) return day
  }
  return undefined
}

/** Whether a schedule, or its command of a certain time, still runs on any day of its period. */
export const everRuns = async (times: Times, runTime?: string, now?: string): Promise<boolean> =>
  times.alwaysEnable || (times.repeatMode === 4 && !knowsHolidays) || !!(await nextRun(times, runTime, now))

/**
 * When a schedule switches units on, and when off again: never, if `off` is missing. Where only the cloud knows the days
 * between, because they are public holidays, these are times without a day.
 */
export interface LongRun {
  on: string
  off?: string
  /** public holidays that only the cloud knows may make it longer */
  holidays: boolean
}

/**
 * Whether a schedule that switches on and off leaves units on for more than a day. All its days have the same commands:
 * this happens where the last of them switches on, and the next day has none.
 */
export async function longRun(
  times: Times,
  commands: readonly { runTime: string; on: boolean }[],
): Promise<LongRun | undefined> {
  const day = commands.toSorted((a, b) => a.runTime.localeCompare(b.runTime))
  const { runTime: off } = day.find((one) => !one.on) ?? {}
  const last = day.at(-1)
  if (!off || !last?.on) return undefined
  const { runTime: on } = day[day.findLastIndex((one) => !one.on) + 1]!
  const holidays = byUnknownHolidays(times)
  const first = await nextRun(times, last.runTime)
  for (let from = first, i = 0; from && (!times.alwaysEnable || i < MOST); i++) {
    const to = await nextRun(times, off, `${from} ${last.runTime}`)
    if (to !== addDays(from, 1)) return { on: `${from} ${on}`, off: to && `${to} ${off}`, holidays }
    from = to
  }
  return holidays ? { on, off, holidays } : undefined
}
