import { chance, now } from '../core/clock'
import { keptIn } from '../core/keep'
import { sites } from '../projects'
import { type Site, families, has, type FamilyId, type Building, type Unit } from '../model/machines'
import { whenDue } from './commands'
import { lockedRange } from './locks'
import { buildingOf, whenChanged } from './units'

export const HOUR = 3_600_000

/**
 * kW: `cool`, `heat` and `other` add up to what is used. `over` (set too cold or warm) and `late` (left on) are the
 * wasted part of it.
 */
const PARTS = ['cool', 'heat', 'other', 'over', 'late'] as const
export type Draw = Record<(typeof PARTS)[number], number>

const nothing = (): Draw => ({ cool: 0, heat: 0, other: 0, over: 0, late: 0 })
function add(sum: Draw, draw: Draw, times = 1) {
  for (const part of PARTS) sum[part] += draw[part] * times
}

/** Cooling below and heating above these temperatures is waste: each degree takes the share `DEGREE` of the power. */
export const MILD = { cool: 24, heat: 22 }
const DEGREE = 0.05

const FORGOTTEN = 0.15
/** Who uses this room often leaves it without switching off. */
export const isForgotten = ({ nid, always }: Unit) => !always && chance(nid, 'forgotten') < FORGOTTEN

export function aimOf({ family, type, settings }: Unit): 'cool' | 'heat' | 'other' {
  const { tempSetting } = family.abilities
  const mode = tempSetting && has(tempSetting, type.code) && (settings.runMode ?? settings.modeSetting)
  return mode === '2' ? 'cool' : mode === '3' ? 'heat' : 'other'
}

/**
 * kW that a running unit wastes because it is set colder or warmer than `limits`. A locked temperature counts before
 * the set one.
 */
export function inVain(unit: Unit, limits = MILD): number {
  const { settings } = unit
  if (!settings.runMode) return 0 // machines that heat or cool water have no comfortable temperature
  const aim = aimOf(unit)
  const set = Number(settings.tempSetting)
  const [coldest, warmest] = lockedRange(settings)
  const degrees = { cool: limits.cool - Math.max(set, coldest), heat: Math.min(set, warmest) - limits.heat, other: 0 }
  return unit.family.power(unit) * DEGREE * Math.max(0, degrees[aim])
}

function drawOf(unit: Unit): Draw {
  if (!runs(unit)) return nothing()
  const power = unit.family.power(unit)
  return { ...nothing(), [aimOf(unit)]: power, over: inVain(unit), late: isForgotten(unit) ? power : 0 }
}

/** What a building takes at this moment. */
export function drawNow({ units }: Building): Draw {
  const sum = nothing()
  for (const unit of units.values()) add(sum, drawOf(unit))
  return sum
}

interface Meter {
  /** the first hour in `hours`, counted from 1970 */
  first: number
  /** the average of each hour that is over */
  hours: Draw[]
  /** what the building takes at the end of the last hour in `hours` */
  level: Draw
  /** by how much `level` changes in each later hour */
  changes: Map<number, Draw>
  /** what each unit takes */
  units: Map<Unit, Draw>
  /** when it was last checked whether units came or went */
  seen: number
}
const meters = new WeakMap<Site, Meter>()

/** Adds a change of power: to the rest of its hour in part, to all later hours in full. */
function changeLevel({ first, hours, changes }: Meter, time: number, more: Draw) {
  const at = Math.max(time / HOUR, first + hours.length)
  const hour = Math.floor(at)
  for (const [when, share] of [
    [hour, 1 - (at - hour)],
    [hour + 1, at - hour],
  ] as const) {
    const sum = changes.get(when) ?? nothing()
    changes.set(when, sum)
    add(sum, more, share)
  }
}
/** Notes what a unit takes now, and adds the difference from before to `more`. */
function measure({ units }: Meter, unit: Unit, more: Draw) {
  const before = units.get(unit)
  const draw = drawOf(unit)
  if (before) add(more, before, -1)
  add(more, draw)
  units.set(unit, draw)
}

function meterOf(building: Building, time = now()): Meter {
  const { site, units, since } = building
  const first = Math.floor(since / HOUR)
  const meter = meters.get(site) ?? {
    first,
    hours: [],
    level: nothing(),
    changes: new Map<number, Draw>(),
    units: new Map<Unit, Draw>(),
    seen: first * HOUR,
  }
  meters.set(site, meter)
  if (meter.units.size !== units.size) {
    const more = nothing()
    for (const unit of units.values()) if (!meter.units.has(unit)) measure(meter, unit, more)
    for (const [unit, draw] of meter.units) {
      if (units.get(unit.nid) === unit) continue
      add(more, draw, -1)
      meter.units.delete(unit)
    }
    changeLevel(meter, meter.seen, more)
  }
  meter.seen = time
  return meter
}
whenDue(meterOf)

const runs = ({ settings, offline }: Unit) => settings.onOff === '1' && !offline
/** when each unit began or ceased to run */
const switched = new WeakMap<Unit, number[]>()

/**
 * Whether a unit ran at any time in a span. Until it was first switched it counts as having been the same all the time.
 */
export function ranBetween(unit: Unit, from: number, to: number): boolean {
  let on = runs(unit)
  let end = Infinity
  for (const at of switched.get(unit)?.toReversed() ?? []) {
    if (on && at < to && end > from) return true
    on = !on
    end = at
  }
  return on && end > from
}

whenChanged((unit, time) => {
  const meter = meterOf(buildingOf(sites.get(unit.siteId)!))
  const ran = PARTS.some((part) => meter.units.get(unit)?.[part])
  if (ran !== runs(unit)) keptIn(switched, unit, () => []).push(time)
  const more = nothing()
  measure(meter, unit, more)
  changeLevel(meter, time, more)
})

/** 0 in the middle of winter, 1 in the middle of summer */
export const summer = (hour: number) => 0.5 - 0.5 * Math.cos((hour / 8766) * 2 * Math.PI)

/** kW that the machines of a new building take on average. */
export const usualOf = ({ holds }: Site) =>
  Object.entries(holds).reduce((sum, [id, many]) => sum + (many * families.get(id as FamilyId)!.usual) / 24, 0)

/** What a building took in an hour that is over. From before the building was made it is the usual power. */
export function drawIn(building: Building, hour: number): Draw {
  const meter = meterOf(building)
  const { first, hours, level, changes } = meter
  if (hour < first) {
    const usual = usualOf(building.site)
    const cool = 0.9 * summer(hour)
    const careless = 1 + 0.3 * Math.sin(hour / 37)
    return {
      cool: usual * cool,
      heat: usual * (0.9 - cool),
      other: usual * 0.1,
      over: usual * careless * 0.03,
      late: usual * careless * FORGOTTEN,
    }
  }
  while (first + hours.length <= hour) {
    const next = first + hours.length
    add(level, changes.get(next) ?? nothing())
    changes.delete(next)
    hours.push({ ...level })
  }
  return hours[hour - first]!
}
