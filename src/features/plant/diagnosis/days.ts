import dayjs from 'dayjs'
import type { HealthRow } from '@/api/calls/chiller'
import type { DateRange } from '@/components/RangePicker'
import { rounded } from '@/utils/figures'
import { atProject } from '@/utils/time'

/** The last seven days, today included. */
export const lastWeek = (): DateRange => ({
  start: dayjs(atProject()).subtract(6, 'day').format('YYYY-MM-DD'),
  end: dayjs(atProject()).format('YYYY-MM-DD'),
})

/** A value of the diagnosis day by day; what is missing, or "nan", is a gap. */
export const daily = (rows: readonly HealthRow[], read: (row: HealthRow) => number | string | null | undefined) =>
  rows.map((row) => {
    const value = read(row)
    return value === null || value === undefined || !Number.isFinite(Number(value))
      ? undefined
      : rounded(Number(value), 2)
  })
