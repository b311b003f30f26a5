/*
 * Serves the calls about faults of commercial heat pumps, from pages and counts to the detail of
 * one fault and the sending of a repair order. Faults travel as pairs of unit and fault, and
 * `rowOf` turns a pair into the record that the caller gets. Whether a fault was reported comes
 * from the building's orders, and whether it was read from a set of ids kept for the person.
 */
import type { HeatPumpFault } from '../../src/api/calls/faults'
import { current, faultFor, isActive, isWarning, lasted, readBy, type Failed } from '../building/faults'
import { unitFor, unitsFor } from '../building/find'
import { isReportable, orderFor, sendOrder, sourceOf, stageOf } from '../building/repairs'
import { faultOf } from '../building/units'
import type { Building, Unit } from '../model/machines'
import { nidOfFault, type Fault } from '../model/wear'
import { dayText, localText, now } from '../core/clock'
import { paged, refuse, say, serve, type Call } from '../core/serve'
import { buildingFor, siteByCode } from '../projects'
import { advice } from './advice'
import { contactOf, formOf, pendingOrders, PROGRESS } from './service'

const YEAR = 366 * 86_400_000
export const SORT = 'commercialHeatPump'

/**
 * Takes the call and the building first, so that the function it returns can be handed straight to
 * `map` or `paged`.
 */
export const rowOf =
  (call: Call, building: Building) =>
  ([unit, fault]: Failed): HeatPumpFault => {
    const isMaintain = !!orderFor(building, fault.id)
    return {
      id: fault.id,
      nid: unit.nid,
      deviceName: unit.name,
      faultName: say(call, fault.name, fault.cn),
      errorCode: fault.code,
      faultLevel: Number(fault.level),
      faultReportTime: localText(fault.since, building.site.zone),
      status: isActive(fault) ? 1 : 0,
      isMaintain,
      maintenanceStatus: isMaintain ? '1' : '0',
      readStatus: readBy(call.person).has(fault.id),
    }
  }

/** The faults of the last year that are over, the newest first. */
const past = (units: Iterable<Unit>): Failed[] =>
  [...units]
    .filter(({ family }) => family.id === SORT)
    .flatMap((unit) =>
      unit.wear
        .between(now() - YEAR, now())
        .filter((fault) => !isActive(fault) && !isWarning(fault))
        .map((fault): Failed => [unit, fault]),
    )
    .sort(([, a], [, b]) => b.since - a.since)

serve({
  // With `deviceNid` this lists the current and past faults of one pump and ignores the filters
  // for status, level and time. Without it, those filters choose among the faults of a project.
  getHeatpumpFaultPage(ask, call) {
    const { deviceNid } = ask as { deviceNid?: string }
    if (deviceNid !== undefined) {
      const unit = unitFor(call, deviceNid)
      // a pump behind a master has no faults of its own
      const units = new Map(unit.nid === deviceNid ? [[unit.nid, unit]] : [])
      const faults = [...current({ units, systems: [] }, SORT), ...past(units.values())]
      return paged(faults, ask, rowOf(call, buildingFor(call, unit.siteId)))
    }
    const { projectId, status, faultLevel, startTime, endTime } = ask
    const building = buildingFor(call, projectId)
    // Compares days as text in the site's zone, both ends included: a fault passes if start and
    // end are both its own day. A missing bound sets no limit.
    const inTime = ({ since }: Fault) => {
      const day = dayText(since, building.site.zone)
      return (!startTime || day >= startTime) && (!endTime || day <= endTime)
    }
    // A status of 0, or none at all (NaN), selects past faults. The time range applies to these
    // alone, so a current fault is listed however long ago it began.
    const faults = Number(status) ? current(building, SORT) : past(building.units.values())
    return paged(
      faults.filter(
        ([, fault]) => (!faultLevel || fault.level === String(faultLevel)) && (Number(status) || inTime(fault)),
      ),
      ask,
      rowOf(call, building),
    )
  },
  heatPumpFault_statistics({ projectCode, faultLevel }, call) {
    const faults = current(buildingFor(call, siteByCode(call, projectCode).id), SORT)
    // Levels other than the one asked for count as 0: with faults of levels 1, 2 and 2, a
    // `faultLevel` of 2 gives 0, 2, 0, and none gives 1, 2, 0.
    const many = (level: string) =>
      faultLevel && String(faultLevel) !== level ? 0 : faults.filter(([, fault]) => fault.level === level).length
    return { seriousTotal: many('1'), generalTotal: many('2'), slightTotal: many('3') }
  },
  getHeatpumpDetailByFaultId({ faultRecordId }, call) {
    const { siteId } = unitFor(call, nidOfFault(faultRecordId))
    const building = buildingFor(call, siteId)
    const failed = faultFor(call, faultRecordId, siteId)
    const [, fault] = failed
    // Has to come before `rowOf` below, which looks into the same set, so that the answer already
    // shows the fault as read.
    readBy(call.person).add(fault.id)
    const order = orderFor(building, fault.id)
    const progress = order && PROGRESS[stageOf(order)]
    // A code without advice leaves both undefined, and with them the reason and the solution.
    const [why, what] = advice[fault.code] ?? []
    const shown = rowOf(call, building)(failed)
    return {
      ...shown,
      timeStamp: shown.faultReportTime,
      duration: lasted(call, fault),
      orderSource: order && sourceOf(order),
      serviceOrderNo: order?.number,
      serviceStatus: progress && say(call, ...progress),
      faultReason: why && say(call, ...why),
      faultSolution: what && say(call, ...what),
    }
  },
  heatPumpRepair_queryFailDeviceList({ projectCode }, call) {
    const building = buildingFor(call, siteByCode(call, projectCode).id)
    return current(building, SORT)
      .map(rowOf(call, building))
      .map((one) => ({ ...one, name: one.deviceName }))
  },
  heatPumpRepair_contactInfo({ projectCode }, call) {
    const site = siteByCode(call, projectCode)
    const { person, address, latitude, longitude } = contactOf(site)
    return {
      userName: person?.name,
      phone: person?.phone,
      areaName: site.areaName,
      address,
      areaCode: site.areaId,
      serviceTime: [1, 2, 3, 4, 5],
      latitude,
      longitude,
      pending: pendingOrders(buildingFor(call, site.id)),
    }
  },
  heatPumpRepair_creatRepairOrder({ projectId, nids, ...contact }, call) {
    const form = formOf(call, contact)
    const building = buildingFor(call, projectId)
    // Takes at most one fault from each unit. The empty array drops units of other families and
    // pumps with nothing to report, so the order covers just the rest.
    const open = unitsFor(call, nids, projectId).flatMap((unit) => {
      const fault = unit.family.id === SORT ? faultOf(unit) : undefined
      return fault && isReportable(building, fault.id) ? fault.id : []
    })
    if (!open.length) refuse(say(call, 'These faults are over or have been reported', '故障已恢复或已报修'))
    sendOrder(building, open, form)
    return true
  },
})
