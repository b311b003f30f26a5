import { drawIn, drawNow, HOUR, summer, usualOf } from '../building/energy'
import { tenths } from '../building/units'
import type { Building } from '../model/machines'
import { chance, dayText, now } from '../core/clock'
import { groupedBy, keptIn } from '../core/keep'
import { weatherOf } from '../weather'
import { troubled, wastedBy } from './outdoor'

/** One day of a building. Every figure of energy that the cloud tells is a sum of these. */
export interface Day {
  /** "YYYY-MM-DD" */
  day: string
  /** the hours that are over: kWh, and how many of these came from the sun */
  hours: readonly { energy: number; sun: number }[]
  energy: number
  sun: number
  cool: number
  heat: number
  waste: Readonly<Record<Reason, number>>
}
export const REASONS = ['forget_off', 'temp_setting', 'building_unusual', 'poor_heat', 'refrigerant_unusual'] as const
export type Reason = (typeof REASONS)[number]

const DAY = 24 * HOUR
/** for so many days before the first call about a building its energy is known too */
const PAST = 3 * 365

/** Days are counted from 1970. */
export const numberOf = (day: string) => Date.parse(`${day}T00:00Z`) / DAY
export const textOf = (day: number) => dayText(day * DAY, 0)
export const today = ({ site }: Building) => Math.floor((now() / HOUR + site.zone) / 24)

/** How much a building needs at an hour of the day; 1 is the average. */
export const demandAt = (hour: number) => 1 + 0.45 * Math.sin(((hour - 8) / 12) * Math.PI)

/** The same for a day: most in July and January, in hot or cold weather, on working days, and when much is going on. */
function demandOn({ id }: Building['site'], day: number): number {
  const { low, high } = weatherOf(day * DAY)
  const season = 0.8 + 0.4 * Math.abs(2 * summer(day * 24) - 1)
  const weather = 0.84 + 0.025 * Math.abs(18 - (low + high) / 2)
  return season * weather * (isWorked(day) ? 1.04 : 0.9) * (0.9 + 0.2 * chance(id, monthStart(day), 'busy'))
}
const isWorked = (day: number) => ((day + 4) % 7) % 6 !== 0

/** kW that are taken now. */
export function powerNow(building: Building): number {
  const { cool, heat, other } = drawNow(building)
  const hour = now() / HOUR + building.site.zone
  return tenths((cool + heat + other) * demandOn(building.site, today(building)) * demandAt(hour % 24))
}

function measure(building: Building, number: number, many: number): Day {
  const { site } = building
  const day = textOf(number)
  const asked = demandOn(site, number)
  const clear = 0.3 + 0.7 * chance(site.id, day, 'sun')
  const light = 4 + 3 * summer(number * 24) // hours of sunshine before and after noon
  const panels = usualOf(site) * 0.8 // kW
  const sum = { energy: 0, sun: 0, cool: 0, heat: 0, over: 0, late: 0 }
  const hours = Array.from({ length: many }, (_, hour) => {
    const at = number * 24 - site.zone + hour
    const draw = drawIn(building, at)
    const total = draw.cool + draw.heat + draw.other
    const energy = tenths(Math.max(0, total) * asked * demandAt(hour + 0.5) * (0.94 + 0.12 * chance(site.id, at)))
    const part = energy && energy / total
    const height = Math.abs(hour - 12) < light ? Math.cos(((hour - 12) / light) * (Math.PI / 2)) : 0
    const sun = Math.min(energy, tenths(panels * clear * height))
    sum.energy += energy
    sum.sun += sun
    sum.cool += draw.cool * part
    sum.heat += draw.heat * part
    sum.over += draw.over * part
    if (hour < 7 || hour >= 20 || !isWorked(number)) sum.late += draw.late * part
    return { energy, sun }
  })
  const energy = tenths(sum.energy)
  const outdoor = (trouble: 'poor_heat' | 'refrigerant_unusual') =>
    tenths(troubled(building, trouble).reduce((all, one) => all + wastedBy(one, trouble, day, energy), 0))
  return {
    day,
    hours,
    energy,
    sun: tenths(sum.sun),
    cool: tenths(sum.cool),
    heat: tenths(sum.heat),
    waste: {
      forget_off: tenths(sum.late),
      temp_setting: tenths(sum.over),
      building_unusual: tenths(energy * 0.05 * chance(site.id, day, 'windows')),
      poor_heat: outdoor('poor_heat'),
      refrigerant_unusual: outdoor('refrigerant_unusual'),
    },
  }
}

const known = new WeakMap<Building['site'], Map<number, Day>>()

/** The days of a building in a span, both ends included. Days before its first one and after today are left out. */
export function daysOf(building: Building, first: number, last: number): Day[] {
  const { site, since, units } = building
  if (!units.size) return []
  const began = Math.floor((since / HOUR + site.zone) / 24) - (usualOf(site) ? PAST : 0)
  const from = Math.max(first, began)
  const kept = keptIn(known, site, () => new Map<number, Day>())
  const over = Math.floor(now() / HOUR) + site.zone
  return Array.from({ length: Math.max(0, Math.min(last, today(building)) - from + 1) }, (_, i) => {
    const number = from + i
    const many = Math.min(24, over - number * 24)
    const old = kept.get(number)
    const day = old?.hours.length === many ? old : measure(building, number, many)
    kept.set(number, day)
    return day
  })
}

export const sumOf = (days: readonly Day[], value: (day: Day) => number) =>
  tenths(days.reduce((sum, day) => sum + value(day), 0))
export const energyOf = (days: readonly Day[]) => sumOf(days, ({ energy }) => energy)
/** kWh that were wasted for these reasons, or for all if none is given. */
export function wasteOf(days: readonly Day[], ...some: Reason[]): number {
  const reasons: readonly Reason[] = some.length ? some : REASONS
  return sumOf(days, ({ waste }) => reasons.reduce((sum, one) => sum + waste[one], 0))
}

export const byMonth = (days: readonly Day[]): Day[][] => [...groupedBy(days, ({ day }) => day.slice(0, 7)).values()]
/** The first day of the month in which `day` lies, or of the month so many months `after` it. */
export function monthStart(day: number, after = 0): number {
  const date = new Date(day * DAY)
  return Date.UTC(date.getUTCFullYear(), date.getUTCMonth() + after, 1) / DAY
}
/** All days of the month in which `day` lies. */
export const monthOf = (building: Building, day: number): Day[] =>
  daysOf(building, monthStart(day), monthStart(day, 1) - 1)

/**
 * What was used in the same days of the year before, up to the same hour; nothing if not all of them are known. A month
 * that is over is compared with the whole month, also where February had another length.
 */
export function yearBefore(building: Building, days: readonly Day[]): number | undefined {
  const [first, last] = [days[0], days.at(-1)]
  if (!first || !last) return undefined
  const date = ({ day }: Day) => monthStart(numberOf(day), -12) + Number(day.slice(8)) - 1
  const monthEnd = monthStart(numberOf(last.day), -11) - 1
  const isOver = last.hours.length === 24 && monthStart(numberOf(last.day), 1) === numberOf(last.day) + 1
  const [from, to] = [date(first), isOver ? monthEnd : Math.min(date(last), monthEnd)]
  const before = daysOf(building, from, to)
  if (before.length !== to - from + 1) return undefined
  const later = to === date(last) ? before.at(-1)!.hours.slice(last.hours.length) : []
  return tenths(energyOf(before) - later.reduce((sum, { energy }) => sum + energy, 0))
}
