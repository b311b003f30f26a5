import type { ProjectRow } from '../src/api/calls/home'
import type { KindId } from '../src/config/kinds'
import { refuse, type Call } from './core/serve'
import { buildingOf, type Building, type Group } from './building/units'
import { membershipOf, tenants } from './people'
import { rightsOf, rolesOf } from './roles'

export interface Site extends ProjectRow {
  tenantId: string
  kind: KindId
  centre: string
  /** hours from UTC */
  zone: number
  /** how many units the building has */
  size: number
}

export const sites = new Map<string, Site>()

/** The projects that the caller may see now. */
export function visible(call: Call): Site[] {
  const membership = membershipOf(call.person)
  return [...sites.values()].filter(
    (site) =>
      site.centre === call.centre &&
      site.tenantId === call.person.currentTenantId &&
      (membership?.places
        ? membership.places.some(({ siteId, on }) => on && siteId === site.id)
        : (membership?.kinds.includes(site.kind) ?? false)),
  )
}

/** A project that the caller names; a foreign one does not exist for them. */
export const siteOf = (call: Call, id: unknown): Site =>
  visible(call).find((site) => site.id === String(id)) ??
  refuse(call.language === 'cn' ? '项目不存在' : 'There is no such project', 404)

/** Holds back what the caller has no right to. */
export function needs(call: Call, ...codes: string[]) {
  const rights = membershipOf(call.person)?.rights ?? []
  if (!codes.some((code) => rights.includes(code)))
    refuse(call.language === 'cn' ? '您没有此权限' : 'You may not do this', 403)
}

/** Whether the caller reaches a device, with `codes` under a role that holds one of these rights. */
export function reaches(call: Call, unit: { nid: string; siteId: string }, ...codes: string[]): boolean {
  const membership = membershipOf(call.person)
  if (!membership) return false
  if (!membership.places) return !codes.length || codes.some((code) => membership.rights.includes(code))
  const tenant = tenants.get(membership.tenantId)
  return membership.places.some(
    ({ siteId, on, units, roleId }) =>
      on &&
      siteId === unit.siteId &&
      (!units || units.has(unit.nid)) &&
      (!codes.length ||
        codes.some((code) => rightsOf(rolesOf(tenant!).find(({ id }) => id === roleId)).includes(code))),
  )
}

/** A project's building with only the devices that the caller reaches. */
export function buildingFor(call: Call, projectId: unknown): Building {
  const building = buildingOf(siteOf(call, projectId))
  const places = membershipOf(call.person)?.places?.filter(({ siteId, on }) => on && siteId === building.site.id)
  if (!places || places.some(({ units }) => !units)) return building
  const units = new Map([...building.units].filter(([nid]) => places.some((place) => place.units!.has(nid))))
  const groups = new Map<number, Group>()
  for (const unit of units.values())
    for (let group = building.groups.get(unit.groupId); group; group = building.groups.get(group.parentId))
      groups.set(group.id, group)
  const systems = building.systems.filter(({ nid }) => [...units.values()].some(({ systemId }) => systemId === nid))
  return { ...building, units, groups: new Map([...building.groups].filter(([id]) => groups.has(id))), systems }
}

export const projectRow = ({ tenantId: _t, kind: _k, centre: _c, zone: _z, size: _s, ...row }: Site): ProjectRow => row
