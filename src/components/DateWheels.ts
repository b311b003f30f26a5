import { monthLength } from '@/utils/days'
import { dateSets, writeDate, type DateSet } from '@/utils/dates'
import { clockAtProject, partsOf } from '@/utils/time'

/** Year, month (1 to 12), day, hour, minute, second. */
export const dateParts = ['year', 'month', 'day', 'hour', 'minute', 'second'] as const
export type DatePart = (typeof dateParts)[number]
type Moment = readonly number[]

const LOWEST: Moment = [0, 1, 1, 0, 0, 0]

const compare = (a: Moment, b: Moment) => a.map((n, i) => n - b[i]!).find(Boolean) ?? 0

/** The numbers in "2024", "2024-5", "2024.05.01", "2024-05-01 13:00" … */
const numbers = (text: string) => (text.match(/\d+/g) ?? []).map(Number)

function readBound(text: string, highest: boolean): Moment {
  const given = numbers(text).slice(0, 6)
  const [year = 0, month = 12] = given
  const rest = highest ? [0, 12, monthLength(year, month), 23, 59, 59] : LOWEST
  return [...given, ...rest.slice(given.length)]
}

/** The first and last moment on offer. An end that is not after the start leaves the choice open for 300 years. */
function readBounds(min = '1970', max = '2299'): [Moment, Moment] {
  const first = readBound(min, false)
  const end = readBound(max, true)
  // a year or month may be both start and end; a day that is both counts as no end
  const compared = numbers(max).length > 2 ? readBound(max, false) : end
  if (compare(compared, first) > 0) return [first, end]
  return [first, partsOf(new Date(first[0]! + 300, first[1]! - 1, first[2]! - 1, 23, 59, 59))]
}

export interface DateRules {
  readonly min?: string
  readonly max?: string
  /** the date comes back every year: the year wheel has one row */
  readonly yearly?: boolean
  /** a number that is no longer on offer becomes the nearest one (31 January, 28 February) and not the first */
  readonly nearest?: boolean
}

/** The numbers that one wheel offers, given those to its left. */
function offered(part: number, moment: Moment, [min, max]: [Moment, Moment], yearly?: boolean): [number, number] {
  const most = [9999, 12, monthLength(moment[0]!, moment[1]!), 23, 59, 59]
  const atEdge = (edge: Moment) => moment.slice(0, part).every((n, i) => n === edge[i])
  const low = atEdge(min) ? min[part]! : LOWEST[part]!
  if (yearly && !part) return [low, low]
  return [low, atEdge(max) ? Math.min(max[part]!, most[part]!) : most[part]!]
}

/** What the wheels show and offer for a text as `writeDate` gives it; an empty text means now. */
export function dateWheels(set: DateSet, text: string, rules: DateRules = {}) {
  const { from, to } = dateSets[set]
  const bounds = readBounds(rules.min, rules.max)
  const given = numbers(text)
  const moment = [...(given.length ? LOWEST : clockAtProject())]
  given.slice(0, to - from + 1).forEach((n, i) => (moment[from + i] = n))
  if (rules.yearly) moment[0] = bounds[0][0]!
  if (from === 0) {
    // compares only the parts that the wheels show: the hour of a bound must not put its own day out of range
    const shown = (m: Moment) => m.map((n, i) => (i > to ? 0 : n))
    const outside = compare(shown(moment), shown(bounds[0])) < 0 || compare(shown(moment), shown(bounds[1])) > 0
    if (outside) moment.splice(0, 6, ...bounds[0])
  }
  return settle(set, moment, bounds, rules)
}

/** The same after a wheel was turned: those to its right may have to follow. */
export function turnDate(set: DateSet, shown: readonly number[], rules: DateRules = {}) {
  const moment = [...LOWEST]
  shown.forEach((n, i) => (moment[dateSets[set].from + i] = n))
  return settle(set, moment, readBounds(rules.min, rules.max), rules)
}

function settle(set: DateSet, moment: number[], bounds: [Moment, Moment], { yearly, nearest }: DateRules) {
  const { from, to } = dateSets[set]
  const columns: number[][] = []
  for (let part = from; part <= to; part++) {
    // `min` and `max` are dates: they do not limit a time of day
    const [low, high] = from ? [0, part === 3 ? 23 : 59] : offered(part, moment, bounds, yearly)
    columns.push(Array.from({ length: high - low + 1 }, (_, i) => low + i))
    const now = moment[part]!
    if (now < low || now > high) moment[part] = nearest && now > high ? high : low
  }
  return { columns, picked: moment.slice(from, to + 1), text: writeDate(set, moment) }
}
