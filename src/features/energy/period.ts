/** How long a period is. */
export type Step = 'day' | 'month' | 'year'

const LENGTH = { day: 10, month: 7, year: 4 } as const
const two = (n: number) => String(n).padStart(2, '0')
const write = (year: number, month: number, day: number) => `${year}-${two(month)}-${two(day)}`
const lastOf = (year: number, month: number) => new Date(year, month, 0).getDate()

/** "2024-05-20" as the period that holds it: "2024-05-20", "2024-05" or "2024". */
export const periodOf = (step: Step, date: string) => date.slice(0, LENGTH[step])

/** The first and the last day of the period that holds a date. */
export function spanOf(step: Step, date: string) {
  const [year = 0, month = 1] = date.split('-').map(Number)
  if (step === 'day') return { startDate: date, endDate: date }
  if (step === 'month') return { startDate: write(year, month, 1), endDate: write(year, month, lastOf(year, month)) }
  return { startDate: write(year, 1, 1), endDate: write(year, 12, 31) }
}

/** The same day some periods later, or earlier; a month without that day gives its last. */
export function moved(step: Step, date: string, by: number): string {
  const [year = 0, month = 1, day = 1] = date.split('-').map(Number)
  if (step === 'day') {
    const at = new Date(year, month - 1, day + by)
    return write(at.getFullYear(), at.getMonth() + 1, at.getDate())
  }
  const at = new Date(year, month - 1 + by * (step === 'year' ? 12 : 1), 1)
  const last = lastOf(at.getFullYear(), at.getMonth() + 1)
  return write(at.getFullYear(), at.getMonth() + 1, Math.min(day, last))
}

/** The first day of a period such as "2024-05". */
export const dateOf = (step: Step, picked: string) => picked + '-01-01'.slice(LENGTH[step] - 4)

const earlier = (a: string, b: string) => (a < b ? a : b)
/** The next period, never beyond the newest data. */
export const nextOf = (step: Step, date: string, latest: string) => earlier(moved(step, date, 1), latest)
export const hasNext = (step: Step, date: string, latest: string) => periodOf(step, date) < periodOf(step, latest)
