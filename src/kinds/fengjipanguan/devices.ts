/*
 * Connects the shared screens for air units to the calls and pages of fan-coils. Questions that
 * need the project's code pass through `coded`, which reads the session at each call and so
 * follows a change of project. Answers with units pass through `read`, so that later comparisons
 * of `status` can rely on a text.
 */
import type { FanCoil, FanCoilDetail } from '@/api/calls/fanCoil'
import { api } from '@/api/client'
import type { AirUnits } from '@/features/airUnits/airUnits'
import { session } from '@/store/session'

/** The calls for fan-coils need the project's code too. */
const coded = <A extends object>(ask: A) => ({ ...ask, projectCode: session.project.value?.code })

/** The cloud writes the state of a fan-coil as a text or as a number. */
const read = <U extends FanCoil | FanCoilDetail>(unit: U): U => ({ ...unit, status: `${unit.status}` })

export const units: AirUnits<FanCoil, FanCoilDetail> = {
  deviceType: 'AC_FCU',
  picture: '/static/device/fan-coil.png',
  // Missing `data` stays missing instead of becoming an empty list; the other fields, such as
  // `totalPages`, are kept.
  async list(ask, options) {
    const answer = await api.getDeviceListFCU(coded(ask), options)
    return { ...answer, data: answer.data && Array.from(answer.data, read) }
  },
  // `deviceType` comes after the spread, so it replaces whatever type the caller gave.
  counts: (ask) => api.postRealtimeContractStatisticFCU(coded({ ...ask, deviceType: ['AC_FCU'] })),
  // The project's id is added here, since `coded` adds only the code.
  async unit(ask) {
    const answer = await api.getDeviceByNidFCU(coded({ ...ask, projectId: session.project.value?.id }))
    return { ...answer, data: answer.data && read(answer.data) }
  },
  rename: api.deviceNameUpdateFCU,
  commonNames: api.getCommonNamesFCU,
  control: {
    one: api.deviceControlFCU,
    // Wrapped to add the project's code, whereas `one` is handed on as it is.
    many: (ask) => api.batchDeviceControlFCU(coded(ask)),
    record: api.getActionTaskRecordFCU,
    conflicts: api.postSingleControlLockConflictCheckFCU,
  },
  // The caller gives everything but the project's code.
  tree: (ask) => api.getTreeWithDeviceFCU(coded(ask)),
  addGroup: api.app_addGroupFCU,
  fills: 'pages/fcu/topology/index',
  editGroup: api.app_editGroupFCU,
  deleteGroups: api.deleteGroupFCU,
  nameByGroups: api.app_smartRenameFCU,
  moveUnits: api.associatedExistedGroupFCU,
  locks: [
    ['none', 'page.device.noLock'],
    ['lockMode-1', 'page.device.lockRefrigeration'],
    ['isLockCoolingTempLower', 'components.fcuCommand.index.温度下限锁定'],
    ['lockMode-2', 'page.device.lockHeating'],
    ['isLockHeatingTempUpper', 'components.fcuCommand.index.温度上限锁定'],
    ['lockMode-3', 'page.device.lockFanMode'],
    ['lockFanSpeed', 'pages.zef-device.filter.status.风档锁定'],
    ['lockLineController', 'page.device.disableLineControl'],
  ],
  pages: {
    search: 'pages/fcu/search-history/index',
    groups: 'pages/fcu/group/index',
    log: 'pages/fcu/report-list/index',
    task: 'pages/fcu/task-detail/index',
    choose: 'pages/fcu/device-batch/index',
    command: 'pages/fcu/batch-control/index',
  },
  // One page serves all fan-coils, so the unit is not looked at.
  pageOf: () => 'pages/fcu/single-control/index',
  usage: { prefix: 'FCU', list: 'FCU_DEVICE', order: 'FCU_TOPOLOGY' },
}
