import { refuse, type Call } from '../core/serve'
import type { Person } from '../people'
import { buildingFor } from '../projects'
import { say } from './find'
import { faultOf, type Building, type Unit } from './units'
import { nidOfFault, type Fault } from './wear'

/** Which faults and messages somebody has opened, by their ids. */
const read = new WeakMap<Person, Set<string>>()
export const readBy = (person: Person) => {
  const known = read.get(person) ?? new Set<string>()
  read.set(person, known)
  return known
}

export type Failed = [unit: Unit, fault: Fault]
export const isWarning = ({ level }: Fault) => level === '4'

/** What is out of order now, the newest first. */
export function current(call: Call, projectId: unknown, sort?: string, warnings = false): Failed[] {
  const building = buildingFor(call, projectId)
  const list: Failed[] = []
  for (const unit of building.units.values()) {
    if (sort && sort !== unit.family.id) continue // outdoor units of this cloud never fail
    const fault = faultOf(unit)
    if (fault && !unit.offline && (warnings || !isWarning(fault))) list.push([unit, fault])
  }
  return list.sort(([, a], [, b]) => b.since - a.since)
}

export const failedIn = ({ units }: Building, id: unknown): Failed | undefined => {
  const unit = units.get(nidOfFault(id))
  const fault = unit?.wear.find(String(id))
  return unit && fault && [unit, fault]
}
/** A fault by its id, also when it is over. */
export const faultFor = (call: Call, id: unknown, projectId: unknown): Failed =>
  failedIn(buildingFor(call, projectId), id) ?? refuse(say(call, 'There is no such fault', '故障不存在'), 404)
