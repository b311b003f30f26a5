import { now } from '../core/clock'
import { keptIn } from '../core/keep'
import { refuse, say, type Call } from '../core/serve'
import type { Person } from '../people'
import { buildingFor } from '../projects'
import { faultOf, machineOf, machinesOf } from './units'
import type { Building, Unit } from '../model/machines'
import { nidOfFault, type Fault } from '../model/wear'

/** Which faults and messages somebody has opened, by their ids. */
const read = new WeakMap<Person, Set<string>>()
export const readBy = (person: Person) => keptIn(read, person, () => new Set<string>())

export type Failed = [unit: Unit, fault: Fault]
export const isWarning = ({ level }: Pick<Fault, 'level'>) => level === '4'
export const isActive = ({ until }: Fault) => until > now()

/** How long it has lasted, in words. */
export function lasted(call: Call, { since, until }: Fault): string {
  const minutes = Math.max(1, Math.floor((Math.min(until, now()) - since) / 60_000))
  const [hours, rest] = [Math.floor(minutes / 60), minutes % 60]
  return say(call, `${hours ? `${hours} h ` : ''}${rest} min`, `${hours ? `${hours}小时` : ''}${rest}分钟`)
}

/** What is out of order now, the newest first. */
export function current(building: Pick<Building, 'units' | 'systems'>, sort?: string, warnings = false): Failed[] {
  const list: Failed[] = []
  for (const unit of machinesOf(building)) {
    if (sort && sort !== unit.family.id) continue
    const fault = faultOf(unit)
    if (fault && !unit.offline && (warnings || !isWarning(fault))) list.push([unit, fault])
  }
  return list.sort(([, a], [, b]) => b.since - a.since)
}

/** A fault by its id, also when it is over. */
export function faultFor(call: Call, id: unknown, projectId: unknown): Failed {
  const unit = machineOf(buildingFor(call, projectId), nidOfFault(id))
  const fault = unit?.wear.find(String(id))
  return unit && fault ? [unit, fault] : refuse(say(call, 'There is no such fault', '故障不存在'), 404)
}
