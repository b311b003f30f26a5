import type { FaultRecord } from '../src/api/calls/devices'
import { detail } from './building/details'
import { say } from './building/find'
import { buildingOf, type Building, type Unit } from './building/units'
import { standbyHours, type Fault } from './building/wear'
import { chance, localText, now } from './core/clock'
import { paged, refuse, serve, type Call } from './core/serve'
import { people, type Person } from './people'
import { buildingFor, siteOf } from './projects'

const HOUR = 3_600_000

interface Order {
  at: number
  number: string
}
interface Book {
  /** faults that were shown; they can be looked up when they are over */
  shown: Map<string, { unit: Unit; fault: Fault }>
  orders: Map<string, Order>
}
const books = new WeakMap<Building['site'], Book>()
function bookOf({ site }: Building): Book {
  const known = books.get(site)
  if (known) return known
  const made: Book = { shown: new Map(), orders: new Map() }
  books.set(site, made)
  return made
}

const read = new WeakMap<Person, Set<string>>()
const readBy = (person: Person) => {
  const known = read.get(person) ?? new Set<string>()
  read.set(person, known)
  return known
}

type Failed = [unit: Unit, fault: Fault]
const isWarning = ({ level }: Fault) => level === '4'

/** What is out of order now, the newest first. */
function current(call: Call, projectId: unknown, devType?: string, warnings = false): Failed[] {
  const building = buildingFor(call, projectId)
  if (devType && devType !== 'indoor') return [] // outdoor units of this cloud never fail
  const list: Failed[] = []
  for (const unit of building.units.values()) {
    const { fault } = unit
    if (fault && !unit.offline && (warnings || !isWarning(fault))) list.push([unit, fault])
  }
  return list.sort(([, a], [, b]) => (b.since ?? 0) - (a.since ?? 0))
}

/** The service takes an order up some time after it was sent. */
const received = (order: Order | undefined) => !!order && now() - order.at > HOUR / 2

function row(call: Call, [unit, fault]: Failed): FaultRecord {
  const building = buildingOf(siteOf(call, unit.siteId))
  const { shown, orders } = bookOf(building)
  const id = fault.id ?? `f-${unit.nid}`
  shown.set(id, { unit, fault })
  const order = orders.get(id)
  const left = standbyHours(fault)
  return {
    id,
    faultId: id,
    nid: unit.nid,
    deviceName: unit.name,
    areaName: building.groups.get(unit.groupId)?.name ?? say(call, 'Ungrouped', '未分组'),
    errorCode: fault.code,
    errorName: say(call, fault.name, fault.cn ?? fault.name),
    devType: 'indoor',
    maintenanceStatus: order ? 1 : 0,
    serviceOrderNo: received(order) ? order!.number : undefined,
    backup: left ? { nid: unit.nid, backupRunStatus: 1, backupRunLeftTime: left } : undefined,
    readStatus: readBy(call.person).has(id) ? 1 : 0,
    startTime: localText(fault.since ?? now(), building.site.zone),
  }
}

/** A fault by its id, or the present one of a unit. */
function faultFor(call: Call, id: unknown, projectId: unknown): Failed {
  const building = buildingFor(call, projectId)
  const nid = /^f-(n\d+-\d+)/.exec(String(id))?.[1] ?? ''
  const unit = building.units.get(nid)
  const old = bookOf(building).shown.get(String(id))
  const fault = unit?.fault
  if (unit && fault && (fault.id === id || id === `f-${nid}`)) return [unit, fault]
  return unit && old ? [unit, old.fault] : refuse(say(call, 'This fault is over', '该故障已消除'), 404)
}

const counted = (many: number) => ({ total: many, indoorCount: many, outdoorCount: 0, commercialHeatPumpCount: 0 })
const ordered = (call: Call, projectId: unknown): Failed[] => {
  const building = buildingFor(call, projectId)
  const { shown, orders } = bookOf(building)
  return [...orders.keys()].toReversed().flatMap((id): Failed[] => {
    const one = shown.get(id)
    return one && building.units.has(one.unit.nid) ? [[one.unit, one.fault]] : []
  })
}

const unread = (call: Call, projectId: unknown, warnings?: boolean) =>
  current(call, projectId, undefined, warnings).filter(([, { id }]) => !readBy(call.person).has(id ?? ''))

serve({
  getUnreadEventList: ({ projectId }, call) =>
    unread(call, projectId, true)
      .slice(0, 20)
      .map((one) => {
        const { faultId, deviceName, errorName } = row(call, one)
        const eventType = isWarning(one[1]) ? 'warning' : 'fault'
        return { eventType, eventTitle: `${deviceName}: ${errorName}`, faultOrWarningId: faultId }
      }),
  getFaultUnread: ({ projectId }, call) =>
    unread(call, projectId)
      .slice(0, 100)
      .map((one) => row(call, one)),
  postSaveReadFault({ faultId, projectId }, call) {
    const [unit, { id }] = faultFor(call, faultId, projectId)
    readBy(call.person).add(id ?? `f-${unit.nid}`)
    return true
  },
  getFaultList: ({ projectId }, call) => current(call, projectId).map((one) => row(call, one)),
  getCurrentFaultPage: (ask, call) =>
    paged(ask.deviceType === 'commercialHeatPump' ? [] : current(call, ask.projectId, ask.devType), ask, (one) =>
      row(call, one),
    ),
  allFault: ({ projectId, devType }, call) =>
    current(call, projectId, devType)
      .map((one) => row(call, one))
      .filter(({ maintenanceStatus }) => !maintenanceStatus),
  countByCate: ({ projectId }, call) => counted(current(call, projectId).length),
  getByFaultId({ faultId, projectId }, call) {
    const failed = faultFor(call, faultId, projectId)
    const [unit, fault] = failed
    const found = row(call, failed)
    const { sn } = detail(unit, call.language)
    return {
      ...found,
      eventType: isWarning(fault) ? 'warning' : 'fault',
      sysTypeName: say(call, 'Multi-split air conditioning', '多联机'),
      deviceType: say(call, 'Indoor unit', '室内机'),
      sn8Type: unit.type.name,
      sn,
      outdoorDevSn: `ODU${unit.systemId.replace(/\D/g, '').padStart(10, '0')}`,
      isMasterOutdoor: false,
      prjStartTime: found.startTime,
      orderSource: found.maintenanceStatus ? 'manual' : undefined,
      serviceStatus: found.serviceOrderNo && say(call, 'A technician is on the way', '工程师已接单'),
    }
  },
  getContactInfo({ projectId }, call) {
    const site = siteOf(call, projectId)
    const owner = [...people.values()].find(({ memberships }) =>
      memberships.some(({ tenantId, admin }) => admin && tenantId === site.tenantId),
    )
    return {
      contactList: owner && [{ realName: owner.name, userName: owner.email, phone: owner.phone }],
      completeAreaName: site.completeAreaName,
      address: site.name,
      areaName: site.areaName,
      latitude: 53.54,
      longitude: 9.99,
    }
  },
  afterServiceOrder({ projectId, name, phone, address, faultIds }, call) {
    if (!name || !phone || !address) refuse(say(call, 'The order is not complete', '报修单不完整'))
    if (!Array.isArray(faultIds) || !faultIds.length) refuse(say(call, 'No fault is chosen', '没有选中故障'))
    const rows = faultIds.map((id) => row(call, faultFor(call, id, projectId)))
    const { orders } = bookOf(buildingOf(siteOf(call, projectId)))
    const at = now()
    for (const { faultId } of rows)
      if (!orders.has(faultId))
        orders.set(faultId, { at, number: `SO${Math.floor(1e8 + chance(faultId, 'order') * 9e8)}` })
    return true
  },
  postOrderCountByCate: ({ projectId }, call) => counted(ordered(call, projectId).length),
  postOrderPage: (ask, call) =>
    paged(ask.devType === 'outdoor' ? [] : ordered(call, ask.projectId), ask, (one) => row(call, one)),
})
