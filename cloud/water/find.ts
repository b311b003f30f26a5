import type { KindFilter } from '../../src/api/calls/chiller'
import type { Machine } from '../building/chiller'
import { unitFor } from '../building/find'
import type { Unit } from '../model/machines'
import { refuse, say, type Call } from '../core/serve'
import { buildingFor, needsFor, siteByCode } from '../projects'
import { chillers } from './chillers'
import { compressors } from './compressors'
import type { Panel } from './gauges'

const PANELS: Readonly<Record<string, Panel>> = { chiller: chillers, airCompressor: compressors }
export const isMachine = (unit: Unit): unit is Machine => unit.family.id in PANELS
export const panelOf = ({ family }: Machine) => PANELS[family.id]!

/** A list that may have come as a query, joined by commas. */
export const listed = (value: unknown): string[] =>
  (Array.isArray(value) ? value : String(value ?? '').split(',')).map(String).filter(Boolean)

/** The chillers and air compressors of a project that the caller reaches, or only those of the types they name. */
export function machinesOf(call: Call, projectId: unknown, { deviceTypes, sysTypes }: KindFilter = {}): Machine[] {
  const types = new Set(listed(deviceTypes ?? sysTypes))
  return [...buildingFor(call, projectId).units.values()]
    .filter(isMachine)
    .filter(({ family, type }) => !types.size || types.has(family.id) || types.has(type.code))
}
/** The same for a project that is named by its code, or only the machine `nid` in it. */
export function machinesByCode(call: Call, projectCode: unknown, nid?: unknown): Machine[] {
  const { id } = siteByCode(call, projectCode)
  return nid ? [machineFor(call, nid, id)] : machinesOf(call, id)
}

/** Refuses who may not see the health of these machines. */
export function diagnosed<T extends Machine | readonly Machine[]>(call: Call, machines: T): T {
  needsFor(call, [machines].flat(), 'diagnoseChillers')
  return machines
}

export function machineFor(call: Call, nid: unknown, projectId?: unknown): Machine {
  const unit = unitFor(call, nid, projectId)
  return isMachine(unit) ? unit : refuse(say(call, 'There is no such machine', '设备不存在'), 404)
}
