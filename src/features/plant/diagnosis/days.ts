import type { HealthRow } from '@/api/calls/chiller'
import type { DateRange } from '@/components/RangePicker'
import { dateText } from '@/utils/dates'
import { addDays } from '@/utils/days'
import { rounded } from '@/utils/figures'

/** The last seven days, today included. */
export const lastWeek = (): DateRange => ({
  start: addDays(dateText('day'), -6),
  end: dateText('day'),
})

/** A value of the diagnosis day by day; what is missing, or "nan", is a gap. */
export const daily = (rows: readonly HealthRow[], read: (row: HealthRow) => number | string | null | undefined) =>
  rows.map((row) => {
    const value = read(row)
    return value === null || value === undefined || !Number.isFinite(Number(value))
      ? undefined
      : rounded(Number(value), 2)
  })
