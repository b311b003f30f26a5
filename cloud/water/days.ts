import type { Machine } from '../building/chiller'
import { now } from '../core/clock'
import { valveSticks, wasted } from './chillers'
import { courseOf, DAY, dayNumber, dayStart, HOUR, wearOf, weekOf, zoneOf, type Part, type Worn } from './course'
import { panelOf } from './find'
import { rounded, type Values } from './gauges'

/** A day of a machine, measured at twelve moments. Those of today are spread over the last 24 hours. */
export interface Day {
  machine: Machine
  day: number
  end: number
  /** what it measured; moments at which it was offline are left out */
  values: Values[]
  worn: Worn
}

const SAMPLES = 12
const SPAN = DAY / SAMPLES / HOUR

/** The days of a machine from one to another, both included, as far as they have begun. */
export function daysOf(machine: Machine, first: number, last: number): Day[] {
  const zone = zoneOf(machine)
  const from = Math.max(first, dayNumber(machine.installed, zone))
  const to = Math.min(last, dayNumber(now(), zone))
  const worn = wearOf(machine)
  const at = courseOf(machine, dayStart(from - 1, zone), dayStart(to + 1, zone))
  return Array.from({ length: Math.max(0, to - from + 1) }, (_, i) => {
    const end = Math.min(now(), dayStart(from + i + 1, zone))
    const states = Array.from({ length: SAMPLES }, (_, n) => at(end - (n + 0.5) * SPAN * HOUR))
    const values = states.flatMap((state) => (state ? [panelOf(machine).read(machine, state)] : []))
    return { machine, day: from + i, end, values, worn: worn(end) }
  })
}
export function today(machine: Machine): Day {
  const day = dayNumber(now(), zoneOf(machine))
  return daysOf(machine, day, day)[0]!
}

const runs = ({ unit_power }: Values) => Number(unit_power) > 0
/** The average of a gauge while the machine ran. */
export function average({ values }: Day, key: string): number | undefined {
  const list = values.filter(runs).map((one) => Number(one[key]))
  return list.length ? list.reduce((sum, one) => sum + one, 0) / list.length : undefined
}
/** kWh */
export const energy = ({ values }: Day) => values.reduce((sum, { unit_power }) => sum + Number(unit_power) * SPAN, 0)
/** kWh that a clean machine would not have taken */
export const waste = (day: Day) => energy(day) * wasted(day.worn)

const OFF = { 1: 9, 2: 4, 3: 1.5 } as Record<string, number>

/** The score of a part from 0 to 100, by how worn it is. Up to 20 the part is called poor. */
const scoreOf = (worn: number) => Math.max(0, 100 - 112 * worn ** 1.5)
export const isPoor = (worn: number) => scoreOf(worn) <= 20

/** How well a machine did on a day; nothing when it did not run. */
export function health(day: Day) {
  const { machine, end, values, worn } = day
  if (!values.some(runs)) return undefined
  const faults = machine.wear.between(end - 7 * DAY, end)
  // as exact as people read them, so that they add up to 100
  const eco = rounded(60 * wasted(worn), 2)
  const safe = Math.min(
    40,
    faults.reduce((sum, { level }) => sum + (OFF[level] ?? 0), 0),
  )
  const func = rounded(5 * worn.evaporator ** 2, 2) + (valveSticks(machine, weekOf(day.day)) ? 8 : 0)
  const part = (one: Part) => scoreOf(worn[one])
  const [condenser, evaporator, compressor] = [part('condenser'), part('evaporator'), part('compressor')]
  const total = 100 - eco - safe - func
  const unit = (total + Math.min(condenser, evaporator, compressor)) / 2
  return { total, eco, safe, func, unit, condenser, evaporator, compressor }
}
