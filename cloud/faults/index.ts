/*
 * Serves the fault calls that span all families of machines: unread events, current faults,
 * running on in spite of a fault, and repair orders with their contacts. Lists of current faults
 * start from `current`, those of reported faults from the building's orders, and `row` shapes the
 * records of both. The imports of `./heatPumps`, `./messages` and `./notices` matter for their
 * side effect, as each serves further calls when it loads. That happens before `serveAlike` at the
 * end gives some of these calls a second name.
 */
import type { FaultAsk, FaultRecord } from '../../src/api/calls/faults'
import { detail } from '../building/details'
import type { FamilyId, Building, Unit } from '../model/machines'
import { current, faultFor, isActive, isWarning, readBy, type Failed } from '../building/faults'
import { unitFor } from '../building/find'
import { outdoorNumber } from '../building/indoor'
import { isReportable, orderFor, ordersOf, sendOrder, sourceOf, stageOf } from '../building/repairs'
import { faultOf, machineOf, placeName } from '../building/units'
import { canRunOn, nidOfFault, standbyHours } from '../model/wear'
import { localText, now } from '../core/clock'
import { listIn, paged, refuse, say, serve, serveAlike, type Call } from '../core/serve'
import { dictionaries } from '../dictionaries'
import { buildingFor, siteOf } from '../projects'
import './heatPumps'
import './messages'
import './notices'
import { contactOf, formOf, pendingOrders, PROGRESS } from './service'

export { PROGRESS }

const row =
  (call: Call, building: Building) =>
  ([unit, fault]: Failed): FaultRecord => {
    const { id } = fault
    const order = orderFor(building, id)
    // Undefined without an order, and also for a stage that has no words in `PROGRESS`;
    // `serviceStatus` is then undefined too.
    const progress = order && PROGRESS[stageOf(order)]
    // Decides `backupRunStatus` as well as the time left: 5 hours give status 1 and 5, while 0
    // gives status 0 and 0. Both are sent only while the fault is active and of a kind that allows
    // running on.
    const left = standbyHours(fault)
    return {
      id,
      faultId: id,
      nid: unit.nid,
      deviceName: unit.name,
      areaName: placeName(building.groups, unit.groupId) ?? say(call, 'Ungrouped', '未分组'),
      errorCode: fault.code,
      errorName: say(call, fault.name, fault.cn),
      devType: ['indoor', 'outdoor'].includes(unit.family.id) ? unit.family.id : undefined,
      maintenanceStatus: order ? 1 : 0,
      serviceOrderNo: order && stageOf(order) !== 'sent' ? order.number : undefined,
      serviceStatus: progress && say(call, ...progress),
      backup:
        canRunOn(fault) && isActive(fault)
          ? { nid: unit.nid, backupRunStatus: left ? 1 : 0, backupRunLeftTime: left }
          : undefined,
      readStatus: readBy(call.person).has(id) ? 1 : 0,
      startTime: localText(fault.since, building.site.zone),
    }
  }

/** The family whose faults are asked for: the fault page names it by `devType`, the event centre only by its system. */
const sortOf = ({ deviceType, devType }: Partial<FaultAsk>) => devType || (deviceType === 'vrf' ? 'indoor' : deviceType)

/**
 * Callers pass one unit for each fault, so a unit with two faults counts twice. `total` takes in
 * every family, so it can exceed the sum of the others: two indoor units, an outdoor one and a
 * chiller give 4, with 2, 1 and 0.
 */
function counted(units: readonly Unit[]) {
  const many = (id: FamilyId) => units.filter(({ family }) => family.id === id).length
  return {
    total: units.length,
    indoorCount: many('indoor'),
    outdoorCount: many('outdoor'),
    commercialHeatPumpCount: many('commercialHeatPump'),
  }
}

/** The faults that were reported for repair, those of the newest order first. */
const reported = (building: Building, sort?: string): [Unit, string][] =>
  ordersOf(building)
    .toReversed()
    .flatMap(({ faultIds, at, cancelled }) => (cancelled || at > now() ? [] : faultIds))
    .flatMap((id): [Unit, string][] => {
      // The fault's id tells its machine. Faults whose machine is not found in this building are
      // dropped, so a caller who reaches only some units sees only their orders.
      const unit = machineOf(building, nidOfFault(id))
      return unit && (!sort || unit.family.id === sort) ? [[unit, id]] : []
    })

/** What the caller has not opened yet. */
const unread = (call: Call, building: Building, warnings?: boolean) =>
  current(building, undefined, warnings).filter(([, { id }]) => !readBy(call.person).has(id))

/** The codes under which the dictionary `deviceType` names a family's system and its machines. */
const WORDS: Readonly<Record<FamilyId, readonly [system: string, machine: string]>> = {
  indoor: ['129', 'indoor'],
  outdoor: ['129', 'outdoor'],
  AC_FCU: ['fengjipanguan', 'fengjipanguan'],
  commercialHeatPump: ['203', '203'],
  elevator: ['100', 'elevator'],
  chiller: ['201', 'chiller'],
  airCompressor: ['299', 'airCompressor'],
}

serve({
  getUnreadEventList: ({ projectId }, call) =>
    unread(call, buildingFor(call, projectId), true).map(([{ name }, fault]) => ({
      eventType: isWarning(fault) ? 'warning' : 'fault',
      eventTitle: `${name}: ${say(call, fault.name, fault.cn)}`,
      faultOrWarningId: fault.id,
    })),
  getFaultUnread({ projectId }, call) {
    const building = buildingFor(call, projectId)
    return unread(call, building).map(row(call, building))
  },
  // The fault is looked up in the project first, and the id that is stored is the one found, not
  // the text that was sent.
  postSaveReadFault({ faultId, projectId }, call) {
    const [, { id }] = faultFor(call, faultId, projectId)
    readBy(call.person).add(id)
    return true
  },
  getFaultList({ projectId }, call) {
    const building = buildingFor(call, projectId)
    return current(building).map(row(call, building))
  },
  getCurrentFaultPage(ask, call) {
    const building = buildingFor(call, ask.projectId)
    return paged(current(building, sortOf(ask)), ask, row(call, building))
  },
  // Leaves out faults that already have an order, unlike `getCurrentFaultPage`, and returns the
  // rest in one list without paging.
  allFault(ask, call) {
    const building = buildingFor(call, ask.projectId)
    return current(building, sortOf(ask))
      .filter(([, { id }]) => !orderFor(building, id))
      .map(row(call, building))
  },
  countByCate: ({ projectId }, call) => counted(current(buildingFor(call, projectId)).map(([unit]) => unit)),
  // Reading the detail does not mark the fault as read; `postSaveReadFault` does that.
  getByFaultId({ faultId, projectId }, call) {
    const failed = faultFor(call, faultId, projectId)
    const [unit, fault] = failed
    const building = buildingFor(call, projectId)
    const found = row(call, building)(failed)
    const order = orderFor(building, fault.id)
    // Turns the two codes of the family into names, in Chinese for `cn` and in English for any
    // other language. A heat pump has the same code twice, so both names are equal.
    const [system, machine] = WORDS[unit.family.id].map(
      (code) => dictionaries.deviceType[code]![call.language === 'cn' ? 'zh-CN' : 'en-US'],
    )
    // Indoor units take their serial number from `detail` and name the outdoor unit of their
    // system; other families show their own number.
    const indoor = unit.family.id === 'indoor'
    return {
      ...found,
      eventType: isWarning(fault) ? 'warning' : 'fault',
      sysTypeName: system,
      deviceType: machine,
      sn8Type: say(call, unit.type.name, unit.type.cn ?? unit.type.name),
      sn: indoor ? detail(unit, call.language).sn : unit.number,
      outdoorDevSn: indoor ? outdoorNumber(unit.systemId) : undefined,
      isMasterOutdoor: unit.family.id === 'outdoor',
      prjStartTime: found.startTime,
      orderSource: order && sourceOf(order),
    }
  },
  backupOn({ nid, projectId }, call) {
    const unit = unitFor(call, nid, projectId)
    const fault = faultOf(unit)
    if (!fault || !canRunOn(fault)) return refuse(say(call, 'This unit cannot run on now', '该设备当前不支持后备运行'))
    // Hours left mean that the unit is running on already. A repeated call then changes nothing
    // and still succeeds, so it cannot extend the time.
    if (!standbyHours(fault)) unit.wear.runOn(fault.id, now())
    return true
  },

  getContactInfo({ projectId }, call) {
    const site = siteOf(call, projectId)
    // `person` is undefined if the project's tenant has no administrator, and `contactList` is
    // then undefined rather than an empty list.
    const { person, address, latitude, longitude } = contactOf(site)
    return {
      contactList: person && [{ realName: person.name, userName: person.email, phone: person.phone }],
      completeAreaName: [site.completeAreaName, address].filter(Boolean).join(', '),
      address,
      areaName: site.areaName,
      latitude,
      longitude,
      pending: pendingOrders(buildingFor(call, projectId)),
    }
  },
  afterServiceOrder({ projectId, faultIds, ...contact }, call) {
    const form = formOf(call, contact)
    const building = buildingFor(call, projectId)
    // The set removes repeated ids, and `faultFor` ties each one to the project. For a, a and b,
    // where b cannot be reported any more, the order is sent for a alone; it is refused only if
    // nothing is left.
    const ids = new Set(listIn(call, faultIds).map((id) => faultFor(call, id, projectId)[1].id))
    const open = [...ids].filter((id) => isReportable(building, id))
    if (!open.length) refuse(say(call, 'This has been reported already', '该故障已报修'))
    sendOrder(building, open, form)
    return true
  },
  postOrderCountByCate: ({ projectId }, call) => counted(reported(buildingFor(call, projectId)).map(([unit]) => unit)),
  postOrderPage(ask, call) {
    const building = buildingFor(call, ask.projectId)
    const show = row(call, building)
    // An order holds only ids, so the fault is fetched from the unit's `wear`, which also finds
    // those that are over. The `!` relies on `wear` still knowing each reported fault.
    return paged(reported(building, sortOf(ask)), ask, ([unit, id]) => show([unit, unit.wear.find(id)!]))
  },
})

/** Fan-coils ask under paths of their own. */
serveAlike({
  getCurrentFaultPageFCU: 'getCurrentFaultPage',
  getUnreadEventListFCU: 'getUnreadEventList',
  getSystemFaultPageFCU: 'getSystemFaultPage',
  readSystemFaultFCU: 'readSystemFault',
  deleteSystemFaultFCU: 'deleteSystemFault',
})
