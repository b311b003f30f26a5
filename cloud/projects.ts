import type { ProjectRow } from '../src/api/calls/home'
import { refuse, say, type Call } from './core/serve'
import type { Building, Site } from './model/machines'
import { buildingOf } from './building/units'
import { membershipOf, tenants, type Place } from './people'
import { rightsOf, rolesOf } from './roles'
import { narrowed } from './scope'

export const sites = new Map<string, Site>()

/** The projects that the caller may see now, each with the devices that they reach in it. */
export function visible(call: Call): Site[] {
  const membership = membershipOf(call.person)
  const near = [...sites.values()].filter(
    (site) => site.centre === call.centre && site.tenantId === call.person.currentTenantId,
  )
  if (!membership?.places) return near.filter((site) => membership?.kinds.includes(site.kind))
  return near.flatMap((site) => {
    const places = membership.places!.filter(({ siteId, on }) => on && siteId === site.id)
    if (!places.length) return []
    if (places.some(({ units }) => !units)) return [site]
    return [{ ...site, only: new Set(places.flatMap((place) => reachOf(place, site))) }]
  })
}

/** The devices that somebody was given, with the outdoor units behind them if these were meant too. */
function reachOf({ units = new Set(), outdoor }: Place, site: Site): string[] {
  if (!outdoor) return [...units]
  const building = buildingOf(site)
  const near = new Set([...units].map((nid) => building.units.get(nid)?.systemId))
  return [...units, ...building.systems.flatMap((one) => (one.outdoor && near.has(one.nid) ? one.outdoor.nid : []))]
}

/** A project that the caller names; a foreign one does not exist for them. */
export const siteOf = (call: Call, id: unknown): Site =>
  visible(call).find((site) => site.id === String(id)) ??
  refuse(say(call, 'There is no such project', '项目不存在'), 404)

/** The same where a project is told by its code. */
export const siteByCode = (call: Call, code: unknown): Site =>
  visible(call).find((site) => site.code === String(code)) ??
  refuse(say(call, 'There is no such project', '项目不存在'), 404)

/** Holds back what the caller has no right to. */
export function needs(call: Call, ...codes: string[]) {
  const rights = membershipOf(call.person)?.rights ?? []
  if (!codes.some((code) => rights.includes(code))) refuse(say(call, 'You may not do this', '您没有此权限'), 403)
}

/** The same for devices: the right must come with a role that reaches each of them. */
export function needsFor(call: Call, units: Iterable<{ nid: string; siteId: string }>, ...codes: string[]) {
  needs(call, ...codes)
  const membership = membershipOf(call.person)
  if (!membership?.places) return
  const roles = rolesOf(tenants.get(membership.tenantId)!)
  const places = membership.places.filter(
    ({ on, roleId }) => on && rightsOf(roles.find(({ id }) => id === roleId)).some((code) => codes.includes(code)),
  )
  for (const { nid, siteId } of units)
    if (!places.some((place) => place.siteId === siteId && (place.units?.has(nid) ?? true)))
      refuse(say(call, 'You may not do this', '您没有此权限'), 403)
}

/** What belongs to everybody in a project is not changed by who reaches only some of its devices. */
export const wholeOnly = (call: Call, { only }: Site) =>
  only && refuse(say(call, 'You do not reach the whole project', '您没有整个项目的权限'), 403)

/** A project's building with only the devices that the caller reaches. */
export function buildingFor(call: Call, projectId: unknown): Building {
  const site = siteOf(call, projectId)
  return narrowed(buildingOf(site), site.only)
}

export const projectRow = ({
  tenantId: _t,
  kind: _k,
  centre: _c,
  zone: _z,
  holds: _h,
  accounts: _a,
  only: _o,
  ...row
}: Site): ProjectRow => ({ ...row, areaCode: row.areaId })
