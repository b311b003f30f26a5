/*
 * Describes the indoor units to the shared unit pages: the calls that list, count, rename and
 * control them, the locks and types they can be filtered by, and the pages opened from them. The
 * entries of `indoorGroups` are spread in first, so one of the same name below replaces it. The
 * older pages spread `units` again with a few entries of their own, so what is changed here mostly
 * reaches them too.
 */
import { api } from '@/api/client'
import type { AirUnits } from '@/features/airUnits/airUnits'
import { indoorControl } from '@/features/control/send'
import { indoorGroups } from '@/features/groups/projectGroups'

export const units: AirUnits = {
  ...indoorGroups,
  picture: '/static/device/cassette.png',
  list: api.getDeviceList,
  counts: api.postRealtimeContractStatistic,
  unit: api.getDeviceByNid,
  rename: api.deviceNameUpdate,
  commonNames: api.getCommonNames,
  control: indoorControl,
  locks: [
    ['none', 'page.device.noLock'],
    ['lockOn', 'page.device.respOn'],
    ['lockOff', 'page.device.respOff'],
    ['lockMode-1', 'page.device.lockRefrigeration'],
    ['isLockCoolingTempLower', 'page.device.lockLowTempInRefrigeration'],
    ['lockMode-2', 'page.device.lockHeating'],
    ['isLockHeatingTempUpper', 'page.device.lockUpTempInHeating'],
    ['lockMode-3', 'page.device.lockFanMode'],
    ['lockFanSpeed', 'pages.zef-device.filter.status.风档锁定'],
    ['lockRemoteController', 'page.device.disableRemoteControl'],
    ['lockLineController', 'page.device.disableLineControl'],
  ],
  types: [
    ['IDU', 'page.device.vrfIndoorTypeName.idu'],
    ['HRV', 'page.device.vrfIndoorTypeName.hrv'],
    ['FAPU', 'page.device.vrfIndoorTypeName.fapu'],
    ['AHUkit', 'page.device.vrfIndoorTypeName.AHUkit'],
  ],
  // Turns the systems of a project into choices for a filter, with the nid as value. If the answer
  // leaves out `data`, there are no choices.
  async systems(projectId) {
    const { data = [] } = await api.listVrfSelect({ projectId })
    return data.map(({ nid, name }) => ({ value: nid, name }))
  },
  pages: {
    search: 'pages/zef-search-history/index',
    groups: 'pages/device/group/index',
    log: 'pages/reports/report-list/index',
    task: 'pages/reports/task-detail/index',
    choose: 'pages/zef-device-batch/index',
    command: 'pages/zef-batch-control/index',
  },
  // The older pages call this for units with `isSlaveSystemDxIndoor` set and send the others to a
  // page of their own, so the first branch serves both.
  pageOf: ({ isSlaveSystemDxIndoor }) =>
    isSlaveSystemDxIndoor ? 'pages/device/features/index' : 'pages/zef-single-control/index',
  sums: true,
  usage: { prefix: 'ZEF', list: 'DEVICE', order: 'ZEF_TOPOLOGY' },
}
