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

/** The next day on which a schedule, or its command of a certain time, runs. */
export async function nextRun(times: Times, runTime = '24:00', now = dateText('minute')): Promise<string | undefined> {
  const { start: startDate, end: endDate } = comingPeriod(times, now.slice(0, 10))
  const [today = '', time = ''] = now.split(' ')
  const next = runTime > time ? today : addDays(today, 1)
  const first = startDate > next ? startDate : next
  await loadHolidays(first.slice(0, 4), String(Number(first.slice(0, 4)) + 1))
  for (let i = 0, day = first; i < MOST && day <= endDate; i++, day = addDays(day, 1))
    if (runsOn(day, times)) return day
  return undefined
}

/** Whether a schedule, or its command of a certain time, still runs on any day of its period. */
export const everRuns = async (times: Times, runTime?: string, now?: string): Promise<boolean> =>
  times.alwaysEnable || (times.repeatMode === 4 && !knowsHolidays) || !!(await nextRun(times, runTime, now))
