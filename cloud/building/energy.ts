import { chance, dayText, now } from '../core/clock'
import type { Site } from '../projects'
import { buildingOf, type Building, type Unit } from './units'

const DAY = 86_400_000
const HOUR = 3_600_000

/** What a unit takes while it runs, in kW. */
const power = ({ settings }: Unit) =>
  (settings.runMode === '1' ? 0.05 : 0.19) * (settings.isEconomicRunning === '1' ? 0.85 : 1)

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
  if (!site.size) return 0
  const building = buildingOf(site)
  const day = dayText(time, site.zone)
  const start = Date.parse(`${day}T00:00Z`) - site.zone * HOUR
  const weather = 0.85 + chance(site.id, day) * 0.3
  // nobody watched the units before, and nobody knows what they will do
  if (start + DAY <= building.since || start > now()) {
    const weekday = new Date(`${day}T00:00Z`).getUTCDay()
    return Math.round(site.size * (weekday % 6 ? 3.4 : 2.9) * weather)
  }
  const known = past.get(building) ?? new Map<string, number>()
  past.set(building, known)
  const kept = known.get(day)
  if (kept !== undefined) return kept
  let sum = 0
  for (const unit of building.units.values()) sum += power(unit) * hoursOn(unit, start, start + DAY)
  const energy = Math.round(sum * weather)
  if (start + DAY <= now()) known.set(day, energy)
  return energy
}
