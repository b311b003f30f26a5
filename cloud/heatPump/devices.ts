/*
 * Finds heat pumps by id, lists and counts them, and renames them. Ids go through heatPumpFor,
 * which the commands use too. A heat pump is one unit with the pumps behind it as its slaves, so a
 * nid may lead to a unit whose own nid is another, and handlers that care compare the nid again.
 */
import { isHeatPump, type HeatPump } from '../building/heatPump'
import { nameIn, unitFor } from '../building/find'
import { rename } from '../building/units'
import { now } from '../core/clock'
import { listIn, paged, refuse, say, serve, type Call } from '../core/serve'
import { buildingFor, needsFor, siteByCode } from '../projects'
import { outside } from '../weather'
import { heatPumpCounts, heatPumpsIn } from './query'
import { record, slavesOf } from './record'

/** A heat pump that the caller names, by itself, its control system or a pump behind it. */
export function heatPumpFor(call: Call, id: unknown, projectId?: unknown): HeatPump {
  // A unit of another kind gets 404, as if it were not there.
  const unit = unitFor(call, id, projectId)
  return isHeatPump(unit) ? unit : refuse(say(call, 'This is no heat pump', '该设备不是热泵'), 404)
}

serve({
  getHeatpumpDeviceList: (ask, call) =>
    paged(heatPumpsIn(buildingFor(call, ask.projectId), ask), ask, (unit) => record(unit, call.language)),
  getHeatpumpDeviceByNid({ nid }, call) {
    const unit = heatPumpFor(call, nid)
    // The nid of a pump behind gives that pump's own record; other ids give the record of the
    // whole unit.
    return slavesOf(unit, call.language).find((slave) => slave.nid === nid) ?? record(unit, call.language)
  },
  getQueryUnitList({ nid }, call) {
    const unit = heatPumpFor(call, nid)
    return { ...record(unit, call.language), slaveOutdoorList: slavesOf(unit, call.language) }
  },
  getDeviceStatistic: (ask, call) => heatPumpCounts(ask, call),
  getProjectMasterTypeStatus({ projectId }, call) {
    const found = new Set(heatPumpsIn(buildingFor(call, projectId), {}).map(({ type }) => type.master))
    return {
      isHaveHeatingUnit: found.has('heatingUnit'),
      isHaveHeatingWaterUnit: found.has('heatingWaterUnit'),
      isHaveModuleUnit: found.has('moduleUnit'),
    }
  },
  heatpumpNameUpdate({ projectId, deviceNameList }, call) {
    // All units and names are checked before the first is written, so one bad name leaves the
    // whole list as it was.
    const list = listIn(call, deviceNameList).map(({ nid, deviceName }) => {
      const unit = heatPumpFor(call, nid, projectId)
      return { unit, slave: unit.slaves.find((one) => one.nid === nid), name: nameIn(call, deviceName) }
    })
    needsFor(
      call,
      list.map(({ unit }) => unit),
      'nameUnits',
    )
    for (const { unit, slave, name } of list)
      if (slave) slave.name = name
      else rename(unit, name)
    return true
  },
  getColdWarnByProject({ projectCode }, call) {
    const site = siteByCode(call, projectCode)
    const silent = heatPumpsIn(buildingFor(call, site.id), { status: '0' })
    // Exactly 5 degrees is not yet cold. At 4 the type reads
    // COMMERCIALHEATPUMP_OFFLINE_COLD_NOTIFY, otherwise COMMERCIALHEATPUMP_OFFLINE_NOTIFY; it is
    // told even when no unit is silent.
    const cold = outside(now(), site.zone) < 5 ? 'COLD_' : ''
    return {
      masterSnList: silent.map(({ number }) => number),
      masterNameList: silent.map(({ name }) => name),
      notifyType: `COMMERCIALHEATPUMP_OFFLINE_${cold}NOTIFY`,
    }
  },
})
