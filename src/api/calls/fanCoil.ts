import type { Time } from './envelope'
import type { ActionItem, BatchCommand, ControlCalls } from './control'
import type { DeviceCalls, GroupNode, IndoorUnit, IndoorUnitDetail, UnitFilter, UnitListAsk } from './devices'
import type { TemplateCalls } from './groups'
import type { HomeCalls, StatusCount } from './home'
import type { TaskCalls } from './tasks'

/** A fan-coil as a card of a list shows it. */
export interface FanCoil extends IndoorUnit {
  sn: string
}

/** The same unit in full. */
export interface FanCoilDetail extends IndoorUnitDetail {
  /** its fault or warning of this moment */
  faultId?: string
  /** "1": it keeps its water from freezing */
  antiFreezeState: '0' | '1'
  /** how it is built, in words */
  systemInstallType: string
  createTime: Time
}

/** Pages of fan-coils name their project by its code too. */
interface Coded {
  projectCode?: string
}

export interface FanCoilCalls {
  /** `key` asks for names to be suggested */
  getDeviceListFCU(ask: UnitListAsk & Coded & { key?: string }): FanCoil[]
  getDeviceByNidFCU(ask: Coded & { nid: string; projectId?: string }): FanCoilDetail
  postRealtimeContractStatisticFCU(ask: UnitFilter & Coded): {
    realtimeStatusTotal: number
    deviceStatus: StatusCount[]
    /** the running units by mode; `en` is the mode's fixed name */
    runMode: { code: string; en: string; cn: string; i18n: string; value: number }[]
    /** how many units can be locked to the mode that only blows air */
    supportLockWindModeCount: number
  }
  getTreeWithDeviceFCU(
    ask: Parameters<DeviceCalls['getTreeWithDevice']>[0] & Coded & { showUnGroupDevice?: boolean },
  ): GroupNode[]
  getCommonNamesFCU: DeviceCalls['getCommonNames']
  deviceNameUpdateFCU: DeviceCalls['deviceNameUpdate']

  /** what one unit can be told, or without `nid` what can be told to many */
  getListDeviceActionFCU(
    ask: Coded & { projectId: string; scene: 'single' | 'ac_fcu_batch' | 'ac_fcu_schedule'; nid?: string },
  ): ActionItem[]
  postSingleControlLockConflictCheckFCU: ControlCalls['postSingleControlLockConflictCheck']
  deviceControlFCU: ControlCalls['deviceControl']
  getActionTaskRecordFCU: ControlCalls['getActionTaskRecord']
  /** with `isAll` 1: those of the matching units that take commands now */
  batchDeviceControlFCU(ask: BatchCommand & Partial<UnitListAsk> & Coded): string

  app_addGroupFCU: DeviceCalls['app_addGroup']
  app_editGroupFCU: DeviceCalls['app_editGroup']
  deleteGroupFCU: DeviceCalls['deleteGroup']
  app_smartRenameFCU: DeviceCalls['app_smartRename']
  associatedExistedGroupFCU: DeviceCalls['associatedExistedGroup']
  getDefaultTmpFCU: TemplateCalls['getDefaultTmp']

  /** `type`: 9 many units, 10 or 1 schedules, 3 one unit */
  getPageScheduleTaskFCU: TaskCalls['getPageScheduleTask']
  getScheduleTaskListFCU: HomeCalls['getScheduleTaskList']
  /** here `type` is 0 for many units, 1 for schedules, 2 for one unit */
  getFirstTaskTimeFCU: TaskCalls['getFirstTaskTime']
}
