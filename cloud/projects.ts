import type { ProjectRow } from '../src/api/calls/home'
import type { KindId } from '../src/config/kinds'
import { refuse, type Call } from './core/serve'
import { membershipOf } from './people'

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
      (membership?.kinds.includes(site.kind) ?? false),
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

export const projectRow = ({ tenantId: _t, kind: _k, centre: _c, zone: _z, size: _s, ...row }: Site): ProjectRow => row
