import { sameDay, spanOf } from '@/utils/days'

/** How long a period is. */
export type Step = 'day' | 'month' | 'year'

const LENGTH = { day: 10, month: 7, year: 4 } as const
/** "2024-05-20" as the period that holds it: "2024-05-20", "2024-05" or "2024". */
export const periodOf = (step: Step, date: string) => date.slice(0, LENGTH[step])

/** The first and the last day of the period that holds a date, as the calls about energy take them. */
export function datesOf(step: Step, date: string) {
  const { start, end } = spanOf(step, date)
  return { startDate: start, endDate: end }
}

/** The first day of a period such as "2024-05". */
export const dateOf = (step: Step, picked: string) => picked + '-01-01'.slice(LENGTH[step] - 4)

const earlier = (a: string, b: string) => (a < b ? a : b)
/** The next period, never beyond the newest data. */
export const nextOf = (step: Step, date: string, latest: string) => earlier(sameDay(date, 1, step), latest)
export const hasNext = (step: Step, date: string, latest: string) => periodOf(step, date) < periodOf(step, latest)
