import dayjs from 'dayjs'

export interface Day {
  /** "2024-05-01" */
  date: string
  number: number
  weekend: boolean
  /** belongs to the month of its grid, not to the one before or after */
  inMonth: boolean
}
export type Week = readonly Day[]

const FORM = 'YYYY-MM-DD'

function weekFrom(sunday: dayjs.Dayjs, month: number): Week {
  return Array.from({ length: 7 }, (_, i) => {
    const day = sunday.add(i, 'day')
    return { date: day.format(FORM), number: day.date(), weekend: i % 6 === 0, inMonth: day.month() === month }
  })
}

/**
 * The weeks of a month, given by any of its days or as "2024-05": from Sunday to Saturday, four to six of them. With
 * `six` always as many, so that what stands below does not move from month to month.
 */
export function monthWeeks(month: string, six = false): Week[] {
  const first = dayjs(month).startOf('month')
  const last = first.endOf('month')
  const weeks: Week[] = []
  for (
    let sunday = first.startOf('week');
    six ? weeks.length < 6 : !sunday.isAfter(last);
    sunday = sunday.add(1, 'week')
  )
    weeks.push(weekFrom(sunday, first.month()))
  return weeks
}

/** The week in which a day stands. */
export const weekOf = (day: string): Week => weekFrom(dayjs(day).startOf('week'), dayjs(day).month())

export const addDays = (day: string, many: number) => dayjs(day).add(many, 'day').format(FORM)
/** The first day of the month that comes so many months later. */
export const addMonths = (day: string, many: number) => dayjs(day).startOf('month').add(many, 'month').format(FORM)

type Length = 'day' | 'week' | 'month' | 'year'
/** The same day of another week, month or year, or the last day of a month that is too short. */
export const sameDay = (day: string, many: number, unit: Length) => dayjs(day).add(many, unit).format(FORM)
/** The first and the last day of the week, month or year in which a day stands. */
export const spanOf = (unit: Length, day: string) => ({
  start: dayjs(day).startOf(unit).format(FORM),
  end: dayjs(day).endOf(unit).format(FORM),
})

/** How many days a month has, from 1 to 12. */
export const monthLength = (year: number, month: number) => dayjs(new Date(year, month - 1)).daysInMonth()

/** The months, "2024-05", from the one of a day to that of another. */
export function monthsBetween(start: string, end: string): string[] {
  const many = dayjs(end).startOf('month').diff(dayjs(start).startOf('month'), 'month') + 1
  return Array.from({ length: Math.max(0, many) }, (_, i) => addMonths(start, i).slice(0, 7))
}
