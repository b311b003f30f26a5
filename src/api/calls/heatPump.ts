import type { ActionItem, ControlItem } from './control'
import type { Reading, UnitFilter } from './devices'
import type { Id, Paging, Time } from './envelope'
import type { LoggedTask, TaskDetail, TaskUnit } from './tasks'

export type MasterType = 'heatingUnit' | 'heatingWaterUnit' | 'moduleUnit'

/** A system of heat pumps as its master tells it, or one pump of it. What a unit does not have is missing. */
export interface HeatPumpUnit {
  nid: string
  /** names it in commands and schedules */
  sysId: string
  name: string
  sn: string
  gatewaySn: string
  masterType: MasterType
  /** sent as `controlType` to get the commands of this unit */
  productType: string
  modelId: string
  /** 0 offline, 1 running, 2 fault, 3 off */
  status: number
  onOff: '0' | '1'
  /** "2" shutting down, "3" starting up */
  onOffDesc: string
  /** stays ready while it is off */
  standby: boolean
  /** what it does now: "0" nothing, "2" cooling, "3" heating, "4" hot water */
  runMode: string
  modeSetting: string
  tempSetting: number
  /** temperatures of the water that leaves it and of the water that returns */
  twoTemp?: number
  twiTemp?: number
  /** outdoor temperature */
  t4Temp: number
  /** temperature of the water in the tank */
  t5?: number
  /** in per cent */
  waterLevelSetting?: number
  waterLevel?: number
  /** takes commands from the app */
  isMasterControl: boolean
  /** 3 only cools, 5 only heats, 9 makes hot water */
  controlEnable: number
  /** out of service */
  isStopRunning: boolean
  errorCode: string
  /** "1" serious, "2" general, "3" slight, "4" prompt only */
  errorCodeLevel: string
  errorCodeId: string
  isVisibleFaultCode: boolean
  faultTipText: string
  /** why it is offline; none if nobody knows */
  masterOutdoorFaultCause?: Reading
  onePartitionName?: string
  twoPartitionName?: string
  partitionCode?: string
  unitNameList: string[]
  /** address of its picture */
  iconId: string
  vipIndoor: Reading
  isOnMultiPumpHotWater: boolean
  /** how many of its pumps make hot water together */
  isOnMultiPumpHotWaterOutdoorNum: number
}

/** The same unit in full. */
export interface HeatPumpDetail extends HeatPumpUnit {
  isMasterOutdoor: boolean
  parallelUnitNum: number
  unitFaultNum: number
  /** "1": it has the setting for making hot water with several pumps */
  isMultiPumpHotWater: '0' | '1'
  /** "1": that setting is on */
  isMultiPumpHotWaterStatus: '0' | '1'
  idx: string
  prdModel: string
  deviceTypeSeries: string
  frequencyType: string
  coolingHeatingType: string
  refrigerantType: string
  /** in HP */
  oduPlateCapacity: string
  lastReportingTime: string
}

export interface HeatPumpPartition {
  /** -1 gathers the units without a partition; it has neither a parent nor a code */
  id: Id
  /** 0 for the partitions of the first level */
  parentId?: Id
  partitionName: string
  partitionCode?: string
  levelRelation: number
  projectId: string
  /** with all that is below */
  deviceTotalNum?: number
  masterOutdoorList: HeatPumpUnit[]
  childPartitionList: HeatPumpPartition[]
}

/** What narrows a list of heat pumps; list, counts and commands to all that match ask with the same fields. */
export interface HeatPumpFilter {
  deviceType?: string | string[]
  deviceTypes?: string[]
  deviceName?: string
  name?: string
  status?: string | number
  masterType?: MasterType | ''
  runModeList?: ('cooling' | 'heating' | 'heatingWater')[]
  partitionCodeList?: (string | null)[]
  /** also those without a partition */
  unGroupDevice?: boolean
  /** partitions as records, instead of their codes */
  groupQries?: Pick<HeatPumpPartition, 'id' | 'partitionCode'>[]
  esSearchReq?: UnitFilter['esSearchReq']
  /** only those that take a command now */
  isFilterControl?: boolean
}

export interface HeatPumpListAsk extends HeatPumpFilter, Paging {
  projectId: string
  cardView?: boolean
  sorted?: boolean
  isQuerySystemList?: boolean
  /** "status" or "status,name" */
  orderBy?: string
  orderDirection?: 'ASC' | 'DESC'
}

/** How many units of each master type match, and how many of them take a command now. */
export interface HeatPumpTotals {
  total: number
  heatingUnitTotal: number
  heatingWaterUnitTotal: number
  moduleUnitTotal: number
  allowControlHeatingUnitTotal: number
  allowControlHeatingWaterUnitTotal: number
  allowControlModuleUnitTotal: number
}
export interface HeatPumpCounts extends HeatPumpTotals {
  realtimeStatusTotal: number
  deviceStatus: { code: string; value: number; name: string; en: string }[]
}

/** A command of heat pumps. The limits of values come as commands too. */
export interface HeatPumpAction extends Omit<ActionItem, 'propertyEnums'> {
  propertyEnums?: (NonNullable<ActionItem['propertyEnums']>[number] & { value: string; title: string })[]
}

export interface HeatPumpTask extends LoggedTask {
  runTime: Time
  executeTime: Time
  /** "1" while some units are tried again */
  retryStatus: string
  actionGroupRecordList: { groupName: string }[]
}
export interface HeatPumpTaskListAsk extends Paging {
  projectId: string
  orderBy?: string
  orderDirection?: string
  needTotalCount?: boolean
  /** 0: every sort of task */
  type?: number
  status?: number | ''
  /** "YYYY-MM-DD" */
  startTime?: string
  endTime?: string
}

export type HeatPumpTaskUnit = TaskUnit & {
  /** empty if there is nothing to try again */
  retryStatus: '' | 'NO_TRY' | 'TRYING' | 'ALREADY_TRY'
}
export interface HeatPumpTaskDetail extends TaskDetail {
  executeTime: Time
  prjRunTime?: Time
  /** JSON: the commands, a list of names and values */
  runContext: string
  actionGroupRecordList: { groupId: string; groupName: string; records: HeatPumpTaskUnit[] }[]
}

export interface HeatPumpCalls {
  getHeatpumpDeviceList(ask: HeatPumpListAsk): HeatPumpUnit[]
  getHeatpumpDeviceByNid(ask: { nid: string }): HeatPumpDetail
  getQueryUnitList(ask: { nid: string }): HeatPumpDetail & { slaveOutdoorList: HeatPumpDetail[] }
  getDeviceStatistic(ask: HeatPumpFilter & { projectId: string }): HeatPumpCounts
  getProjectMasterTypeStatus(ask: { projectId: string }): {
    isHaveHeatingUnit: boolean
    isHaveHeatingWaterUnit: boolean
    isHaveModuleUnit: boolean
  }
  heatpumpNameUpdate(ask: { projectId: string; deviceNameList: { nid: string; deviceName: string }[] }): unknown
  getColdWarnByProject(ask: { projectCode: string }): {
    masterSnList: string[]
    masterNameList: string[]
    /** "COMMERCIALHEATPUMP_OFFLINE_COLD_NOTIFY": units may freeze */
    notifyType: string
  }

  getHeatpumpGroupTree(ask: {
    projectId: string
    showUngroup?: boolean
    showUngroupDevice?: boolean
  }): HeatPumpPartition[]
  addHeatpumpArea(ask: { projectId: string; partitionName: string; parentId: Id; levelRelation: number }): unknown
  updateHeatpumpArea(ask: {
    id: Id
    partitionName: string
    projectId: string
    parentId?: Id
    levelRelation: number
  }): unknown
  deleteHeatpumpArea(ask: { partitionId: Id }): unknown
  associatedExistedHeatpumpArea(ask: {
    /** the whole records */
    sysPartitionList: (Pick<HeatPumpUnit, 'nid'> & Partial<HeatPumpDetail>)[]
    newPartitionCode: string
  }): unknown

  /** For many units of one master type the control type is "coolingHeating", "heatingWater" or "module". */
  postBatchDeviceAction(ask: {
    scene: 'single' | 'hp_batch' | 'hp_schedule'
    controlType: string
    nid?: string
    projectCode?: string
  }): HeatPumpAction[]
  /** answers with the id of the task */
  heatpumpDeviceControl(ask: {
    nid: string
    controls: ControlItem[]
    deviceType?: string
    projectId?: string
    origin?: number
  }): string
  /** answers with the id of the task */
  sendBatchControl(ask: {
    controls: ControlItem[]
    deviceType: string
    projectId: string
    nidList: string[]
    repeatCheck: boolean
    /** every unit that matches the query and takes commands, instead of the listed ones */
    isQuery: boolean
    hpControlDeviceQry?: Partial<HeatPumpListAsk>
  }): string
  /** without a list every failed unit of the task */
  postControlFailReTry(ask: { actionTaskId: string; nidList?: string[] }): unknown
  /** "YYYY-MM-DD" */
  getHeatpumpFirstTaskTime(ask: { projectId: string }): string | null
  getHeatpumpPageScheduleTask(ask: HeatPumpTaskListAsk): HeatPumpTask[]
  getHeatpumpPageScheduleTaskV2(ask: HeatPumpTaskListAsk): HeatPumpTask[]
  getHeatpumpActionTaskDetailV2(ask: { actionTaskId: string }): HeatPumpTaskDetail
}
