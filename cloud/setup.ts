/** New projects: companies, gateways that bring their devices, and who hears of faults. */
import type { FaultContact, Gateway } from '../src/api/calls/members'
import { allRights } from '../src/config/rights'
import { citiesOf, COUNTRIES } from './areas'
import { families, type Building, type FamilyId, type Site } from './model/machines'
import { gatewayOf } from './building/indoor'
import { buildingOf } from './building/units'
import { Wear } from './model/wear'
import { listIn, refuse, say, serve, type Call } from './core/serve'
import { membershipOf, tenants } from './people'
import { manages, siteOf, sites } from './projects'

/**
 * Keys like these count as integers, so JavaScript lists them in rising order, wherever a new one
 * is written. Each pair is spread into `say`, English first.
 */
const SCENES: Record<string, readonly [en: string, cn: string]> = {
  1010200000: ['Offices', '办公建筑'],
  1010300000: ['Hotels', '旅馆酒店'],
  1010400000: ['Shops', '商业建筑'],
  1010700000: ['Education', '教育建筑'],
  1010900000: ['Health care', '卫生建筑'],
  1020100000: ['Factories', '厂房建筑'],
}

/**
 * `site` is for use in this module. Answers to callers leave it out, since they would otherwise
 * carry the whole project along.
 */
interface Stocked extends Gateway {
  site?: Site
}
/**
 * The counts follow from the index, so a gateway looks the same after each start. Index 0 gives
 * VG26A10001 with 8 indoor units. Index 3 gives 8 + 21 = 29, and the remainder keeps the number
 * between 8 and 32.
 */
const gatewayAt = (i: number): Stocked => ({
  gatewaySn: `VG26A${10001 + i}`,
  nid: `gw-${i + 1}`,
  sysId: `sys-${i + 1}`,
  systemCount: 1 + (i % 3),
  outdoorCount: 1 + (i % 4),
  indoorCount: 8 + ((i * 7) % 25),
})
/**
 * Grows through `connect` and never shrinks, so its length is always the next free index. A
 * gateway that is released stays in the list without a site.
 */
const gateways = Array.from({ length: 24 }, (_, i) => gatewayAt(i))
/** The project to which a gateway is bound; nothing if that is gone. */
const siteWith = ({ site }: Stocked) => (site && sites.get(site.id) === site ? site : undefined)
/**
 * Keyed by the project object, not its id: the contacts go when the project goes, and a new
 * project with the same number starts without any.
 */
const contacts = new WeakMap<Site, FaultContact[]>()

/** `siteOf` may give the caller a copy, and what is kept by a copy is lost. */
const storedSite = (call: Call, id: unknown): Site => sites.get(siteOf(call, id).id)!
/**
 * Counts on `refuse` not returning, since the line after it hands out the project in any case. The
 * result is the stored object, which `contacts` and `siteWith` need because they compare by
 * identity.
 */
function owned(call: Call, id: unknown): Site {
  const site = storedSite(call, id)
  if (!membershipOf(call.person)?.admin)
    refuse(say(call, 'Only who runs the company may do this', '仅企业管理员可操作'), 403)
  return site
}

/** What these gateways connect. All other machines have a gateway of their own, which comes with them. */
const CONNECTED: readonly FamilyId[] = ['indoor', 'AC_FCU', 'commercialHeatPump']
/** Adds the devices of a gateway. They have no group, and are removed together with it. */
function bind(gateway: Stocked, site: Site) {
  const building = buildingOf(site)
  // A copy with empty collections for the family to fill, so that nothing it makes lands in the
  // real building under an id already taken there.
  const brought: Building = { ...building, units: new Map(), groups: new Map(), systems: [] }
  families.get(building.main)!.fill(brought, gateway.indoorCount)
  for (const [i, unit] of [...brought.units.values()].entries()) {
    // The serial number in the id keeps units of different gateways apart: the first unit of
    // VG26A10001 in project 1001 becomes n1001-VG26A100011. The wear is made anew because it is
    // tied to this id.
    const nid = `n${site.id}-${gateway.gatewaySn}${i + 1}`
    const wear = new Wear(nid, unit.family.faults, 'at times')
    const number = `${gateway.gatewaySn}-${i + 1}`
    building.units.set(nid, {
      ...unit,
      nid,
      number,
      wear,
      groupId: 0,
      systemId: gateway.sysId,
    })
  }
  // However many systems the family made, one stands for them here, under the `sysId` that the
  // units above carry. A family without systems adds none.
  if (brought.systems.length) building.systems.push({ nid: gateway.sysId, name: `Gateway ${gateway.gatewaySn}` })
  gateway.site = site
}
/**
 * Finds the devices by `systemId`, the mark that `bind` put on them, so units the building had
 * from the start remain.
 */
function unbind(gateway: Stocked, site: Site) {
  const building = buildingOf(site)
  for (const unit of [...building.units.values()]) if (unit.systemId === gateway.sysId) building.units.delete(unit.nid)
  building.systems = building.systems.filter(({ nid }) => nid !== gateway.sysId)
  gateway.site = undefined
}

const boundTo = (site: Site) => gateways.filter((one) => siteWith(one) === site)
/** The gateway of the machines that a building has had from the start. */
function firstGateway(site: Site): Pick<Gateway, 'gatewaySn' | 'nid' | 'sysId'>[] {
  // A unit whose system belongs to no gateway bound later must have come with the building. If
  // none is left, as in an empty shell, there is no first gateway to show.
  const later = new Set(boundTo(site).map(({ sysId }) => sysId))
  const gatewaySn = gatewayOf(site)
  const stands = [...buildingOf(site).units.values()].some(({ systemId }) => !later.has(systemId))
  return stands ? [{ gatewaySn, nid: `gw-${site.id}`, sysId: `sys-${site.id}` }] : []
}

/** Gives an approved project a gateway with machines. */
export function connect(site: Site) {
  // The index is the present length, so serial numbers do not repeat: with the 24 from the start,
  // the first call makes VG26A10025 with 26 indoor units.
  const gateway = gatewayAt(gateways.length)
  gateways.push(gateway)
  bind(gateway, site)
}

/** A company that nobody runs any more gives its gateways back. */
export function freeGateways(tenantId: string) {
  // Projects have to be in `sites` still when this runs. Gateways of projects already removed are
  // passed over here, and `siteWith` counts them as free anyway.
  for (const gateway of gateways) {
    const site = siteWith(gateway)
    if (site?.tenantId === tenantId) unbind(gateway, site)
  }
}

export function addSite(tenantId: string, name: string, more: Partial<Site> = {}): Site {
  // One above the highest number in use, and at least 1001. The seeded projects end at 1215, so
  // the next would be 1216. Every key of `sites` has to be a number, or the result is NaN.
  const id = String(Math.max(1000, ...[...sites.keys()].map(Number)) + 1)
  const site: Site = {
    id,
    code: `P${id}`,
    name,
    projectType: '129',
    origin: 2,
    tenantId,
    kind: 'zef',
    centre: 'main',
    zone: 1,
    holds: {},
    ...more,
  }
  sites.set(id, site)
  return site
}
export function addTenant(name: string) {
  // Takes the digits after the first letter: t1 to t5 lead to t6. Comparing numbers matters from
  // t10 on, which as text would sort before t9.
  const id = `t${Math.max(...[...tenants.keys()].map((key) => Number(key.slice(1)))) + 1}`
  const tenant = { id, name, verification: 0 as const }
  tenants.set(id, tenant)
  return tenant
}
export const owner = (tenantId: string) => ({ tenantId, admin: true, kinds: ['zef'] as const, rights: allRights })

serve({
  getProjectScenceList: (_ask, call) =>
    Object.entries(SCENES).map(([code, names]) => ({ code, value: say(call, ...names) })),
  checkHasTenant({ tenantNameOrCode }) {
    const wanted = String(tenantNameOrCode).trim().toLowerCase()
    // Matches the whole name or the id, never a part. The input is lowered first, so "T2" finds
    // t2.
    const found = [...tenants.values()].find(({ id, name }) => [id, name.toLowerCase()].includes(wanted))
    return found
      ? { id: found.id, tenantId: found.id, departmentId: `${found.id}-d`, partnerShipTypeId: 'partner' }
      : null
  },
  // Everything in the request is checked before the first change, so a refusal leaves neither a
  // company without a project nor the other way round.
  createTenantAndProject(ask, call) {
    const { person } = call
    if (person.visitor) refuse(say(call, 'Please sign up first', '请先注册账号'), 403)
    const name = String(ask.name ?? '').trim()
    const country = COUNTRIES.find(({ code }) => code === ask.countryCode)
    const city = citiesOf(ask.countryCode).find(({ id }) => id === ask.areaId)
    // The name is trimmed before it is measured: blanks alone are refused, 100 characters pass and
    // 101 do not.
    if (!name || name.length > 100 || !country || !city || !(ask.projectScene in SCENES))
      return refuse(say(call, 'Something about this project is missing', '项目信息不完整'))
    if (ask.onlyCreateProject) {
      const membership = membershipOf(person)
      if (!membership?.admin)
        return refuse(say(call, 'Only who runs the company may create projects', '仅企业管理员可创建项目'), 403)
      // A new project is of the kind `zef`, so the membership must include it. The set keeps it
      // from being listed twice.
      membership.kinds = [...new Set([...membership.kinds, 'zef' as const])]
    } else {
      const company = String(ask.tenantName ?? '').trim()
      if (!company || !tenants.has(String(ask.parentTenantId)))
        refuse(say(call, 'Name the company and its partner', '请填写公司及上级合作伙伴'))
      // The new company becomes the current one before `addSite` below reads it, so the project
      // lands there and not in the former company.
      const tenant = addTenant(company)
      person.memberships.push(owner(tenant.id))
      person.currentTenantId = tenant.id
    }
    const { id } = addSite(person.currentTenantId, name, {
      projectScene: ask.projectScene,
      areaId: city.id,
      areaName: city.name,
      completeAreaName: `${country.name}, ${city.name}`,
      zone: country.zone,
      gmtZoneId: `GMT${country.zone < 0 ? '-' : '+'}0${Math.abs(country.zone)}:00`,
      centre: call.centre,
    })
    return { id }
  },

  getGatewaySnList({ projectId }, call) {
    const site = storedSite(call, projectId)
    const bound = boundTo(site).map(({ gatewaySn, nid, sysId }) => ({ gatewaySn, nid, sysId }))
    // The gateway that came with the building stands first, followed by those bound later.
    return [...firstGateway(site), ...bound]
  },
  getUnArchivedGateway({ accurateGatewaySn }) {
    const wanted = String(accurateGatewaySn).trim().toUpperCase()
    // Shorter input gets an empty answer instead of a long list. "10001" is just long enough and
    // finds VG26A10001, since any part of the serial number matches.
    if (wanted.length < 5) return []
    return gateways
      .filter((one) => !siteWith(one) && one.gatewaySn.includes(wanted))
      .map(({ site: _site, ...gateway }) => gateway)
  },
  addDeviceBySn({ projectId, deviceList }, call) {
    const site = owned(call, projectId)
    if (!CONNECTED.includes(buildingOf(site).main))
      refuse(say(call, 'Service staff connect machines of this kind', '此类设备由服务人员接入'))
    // All are looked up before one is bound, so a single wrong serial number leaves the whole
    // request without effect.
    const found = listIn(call, deviceList).map(({ deviceSn }) =>
      gateways.find((one) => one.gatewaySn === deviceSn && !siteWith(one)),
    )
    if (found.some((one) => !one))
      refuse(say(call, 'The gateway does not exist or has been bound', '网关不存在或已被绑定'))
    // The set matters when a gateway is named twice: binding it again would add its system a
    // second time.
    for (const gateway of new Set(found)) bind(gateway!, site)
    return true
  },
  deleteDeviceBySn({ projectId, deviceList }, call) {
    const site = owned(call, projectId)
    // Tested before the search below, because the building's first gateway is not in `gateways`
    // and would be reported as missing.
    if (listIn(call, deviceList).some(({ deviceSn }) => deviceSn === gatewayOf(site)))
      refuse(
        say(
          call,
          'The whole building hangs on this gateway: only service staff remove it',
          '整栋建筑依赖此网关，仅服务人员可移除',
        ),
      )
    const found = deviceList.map(
      ({ deviceSn }) =>
        gateways.find((one) => one.gatewaySn === deviceSn && siteWith(one) === site) ??
        refuse(say(call, 'There is no such gateway', '网关不存在'), 404),
    )
    // Runs after every serial number has been found. One named twice does no harm, as the second
    // pass finds nothing left to remove.
    for (const gateway of found) unbind(gateway, site)
    return true
  },
  getProjectInfoById({ id }, call) {
    const site = storedSite(call, id)
    const { code, name, projectType } = site
    // Others get an empty list instead of a refusal, so they can still read the rest of the
    // project.
    const deviceFaultContactList = manages(call.person, site) ? (contacts.get(site) ?? []) : []
    return { id: site.id, code, name, projectType, deviceFaultContactList }
  },
  updateDeviceFaultContact({ code, deviceFaultContactList }, call) {
    // The request names the project by its code, such as P1001, so the id has to be found first.
    const site = owned(call, [...sites.values()].find((one) => one.code === code)?.id)
    const whole = ({ userName, email }: FaultContact) => userName && /^\S+@\S+\.\S+$/.test(email)
    if (!Array.isArray(deviceFaultContactList) || !deviceFaultContactList.every(whole))
      refuse(say(call, 'Every contact needs a name and an e-mail address', '请填写完整的联系人信息'))
    // Replaces the whole list. An empty one passes the check above and so clears the contacts.
    contacts.set(site, deviceFaultContactList)
    return true
  },
})
