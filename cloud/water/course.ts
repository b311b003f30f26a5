import type { Machine } from '../building/chiller'
import { carriedOut } from '../building/commands'
import { doneAt, nidIn, ordersOf, type Order } from '../building/repairs'
import { buildingOf, settingsBy } from '../building/units'
import type { Settings } from '../model/machines'
import type { Fault } from '../model/wear'
import { chance, now } from '../core/clock'
import { sites } from '../projects'
import { outside } from '../weather'

export const HOUR = 3_600_000
export const DAY = 24 * HOUR
/** no fault lasts longer */
const LONGEST = 5 * DAY

export type Part = 'condenser' | 'evaporator' | 'compressor'
/** How dirty or worn each part is, from 0 to 1. */
export type Worn = Readonly<Record<Part, number>>

/** A span between two commands or faults, in which a machine runs or rests in one way. */
export interface Phase {
  at: number
  settings: Settings
  fault?: Fault
  running: boolean
}

/** What a machine does at a moment. All that pages show of it, now or in the past, is read from here. */
export interface State extends Phase {
  time: number
  /** this phase and up to three before it, for values that change slowly */
  recent: readonly Phase[]
  /** °C */
  outside: number
  /** share of what it can do, from 0 to 1 */
  load: number
  worn: Worn
  /** days for which it had been switched on */
  onDays: number
}

export const placeOf = ({ siteId }: Machine) => buildingOf(sites.get(siteId)!)
export const zoneOf = ({ siteId }: Machine) => sites.get(siteId)!.zone
/** Days and weeks of a project, counted from 1970; a week begins on Monday. */
export const dayNumber = (time: number, zone: number) => Math.floor((time + zone * HOUR) / DAY)
export const dayStart = (day: number, zone: number) => day * DAY - zone * HOUR
export const weekOf = (day: number) => Math.floor((day + 3) / 7)
export const firstDay = (week: number) => week * 7 - 3

/** The moment of the last known values: of an offline machine it was some hours before the building was made. */
export const lastHeard = ({ offline, since, nid }: Machine) =>
  offline ? since - (4 + chance(nid, 'silent') * 40) * HOUR : now()

/** Changes slowly and without jumps between 0 and 1. */
export function drift(time: number, period: number, ...words: string[]): number {
  const place = time / period
  const step = Math.floor(place)
  const part = place - step
  const from = chance(...words, step)
  return from + (chance(...words, step + 1) - from) * part * part * (3 - 2 * part)
}

/** How much the project asks of its machines: more by day, on working days and in warm weather. */
function demand({ nid }: Machine, time: number, zone: number, warm: number): number {
  const hour = (time / HOUR + zone) % 24
  const week = new Date(time + zone * HOUR).getUTCDay() % 6 ? 1 : 0.6
  const work = Math.max(0, Math.sin(((hour - 5) / 15) * Math.PI)) * week
  return Math.min(1, Math.max(0.2, 0.26 + 0.42 * work + 0.008 * warm + 0.16 * drift(time, 2 * HOUR, nid, 'load')))
}

/** What a machine was set to, from when on, the oldest first. */
function settingsSince(machine: Machine): { at: number; settings: Settings }[] {
  const set = [{ at: machine.installed, settings: { ...machine.first } as Settings }]
  for (const { at, controls } of carriedOut(machine.team[0]!))
    set.push({ at, settings: { ...set.at(-1)!.settings, ...settingsBy(machine, controls) } })
  return set
}

function phasesOf(machine: Machine, from: number, to: number): Phase[] {
  const set = settingsSince(machine)
  const faults = machine.wear.between(from - LONGEST, to)
  const turns = [...set.map(({ at }) => at), ...faults.flatMap(({ since, until }) => [since, until])]
  return turns
    .filter((at) => at >= machine.installed)
    .sort((a, b) => a - b)
    .map((at) => {
      const { settings } = set.findLast((one) => one.at <= at)!
      const fault = faults.find(({ since, until }) => since <= at && at < until)
      return { at, settings, fault, running: settings.onOff === '1' && fault?.level !== '1' }
    })
}

function daysOn(machine: Machine): (time: number) => number {
  const set = settingsSince(machine)
  return (time) =>
    set.reduce((sum, { at, settings }, i) => {
      const lasted = Math.min(set[i + 1]?.at ?? Infinity, time) - at
      return settings.onOff === '1' ? sum + Math.max(0, lasted) / DAY : sum
    }, 0)
}

/** The state of a machine at any moment of a span; nothing where it was not there or not heard. */
export function courseOf(machine: Machine, from: number, to = from): (time: number) => State | undefined {
  const zone = zoneOf(machine)
  const phases = phasesOf(machine, from, to)
  const worn = wearOf(machine)
  const onDays = daysOn(machine)
  const heard = machine.offline ? lastHeard(machine) : Infinity
  return (time) => {
    const last = phases.findLastIndex(({ at }) => at <= time)
    const phase = phases[last]
    if (!phase || time > heard) return undefined
    const warm = outside(time, zone)
    const most = Number(phase.settings.i_load_limit ?? 100) / 100
    const load = phase.running ? Math.min(demand(machine, time, zone, warm), most) : 0
    const recent = phases.slice(Math.max(0, last - 3), last + 1)
    return { ...phase, time, recent, outside: warm, load, worn: worn(time), onDays: onDays(time) }
  }
}

/** The orders for repair that are about a machine. */
export const ordersAbout = (machine: Machine): Order[] =>
  ordersOf(placeOf(machine)).filter(
    ({ faultIds, cancelled }) => !cancelled && faultIds.some((id) => nidIn(id) === machine.nid),
  )

/** The types of warning whose repair also renews a part. An order about the machine itself renews all parts. */
const REACHES: Readonly<Record<Part, readonly string[]>> = {
  condenser: ['0', '3'],
  evaporator: ['1', '3'],
  compressor: ['2', '3'],
}

/** Wear takes months, until a part is serviced by plan or after an order. */
export function wearOf(machine: Machine): (time: number) => Worn {
  const { nid, installed } = machine
  const orders = ordersAbout(machine)
  const part = (name: Part) => {
    const about = (id: string) =>
      id.startsWith(`d-${nid}-`) || (id.startsWith(`w-${nid}-`) && REACHES[name].includes(id.at(-1)!))
    const repaired = orders.filter(({ faultIds }) => faultIds.some(about)).map(doneAt)
    const period = (110 + 130 * chance(nid, name, 'period')) * DAY
    const phase = chance(nid, name, 'phase') * period
    return (time: number) => {
      const serviced = Math.floor((time + phase) / period) * period - phase
      const last = Math.max(serviced, installed, ...repaired.filter((at) => at <= time))
      return Math.min(1, (time - last) / period)
    }
  }
  const [condenser, evaporator, compressor] = [part('condenser'), part('evaporator'), part('compressor')]
  return (time) => ({ condenser: condenser(time), evaporator: evaporator(time), compressor: compressor(time) })
}
