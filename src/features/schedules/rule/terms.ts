import { isDomestic } from '@/config/build'
import { dateText } from '@/utils/dates'
import { t, type TextKey } from '@/locale'
import { spanText } from '@/utils/time'
import { addDays, sameDay } from '@/utils/days'
import { excludedParts, plantWords } from './rule'

/** Texts and dates for the forms in which schedules have a priority and a period that can repeat every year. */

/** The labels of such a form, and what it asks for. */
export interface Words {
  /** single days can be left out of the period */
  excludes?: boolean
  /** public holidays can have schedules of their own */
  holidays?: boolean
  period: TextKey
  everyYear: TextKey
  once: TextKey
  repeat: TextKey
  modes: typeof plantWords
}
export const plantTerms: Words = {
  period: 'page.heatpump.schedule.time',
  everyYear: 'page.heatpump.schedule.everyYear',
  once: 'page.heatpump.schedule.customTime',
  repeat: 'page.heatPump.schedule.repeatType',
  modes: plantWords,
  holidays: isDomestic,
}
export const roomTerms: Words = {
  excludes: true,
  holidays: true,
  period: 'page.schedule.create.selectDate',
  everyYear: 'page.schedule.create.effectiveEveryYear',
  once: 'page.schedule.create.custom',
  repeat: 'page.schedule.create.repeatCycle',
  modes: { ...plantWords, 0: 'page.schedule.create.custom' },
}

export const typesOfSchedules = () => [
  { value: 'SPECIAL' as const, name: t('page.schedule.home.priorityType') },
  { value: 'NORMAL' as const, name: t('page.schedule.home.normalType') },
]
export const typeText = (type: string) =>
  t(type === 'SPECIAL' ? 'page.schedule.home.priorityType' : 'page.schedule.home.normalType')

interface When {
  alwaysEnable?: boolean
  startDate: string
  endDate: string
}
/** The period that a new schedule begins with: a year from today. */
export function firstPeriod(start = dateText('day')) {
  return { start, end: addDays(sameDay(start, 12, 'month'), -1) }
}

/** Whether the last day has passed, so that it would never run. */
export const isOver = ({ alwaysEnable, endDate }: Omit<When, 'startDate'>) =>
  !alwaysEnable && !!endDate && endDate.slice(0, 10) < dateText('day')

/** Whether it ends within two weeks, after more than a month: somebody may have forgotten that it does. */
export const endsSoon = ({ alwaysEnable, startDate, endDate }: When, today = dateText('day')) =>
  !alwaysEnable && endDate >= today && endDate < addDays(today, 14) && endDate > sameDay(startDate, 1, 'month')

/** The period that runs or comes next; of a yearly one that is the one of this year or of the next. */
export function comingPeriod({ alwaysEnable, startDate, endDate }: When, today = dateText('day')) {
  if (!alwaysEnable) return { start: startDate, end: endDate }
  const year = Number(today.slice(0, 4)) + (endDate.slice(5) < today.slice(5) ? 1 : 0)
  const over = startDate.slice(5) > endDate.slice(5) // goes on into the next year
  return { start: `${over ? year - 1 : year}${startDate.slice(4)}`, end: `${year}${endDate.slice(4)}` }
}

/** The days that can be left out of a period; of a yearly one those to come, also in its next time. */
export function daysToLeaveOut(period: When, today = dateText('day')) {
  const { start, end } = comingPeriod(period, today)
  if (!period.alwaysEnable) return { start, end }
  return { start: start < today ? today : start, end: sameDay(end, 12, 'month') }
}

/** The days of a period as wheels show them: a yearly one is in this year, also where it passes New Year. */
export function shownDays({ alwaysEnable, startDate: start, endDate: end }: When) {
  const inYear = (day: string) => dateText('day').slice(0, 4) + day.slice(4)
  return alwaysEnable ? { start: inYear(start), end: inYear(end) } : { start, end }
}

/** The first day that the period of a schedule can begin on: today, unless it has begun before. */
export const firstDay = ({ alwaysEnable, startDate }: Omit<When, 'endDate'>, today = dateText('day')) =>
  !alwaysEnable && startDate && startDate < today ? startDate : today

/** Those of the days left out that lie in a period, at least in part; of a yearly one, in any year. */
export const excludedIn = (excludeDate: string, period: When) =>
  excludedParts(excludeDate)
    .filter((part) => {
      const [first = '', last = first] = part.split('~')
      const { start, end } = comingPeriod(period, first)
      return start <= last && end >= first
    })
    .join(',')

/** "2026-11-01 ~ 2027-03-31" or "Every year 11-01 ~ 12-31" */
export const whenText = ({ alwaysEnable, startDate, endDate }: When) =>
  alwaysEnable
    ? `${t('page.schedule.create.everyYear')} ${startDate.slice(5, 10)} ~ ${endDate.slice(5, 10)}`
    : spanText(startDate, endDate)
