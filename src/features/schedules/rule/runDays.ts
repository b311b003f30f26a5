import dayjs from 'dayjs'
import { rangeMarks } from './except'
import { dayOff, knowsHolidays, loadHolidays } from './holidays'
import { dateText } from '@/utils/dates'
import { addDays } from '@/utils/days'
import { daysOf, excludedParts, type Period, type Repeat } from './rule'
import { comingPeriod } from './terms'

type Times = Period & Partial<Repeat> & { excludeDate?: string }

function runsOn(day: string, { repeatMode, scheduleRule, ignoreHoliday, excludeDate }: Times): boolean {
  if (rangeMarks(excludedParts(excludeDate), day).length) return false
  const off = dayOff(day)
  if (repeatMode === 4) return off === 'free'
  if (repeatMode === 2 && off) return off === 'worked'
  if (ignoreHoliday && off === 'free') return false
  return daysOf(scheduleRule).includes(dayjs(day).day() || 7)
}

/** How many days to look ahead: whatever runs at all runs once a year. */
const MOST = 400

/** The days among which the next run is: from the first on which there is time for it. */
function daysAhead(times: Times, runTime: string, now: string) {
  const { start, end } = comingPeriod(times, now.slice(0, 10))
  const [today = '', time = ''] = now.split(' ')
  const next = runTime > time ? today : addDays(today, 1)
  const first = start > next ? start : next
  const last = addDays(first, MOST)
  return { first, last: end < last ? end : last }
}

/** The next day on which a schedule, or its command of a certain time, runs. */
export async function nextRun(times: Times, runTime = '24:00', now = dateText('minute')): Promise<string | undefined> {
  const { first, last } = daysAhead(times, runTime, now)
  await loadHolidays(first.slice(0, 4), String(Number(first.slice(0, 4)) + 1))
  for (let day = first; day <= last; day = addDays(day, 1)) if (runsOn(day, times)) return day
  return undefined
}

/** The same for a stored schedule, also if only the cloud knows on which days it runs: `runs` gives them for a span. */
export async function nextStoredRun(
  times: Times,
  runTime: string,
  runs: (start: string, end: string) => Promise<readonly string[]>,
): Promise<string | undefined> {
  const byHolidays = times.repeatMode === 2 || times.repeatMode === 4 || times.ignoreHoliday
  if (knowsHolidays || !byHolidays) return nextRun(times, runTime)
  const { first, last } = daysAhead(times, runTime, dateText('minute'))
  for (let start = first; start <= last; start = addDays(start, 31)) {
    const [day] = await runs(start, addDays(start, 30))
    if (day) return day
  }
  return undefined
}

/** Whether a schedule, or its command of a certain time, still runs on any day of its period. */
export const everRuns = async (times: Times, runTime?: string, now?: string): Promise<boolean> =>
  times.alwaysEnable || (times.repeatMode === 4 && !knowsHolidays) || !!(await nextRun(times, runTime, now))
