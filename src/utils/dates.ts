import { clockAtProject, partsOf } from './time'

/** Ways to write a date, each by its first and last part: year, month, day, hour, minute, second. */
export const dateSets = {
  year: { from: 0, to: 0 }, // 2024
  month: { from: 0, to: 1 }, // 2024-05
  day: { from: 0, to: 2 }, // 2024-05-01
  hour: { from: 0, to: 3 }, // 2024-05-01 13:00
  minute: { from: 0, to: 4 }, // 2024-05-01 13:05
  second: { from: 0, to: 5 }, // 2024-05-01 13:05:09
  time: { from: 3, to: 4 }, // 13:05
  timeSecond: { from: 3, to: 5 }, // 13:05:09
  minuteSecond: { from: 4, to: 5 }, // 05:09
} as const
export type DateSet = keyof typeof dateSets

const SIGNS = ['', '-', '-', ' ', ':', ':']

export function writeDate(set: DateSet, moment: readonly number[]): string {
  const { from, to } = dateSets[set]
  const text = moment
    .slice(from, to + 1)
    .map((n, i) => (i ? SIGNS[from + i]! : '') + String(n).padStart(from + i ? 2 : 4, '0'))
    .join('')
  return set === 'hour' ? `${text}:00` : text
}

/** A date in one of these ways. Without `date` it is now where the project is: `dateText('day')` is today. */
export const dateText = (set: DateSet, date?: Date) => writeDate(set, date ? partsOf(date) : clockAtProject())
