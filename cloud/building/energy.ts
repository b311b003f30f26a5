import { chance, dayText, now } from '../core/clock'
import type { Site } from '../projects'
import { buildingOf, type Building, type Unit } from './units'

const DAY = 86_400_000
const HOUR = 3_600_000

/** How long a unit is on between two moments; after now it stays as it is. */
function hoursOn({ switched = [], settings, offline }: Unit, from: number, to: number): number {
  if (offline) return 0
  let on = switched.length ? !switched[0]!.on : settings.onOff === '1'
  let since = from
  let sum = 0
  for (const one of switched) {
    if (one.at >= to) break
    if (one.at > since) {
      if (on) sum += one.at - since
      since = one.at
    }
    on = one.on
  }
  return (sum + (on ? to - since : 0)) / HOUR
}

const past = new WeakMap<Building, Map<string, number>>()

/** kWh of the day around a moment. For today the units are taken to run on as they do now. */
export function dayEnergy(site: Site, time: number): number {
  const building = buildingOf(site)
  if (!building.units.size) return 0
  const day = dayText(time, site.zone)
  const start = Date.parse(`${day}T00:00Z`) - site.zone * HOUR
  const weather = 0.85 + chance(site.id, day) * 0.3
  const known = past.get(building) ?? new Map<string, number>()
  past.set(building, known)
  const kept = known.get(day)
  if (kept !== undefined) return kept
  // nobody watched the units before, and nobody knows what they will do
  const watched = start + DAY > building.since && start <= now()
  const usual = new Date(`${day}T00:00Z`).getUTCDay() % 6 ? 1 : 0.85
  let sum = 0
  for (const unit of building.units.values())
    sum += watched ? unit.family.power(unit) * hoursOn(unit, start, start + DAY) : unit.family.usual * usual
  const energy = Math.round(sum * weather)
  if (start + DAY <= now()) known.set(day, energy)
  return energy
}
