import dayjs from 'dayjs'
import { atProject } from '@/utils/time'

/** Two days, written "2024-05-01". */
export interface DateRange {
  readonly start: string
  readonly end: string
}

/** Reads "2024.01.01~2024.12.31", with dots or hyphens. It makes no `Date`, so no time zone can shift the days. */
export function parseRange(text: string): DateRange | undefined {
  const days = [...text.matchAll(/(\d{4})[.-](\d{1,2})[.-](\d{1,2})/g)].map(
    ([, year, month, day]) => `${year}-${month!.padStart(2, '0')}-${day!.padStart(2, '0')}`,
  )
  return days.length === 2 ? { start: days[0]!, end: days[1]! } : undefined
}

/** The last months up to today: three months on 10 May begin on 11 February, or with `same` on the 10th. */
export function quickRange(months: number, today = atProject(), same = false): DateRange {
  const day = dayjs(today)
  const start = day.subtract(months, 'month').add(same ? 0 : 1, 'day')
  return { start: start.format('YYYY-MM-DD'), end: day.format('YYYY-MM-DD') }
}

/** A period may last `maxMonths` whole months and some days. */
export function checkRange({ start, end }: DateRange, maxMonths?: number): 'ok' | 'order' | 'tooLong' {
  if (start > end) return 'order'
  return maxMonths && dayjs(end).diff(start, 'month') > maxMonths ? 'tooLong' : 'ok'
}
