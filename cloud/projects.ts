import type { ProjectRow } from '../src/api/calls/home'
import { allRights, rights, type Right } from '../src/config/rights'
import { refuse, say, type Call } from './core/serve'
import type { Building, Site } from './model/machines'
import { buildingOf } from './building/units'
import { membershipOf, people, tenants, type Membership, type Person, type Place } from './people'
import { isGivenIn, rightsOf, rolesOf } from './roles'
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

/** Something for which a right is needed: a device or, with an empty `nid`, the whole project. */
interface Held {
  nid: string
  siteId: string
}
export const heldAt = (siteId: string, nids?: Iterable<string>): Held[] =>
  [...(nids ?? [''])].map((nid) => ({ nid, siteId }))

/** Where somebody holds a role that has a right. */
function placesWith({ places = [], tenantId }: Membership, right: Right): Place[] {
  const roles = rolesOf(tenants.get(tenantId)!)
  return places.filter(({ on, roleId }) => on && rightsOf(roles.find(({ id }) => id === roleId)).includes(right))
}

/** Whether somebody has a right for everything in `held`. */
export function mayFor(membership: Membership | undefined, held: Iterable<Held>, right: Right): boolean {
  if (!membership?.rights.includes(right)) return false
  const { places, kinds } = membership
  if (!places) return [...held].every(({ siteId }) => kinds.includes(sites.get(siteId)!.kind))
  const fitting = placesWith(membership, right)
  return [...held].every(({ nid, siteId }) =>
    fitting.some((place) => place.siteId === siteId && (place.units?.has(nid) ?? true)),
  )
}

/** Works out anew which kinds and rights somebody has. To be called after every change of their places or roles. */
export function followPlaces(membership: Membership) {
  if (!membership.places) return
  const held = membership.places.filter(({ on }) => on)
  const roles = rolesOf(tenants.get(membership.tenantId)!)
  membership.kinds = [...new Set(held.flatMap(({ siteId }) => sites.get(siteId)?.kind ?? []))]
  membership.rights = [...new Set(held.flatMap(({ roleId }) => rightsOf(roles.find(({ id }) => id === roleId))))]
}

/** Whether the caller has a right anywhere or, with a project, for something in it. */
export function has({ person }: Pick<Call, 'person'>, right: Right, site?: Site): boolean {
  const membership = membershipOf(person)
  if (!membership?.rights.includes(right)) return false
  return !site || !membership.places || placesWith(membership, right).some(({ siteId }) => siteId === site.id)
}

const refuseRight = (call: Call) => refuse(say(call, 'You may not do this', '您没有此权限'), 403)
/** Refuses a call for which the caller lacks the right. */
export function needs(call: Call, right: Right, site: Site) {
  if (!has(call, right, site)) refuseRight(call)
}
/** The same where a call concerns no single project: a right held in any of them is enough. */
export function needsAnywhere(call: Call, right: Right) {
  if (!has(call, right)) refuseRight(call)
}

const hasFor = ({ person }: Pick<Call, 'person'>, held: Iterable<Held>, right: Right): boolean => {
  const asked = [...held].filter(({ siteId }) => isGivenIn(sites.get(siteId)!.kind, right))
  return !asked.length || mayFor(membershipOf(person), asked, right)
}
/** The same for devices: the right must come with a role that reaches each of them. */
export function needsFor(call: Call, held: Iterable<Held>, right: Right) {
  if (!hasFor(call, held, right)) refuseRight(call)
}

/** Whether somebody acts for a whole project, and not only for devices in it. */
export const manages = ({ memberships }: Person, { id, tenantId }: Site): boolean =>
  mayFor(
    memberships.find((one) => one.tenantId === tenantId),
    heldAt(id),
    'managePeople',
  )
export const managersOf = (site: Site) => [...people.values()].filter((person) => manages(person, site))
/** Refuses all but managers, for what is set once for everybody in a project. */
export function managedOnly(call: Call, site: Site) {
  if (!manages(call.person, site))
    refuse(say(call, 'Only who manages the project may do this', '仅项目管理员可操作'), 403)
}

/** Refuses who reaches only some devices, for what belongs to everybody in a project. */
export const wholeOnly = (call: Call, { only }: Site) =>
  only && refuse(say(call, 'You do not reach the whole project', '您没有整个项目的权限'), 403)

/** A project's building with only the devices that the caller reaches. */
export function buildingFor(call: Call, projectId: unknown): Building {
  const site = siteOf(call, projectId)
  return narrowed(buildingOf(site), site.only)
}

const codesOf = (holds: (right: Right) => boolean) => allRights.filter(holds).flatMap((right) => rights[right].codes)

/**
 * What the caller may do with a device. It is told only where they hold several roles in its project, which may differ.
 */
export function rightsWith(call: Pick<Call, 'person'>, unit: Held): { rights?: string[] } {
  const places = membershipOf(call.person)?.places?.filter(({ on, siteId }) => on && siteId === unit.siteId) ?? []
  return places.length > 1 ? { rights: codesOf((right) => hasFor(call, [unit], right)) } : {}
}

export function projectRow(call: Pick<Call, 'person'>, site: Site): ProjectRow {
  const { tenantId: _t, kind: _k, centre: _c, zone: _z, holds: _h, accounts: _a, only, ...row } = site
  return {
    ...row,
    areaCode: row.areaId,
    rights: codesOf((right) => has(call, right, site)),
    rightsForAll: codesOf((right) => !only && hasFor(call, heldAt(site.id), right)),
  }
}
