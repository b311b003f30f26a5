/*
 * Serves the fault pages, the read marks and the repair orders. Faults travel as pairs of a unit
 * and its fault; handlers select and cut the pairs first, and `row` turns what is left into the
 * record for the app. Whether a fault is read depends on the person who asks, whether it is
 * reported depends on the orders of the building. Once a fault is in an order it leaves `allFault`
 * and turns up in the order calls.
 */
import type { FaultAsk, FaultRecord } from '../src/api/calls/devices'
import { current, failedIn, faultFor, isWarning, readBy, type Failed } from './building/faults'
import { detail } from './building/details'
import { say } from './building/find'
import type { FamilyId } from './building/family'
import { orderFor, ordersOf, sendOrder, stageOf, type Stage } from './building/repairs'
import { buildingOf } from './building/units'
import { standbyHours } from './building/wear'
import { localText } from './core/clock'
import { paged, refuse, serve, type Call } from './core/serve'
import { people } from './people'
import { buildingFor, siteOf } from './projects'

/**
 * The stage `sent` has no words, so `serviceStatus` is left out until somebody has taken the
 * order.
 */
const PROGRESS: Partial<Record<Stage, [en: string, cn: string]>> = {
  accepted: ['A technician has taken the order', '工程师已接单'],
  'under way': ['A technician is on the way', '工程师已出发'],
  done: ['The repair is done', '维修已完成'],
}

function row(call: Call, [unit, fault]: Failed): FaultRecord {
  const building = buildingOf(siteOf(call, unit.siteId))
  const { id } = fault
  // An order sets `maintenanceStatus` to 1 as soon as it exists, but its number is held back while
  // the stage is still `sent`.
  const order = orderFor(building, id)
  // No hours left means no `backup` at all, not a backup with 0 hours.
  const left = standbyHours(fault)
  return {
    id,
    faultId: id,
    nid: unit.nid,
    deviceName: unit.name,
    areaName: building.groups.get(unit.groupId)?.name ?? say(call, 'Ungrouped', '未分组'),
    errorCode: fault.code,
    errorName: say(call, fault.name, fault.cn),
    devType: unit.family.id,
    maintenanceStatus: order ? 1 : 0,
    serviceOrderNo: order && stageOf(order) !== 'sent' ? order.number : undefined,
    backup: left ? { nid: unit.nid, backupRunStatus: 1, backupRunLeftTime: left } : undefined,
    readStatus: readBy(call.person).has(id) ? 1 : 0,
    startTime: localText(fault.since, building.site.zone),
  }
}

/** The event centre asks for whole systems, the fault page for their indoor or outdoor side. */
const sortOf = ({ deviceType, devType }: FaultAsk) => devType || (deviceType === 'vrf' ? 'indoor' : deviceType)

function counted(failed: readonly Failed[]) {
  // Sorted by the family of the unit, not by the fault. `total` is the length of the whole list,
  // whatever the families are.
  const many = (id: FamilyId) => failed.filter(([{ family }]) => family.id === id).length
  return {
    total: failed.length,
    indoorCount: many('indoor'),
    outdoorCount: 0,
    commercialHeatPumpCount: many('commercialHeatPump'),
  }
}
/**
 * `toReversed` works on a copy, so the orders of the building keep their own sequence. Each order
 * is unfolded into its faults, and an id for which `failedIn` finds nothing is dropped. An order
 * of three faults of which one is gone thus gives two pairs.
 */
const ordered = (call: Call, projectId: unknown): Failed[] => {
  const building = buildingFor(call, projectId)
  return ordersOf(building)
    .toReversed()
    .flatMap(({ faultIds }) => faultIds.flatMap((id) => [failedIn(building, id)].flatMap((one) => (one ? [one] : []))))
}

/**
 * If `warnings` is left out, `current` receives undefined and applies its own default;
 * `getUnreadEventList` asks with true.
 */
const unread = (call: Call, projectId: unknown, warnings?: boolean) =>
  current(call, projectId, undefined, warnings).filter(([, { id }]) => !readBy(call.person).has(id))

serve({
  // Cut to 20 before the mapping, so no rows are built for events that are not sent.
  // `getFaultUnread` does the same with 100.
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
    // The lookup comes first, so an id that it refuses leaves no mark. The mark uses the id of the
    // fault that was found, not the raw value of the request.
    const [, { id }] = faultFor(call, faultId, projectId)
    readBy(call.person).add(id)
    return true
  },
  getFaultList: ({ projectId }, call) => current(call, projectId).map((one) => row(call, one)),
  getCurrentFaultPage: (ask, call) => paged(current(call, ask.projectId, sortOf(ask)), ask, (one) => row(call, one)),
  // Leaves the faults that no order covers yet, since `maintenanceStatus` is 0 for those alone.
  allFault: ({ projectId, devType }, call) =>
    current(call, projectId, devType)
      .map((one) => row(call, one))
      .filter(({ maintenanceStatus }) => !maintenanceStatus),
  countByCate: ({ projectId }, call) => counted(current(call, projectId)),
  getByFaultId({ faultId, projectId }, call) {
    const failed = faultFor(call, faultId, projectId)
    const [unit, fault] = failed
    const found = row(call, failed)
    const { sn } = detail(unit, call.language)
    const order = orderFor(buildingOf(siteOf(call, unit.siteId)), fault.id)
    // Undefined both without an order and for an order that nobody has taken; `serviceStatus` then
    // stays undefined too.
    const progress = order && PROGRESS[stageOf(order)]
    // For `outdoorDevSn` only the digits of the system id count, filled up to ten: an id such as
    // `s12-3` would give `ODU0000000123`.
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
      serviceStatus: progress && say(call, ...progress),
    }
  },
  getContactInfo({ projectId }, call) {
    const site = siteOf(call, projectId)
    // The first admin of the tenant in the order of `people`. If there is none, `contactList` is
    // undefined and the rest of the answer stays as it is.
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
    const building = buildingOf(siteOf(call, projectId))
    // All ids are looked up before anything is sent, so one refused id stops the whole order.
    // Faults that already have an order are then left out: with a reported and b not, the new
    // order holds b only.
    const open = faultIds.map((id) => faultFor(call, id, projectId)[1].id).filter((id) => !orderFor(building, id))
    // If nothing is left, no empty order is made and the call still answers true, so sending the
    // same form twice does no harm.
    if (open.length) sendOrder(building, open, { name, phone, address })
    return true
  },
  postOrderCountByCate: ({ projectId }, call) => counted(ordered(call, projectId)),
  // No order is listed for the outdoor side, so that filter gives an empty page without looking at
  // the orders.
  postOrderPage: (ask, call) =>
    paged(ask.devType === 'outdoor' ? [] : ordered(call, ask.projectId), ask, (one) => row(call, one)),
})
