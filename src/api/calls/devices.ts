import type { Paging } from './envelope'

/** A measured or set value; none while the unit has not told it. */
export interface Reading {
  value?: string | number
}

/** An indoor unit as a card of the device list shows it. */
export interface IndoorUnit {
  nid: string
  name: string
  /** the unit's number, by which people search too */
  deviceNo: string
  sn?: string
  /** "0" offline, "1" running, "2" fault, "3" off */
  status: string
  controllable: boolean
  /** codes of what the user may do with it, where that differs between the devices of a project */
  rights?: readonly string[]
  /** belongs to a slave system: can be looked at only */
  isSlaveSystemDxIndoor?: boolean
  /** "13" fresh air, "26" DX; anything else is an ordinary indoor unit */
  indoorType: string
  vrfIndoorTypeName?: string
  modelId?: string
  runMode?: Reading
  onOff?: Reading
  tempSetting?: Reading
  roomTemp?: Reading
  /** room temperature of a DX unit */
  t1Temp?: Reading
  humidity?: Reading
  dehumiditySetting?: Reading
  /** "1": some lock is active */
  lock?: Reading
  /** "1": locked so that it cannot be switched off, or on */
  lockOn?: Reading
  lockOff?: Reading
  enableEconomic?: number
  humanSensorSetting?: number | string
  vipIndoor?: Reading
  errorCode?: Reading & { name?: string }
  /** "1" and "2" need a repair, "4" is a warning */
  errorCodeLevel?: string
  /** hours of standby running left in a fault */
  backupLeftTime?: string
  masterOutdoorFaultCause?: Reading
  /** where it is, in short */
  idx?: string
  deviceOssIcon?: { url?: string }
  isSupportEconomicRunning?: number
  isSupportHumanSensor?: string
  isSupportLockWindMode?: boolean
  tempSettingLimit?: { min: number; max: number }
}

/** The same unit in full. */
export interface IndoorUnitDetail extends IndoorUnit {
  /** its address on the line to the outdoor unit */
  idxDesc?: string
  statusName?: string
  runMode?: Reading & { name?: string }
  /** the groups above it, in any order */
  groupList?: { name: string; level: number }[]
  /** its series; with the value "0" the user may choose its picture */
  deviceModel?: Reading & { name?: string }
  /** a DX unit that shares the outdoor units of a system */
  isRelatedDxSystem?: boolean
  errorCodeId?: string
}

/** What narrows a list of units; the list, its counts and a command to all that match ask with the same fields. */
export interface UnitFilter {
  projectId: string
  deviceType: string | string[]
  name?: string
  vrfIndoorTypeName?: string
  vrfNid?: string
  vrfNids?: string[]
  esSearchReq?: { esSearchReqName: string; esSearchReqValue: string }[]
  groupQries?: { groupId: string; ungrouped: boolean }[]
  unGroupDevice?: boolean
}

export interface UnitListAsk extends UnitFilter, Paging {
  /** field names, joined by commas */
  orderBy?: string
  orderDirection?: 'ASC' | 'DESC'
  sorted?: boolean
  status?: string
  runMode?: string[]
  cardView?: boolean
  origin?: string
}

/** What was set when a unit was installed, as texts to be shown. */
export interface UnitParams {
  groupName?: string
  outdoorName?: string
  outdoorSn?: string
  gatewaySn?: string
  sn?: string
  sysSn?: string
  relateDeviceCode?: string
  address?: string
  indoorTypeName?: string
  indoorType?: string
  indoorHorses?: string
  airVolumePlate?: string
  lineControl?: string
  prjRegisterTime?: string
  relateSystemIndoorHorses?: string
}

/** A group with its groups and units; a negative id gathers the units without a group. */
export interface GroupNode {
  id: string | number
  parentId?: string | number
  level: number
  name: string
  code?: string | null
  /** top groups: it holds units that can be named after their groups */
  needAiRename?: boolean
  deviceTotal?: number
  children?: GroupNode[]
  groupDeviceDtoList?: {
    deviceNid: string
    deviceName: string
    /** the same again, for trees of fan-coils */
    name?: string
    deviceSn?: string
    vrfIndoorTypeName?: string
    [more: string]: unknown
  }[]
}

export interface DeviceCalls {
  getDeviceList(ask: UnitListAsk): IndoorUnit[]
  postRealtimeContractStatistic(ask: UnitFilter): {
    total: number
    deviceStatus: { code: string; value: number }[]
    /** the running units by mode; `en` is the mode's fixed name */
    runMode?: { en: string; cn: string; i18n: string; value: number }[]
  }
  /** the names that match */
  devicePageV3(ask: { name: string; deviceType: string[]; projectId: string; cardView?: boolean }): string[]
  getDeviceByNid(ask: { nid: string }): IndoorUnitDetail
  getTreeWithDevice(ask: {
    projectId: string
    deviceType: string
    showUngroup?: boolean
    showUngroupDevice?: boolean
  }): GroupNode[]
  listVrfSelect(ask: { projectId: string }): { nid: string; name: string }[]
  getIndoorDeviceParam(ask: { nid: string; projectId: string }): UnitParams
  getCommonNames(): { category: string; names: string[] }[]
  deviceNameUpdate(ask: { projectId: string; deviceNameList: { nid: string; deviceName: string }[] }): unknown
  getDeviceListIcon(): { category: string; deviceOssIconList: { indoorType: string; url: string; name: string }[] }[]
  updateDeviceIcon(ask: { nid: string; iconId: string }): unknown
  app_addGroup(ask: {
    name: string
    projectId: string
    parentId: string | number | null
    level: number
    code: string | null
  }): unknown
  app_editGroup(ask: { id: string | number; name: string }): unknown
  deleteGroup(ids: (string | number)[]): unknown
  /** the groups of one level in their new order */
  postGroupSort(ids: number[]): unknown
  app_removeDeviceToGroup(ask: {
    devices: { nid: string; deviceName: string; deviceSn?: string }[]
    projectId: string
    groupId: string | number
  }): unknown
  /** names the units without a name after their groups; a group's id stands before those beneath it */
  app_smartRename(ask: { projectId: string; groupId: (string | number)[] }): unknown
  /** one name for all of them */
  app_deivceReName(ask: { nidList: string[]; deviceName: string; projectId?: string; projectCode?: string }): unknown
  /** moves the listed units, or with null all that match the filter */
  associatedExistedGroup(ask: {
    devices: UnitRef[] | null
    projectId: string
    groupId: string | number
    deviceQry?: Partial<UnitListAsk>
  }): unknown
  updateGroup(ask: { id: string | number; name: string; area?: string | number }): unknown
  /** makes a chain of groups, each beneath the one before */
  addGroup(ask: { projectId: string; levelOne?: NewGroup; levelTwo?: NewGroup; levelThree?: NewGroup }): unknown
  queryGroup(ask: { level: number; name: string; projectId: string }): {
    groupId: string | number
    groupName: string
    unit: string
  }[]
}

export interface UnitRef {
  nid: string
  deviceName: string
  deviceSn?: string
}

interface NewGroup {
  groupName: string
  parentId?: string | number
  unit?: string
  unitGroup?: string
  area?: string | number
}
