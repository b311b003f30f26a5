import { kindOfType } from '../../src/config/kinds'
import { listIn, refuse, say, type Call } from '../core/serve'
import { buildingFor, siteOf, visible } from '../projects'
import { families, mainFamily, type Family, type Building, type Group, type Unit } from '../model/machines'
import { buildingOf, nidOf, siteIdOfGroup } from './units'

/** A unit that the caller names: it must stand in a project that they may see, and be among those they reach. */
export function unitFor(call: Call, id: unknown, projectId?: unknown): Unit {
  const nid = nidOf(id)
  const places = projectId === undefined ? visible(call) : [siteOf(call, projectId)]
  for (const site of places) {
    const unit = nid.startsWith(`n${site.id}-`) ? buildingOf(site).units.get(nid) : undefined
    if (unit && (site.only?.has(unit.nid) ?? true)) return unit
  }
  return refuse(say(call, 'There is no such unit', '设备不存在'), 404)
}

/** The units of a project that the caller lists, each once. */
export function unitsFor(call: Call, ids: readonly unknown[] | undefined, projectId: unknown): Unit[] {
  const { units } = buildingFor(call, projectId)
  const nids = [...new Set(listIn(call, ids).map(nidOf))]
  const found = nids.flatMap((nid) => units.get(nid) ?? [])
  if (found.length === nids.length) return found
  return refuse(
    say(call, 'Some of these units are gone or no longer yours', '部分设备已不存在，或已不在您的管理范围内'),
    404,
  )
}

/** The same for schedules and shortcuts, which keep ids: a unit may be gone when they run. */
export function nidsIn(call: Call, ids: unknown, { units }: Building): string[] {
  if (!Array.isArray(ids) || !ids.length) return refuse(say(call, 'Please select device', '请选择设备'))
  const nids = [...new Set(ids.map(nidOf))]
  return nids.every((nid) => units.has(nid)) ? nids : refuse(say(call, 'There is no such unit', '设备不存在'), 404)
}

/** A group that the caller names, with its building. */
export function groupFor(call: Call, id: unknown, projectId: unknown = siteIdOfGroup(id)): [Group, Building] {
  const building = buildingOf(siteOf(call, projectId))
  const group = building.groups.get(Number(id)) ?? refuse(say(call, 'There is no such group', '分组不存在'), 404)
  return [group, building]
}

/** The machines that a `scene` is about where no unit is named: those of the project that is open in the app. */
export function familyFor(call: Call, scene: unknown): Family {
  const kind = kindOfType(call.projectType) ?? 'zef'
  const family = families.get(mainFamily[kind])!
  return family.scenes.includes(String(scene)) ? family : refuse(`Unknown scene: ${String(scene)}`)
}

export function nameIn(call: Call, text: unknown): string {
  const name = typeof text === 'string' ? text.trim() : ''
  if (!name) refuse(say(call, 'Please enter a name', '请输入名称'))
  if (name.length > 100) refuse(say(call, 'This name is too long', '名称过长'))
  return name
}
