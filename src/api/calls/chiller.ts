import type { ActionItem, ActionRecord, ControlItem } from './control'
import type { Paging, Time } from './envelope'
import type { StatusCount } from './home'

/** Asks for air compressors; without it the cloud answers with the machines of the project's own type. */
export interface KindFilter {
  sysTypes?: string[]
  deviceTypes?: string[]
}

type Names = {
  cn: string
  /** also the key of a parameter */
  en: string
}

/** A value on a card. */
export interface CardParam {
  pointKey: string
  /** JSON: the title as {cn, en} */
  desc: string
  /** empty while the machine tells nothing */
  value: string
  /** the value in words */
  name: string
  unit?: string
  /** on tiles the value in words; on key figures the parameter's title */
  displayValue: string
}

/** A chiller or an air compressor as lists show it. */
export interface ChillerCard {
  nid: string
  name: string
  /** "0" offline, "1" running, "2" fault, "3" off */
  status: string
  /** "1" master, "2" slave, empty for a machine that stands alone */
  masterSalveCode: string
  deviceOssIcon: { url: string }
  /** "0" stopped, "1" running, "4" stopped by a fault, "5" running with an alarm; air compressors: "6" stopped */
  runningStatus: { value: string }
  cardParamsUp: CardParam[]
}

export interface WaterSystem {
  nid: string
  name: string
  waterDeviceCardDTOS: ChillerCard[]
}

export interface ChillerDetail extends ChillerCard {
  sn: string
  gatewaySn: string
  /** "waterCooledChiller" can be controlled */
  deviceType: string
  deviceTypeName: string
  productModel: string
  cardParamsDown: CardParam[]
  targetTemp: { value?: string }
  stringLastOnlineTime: string
  stringCreateTime: string
}

/** A parameter with its value and the groups in which it stands. */
export interface ChillerProperty {
  title: Names
  /** the `val` of one of `propertyEnums`, or a figure; empty while the machine tells nothing */
  value: string
  unit?: string
  type: 'enum' | 'number'
  propertyEnums?: { val: string; desc: Names }[]
  /** `val` "101": 0 is right and 1 a fault; `seqId` is the place in the group, `grpSeqId` that of the group */
  group: { desc: Names; seqId: number; grpSeqId: number; val?: string }[]
  isRealtimeCollect: boolean
}

interface Collected {
  nid: string
  userId?: string
  tenantId?: string
  /** the `en` of their titles */
  paramNameList: string[]
}

export interface HistorySeries {
  /** the parameter's key */
  name: string
  title: string
  unit?: string
  /** one value a moment; none where the machine told nothing */
  originData: (number | null)[]
}

/** A day of a machine's diagnosis; a score is missing when the machine did not run. */
export interface HealthRow {
  reportTime: Time
  /** 0 to 100, or "nan" */
  resfdd_healthScore?: number | 'nan'
  /** the points taken off from 100 */
  resfdd_healthDetail?: { ecoScore: number; safeScore: number; funcScore: number }
  resfdd_chScore?: number
  resfdd_evapScore?: number
  resfdd_condScore?: number
  resfdd_cmpScore?: number
  resfdd_chPerfection?: number
  resfdd_evapPerfection?: number
  resfdd_condPerfection?: number
  resfdd_cmpPerfection?: number
  /** kWh of the day */
  resEnergy_totalEnergy?: number
  resfdd_COP?: number
}

/** 1 serious, 2 general, 3 slight */
type FaultLevel = 1 | 2 | 3

export interface ChillerFault {
  id: string
  /** the same, as the fault prompt reads it */
  faultId: string
  nid: string
  deviceName: string
  errorCode: string
  faultName: string
  faultLevel: FaultLevel
  /** 1 active, 0 cleared */
  status: 0 | 1
  /** in the project's time zone, as text */
  startTime: string
}

export interface ChillerFaultDetail extends ChillerFault {
  timeStamp: Time
  duration: string
  /** reported for repair */
  isMaintain: boolean
  isSupportMaintain: boolean
  faultDesc: string
  faultReason: string
  sysType: string
  deviceType: string
}

interface ChillerFaultAsk extends Paging, KindFilter {
  projectId: string
  /** sorted by the first one, equal ones by the next */
  orders?: { field: 'start_time' | 'fault_status'; asc: boolean }[]
}
/** Days as "YYYY-MM-DD", both included; empty for no limit. */
interface Period {
  startTime?: string
  endTime?: string
}

/** Condenser, evaporator, frequent alarms, wasted energy, water temperature. */
export type WarningType = 0 | 1 | 2 | 3 | 4

export interface ChillerWarning {
  id: string
  nid: string
  deviceName: string
  warningType?: WarningType
  /** "YYYY-MM-DD", both included */
  startDate: string
  endDate: string
  /** when it was generated */
  dt: Time
  readStatus: boolean
  /** a repair was ordered */
  maintainStatus: boolean
}

export interface ChillerWarningDetail extends ChillerWarning {
  isSupportMaintain: boolean
  maintainType?: 'afterSale' | 'activeWarranty' | 'warningInfo' | 'chillerWarning'
  serviceOrderNo?: string
  serviceProgress?: string
  warningContent: string
}

/** A day in the chart of a warning; `min` and `max` bound the axis and are the same in all points. */
interface ChartPoint {
  time: Time
  min: number
  max: number
}
interface DaysAsk {
  nid: string
  startDate: string
  endDate: string
}

export interface HealthReport {
  id: string
  nid: string
  sn: string
  name: string
  /** 1 standard report, 2 health report */
  reportType: number
  isRead: boolean
  createTime: Time
  reportStartTime: Time
  reportEndTime: Time
  /** a PDF that opens without a session; the address has a query already */
  reportUrl: string
}

/** A command item of a chiller. */
export interface ChillerAction extends ActionItem {
  title: { i18n: string; cn: string }
}

/** The mobile data card of a gateway; MB of this month. */
export interface SimTraffic {
  nid: string
  name: string
  gatewaySn: string
  iccid: string
  trafficValue: number
  dataPlan: number
}

/** Users and tenants are known from the session; what pages send of them is not read. */
export interface ChillerCalls {
  getWaterDeviceStatistic(ask: { projectId: string } & KindFilter): { deviceStatus: StatusCount[]; total: number }
  /** in the order that the user saved */
  getAllSysDevicesById(ask: { projectId: string }): WaterSystem[]
  getAllDeviceById(ask: { projectId: string } & KindFilter): ChillerCard[]
  /** one machine of each system in its new order, or every machine */
  saveSortRule(ask: { deviceNids: string[]; projectId: string; tenantId?: string; userId?: string }): unknown
  getDeviceDetailByNid(ask: { deviceNid: string } & KindFilter): ChillerDetail
  editDeviceNamePost(ask: { projectId: string; deviceNameList: { nid: string; deviceName: string }[] }): unknown
  queryProjectDevciceNameList(ask: { projectId: string }): string[]
  getDevicePropertyListByNid(ask: { nid: string; tenantId?: string; userId?: string }): ChillerProperty[]
  getRealtimeCollect(ask: { nid: string; tenantId?: string; userId?: string }): ChillerProperty[]
  addRealtimeCollect(ask: Collected): unknown
  cancelRealtimeCollect(ask: Collected): unknown
  /** by nid */
  getHistoryParamsList(ask: { nidArray: string[] }): Record<string, ChillerProperty[]>
  /** times as "YYYY-MM-DD HH:mm:ss" on the phone's clock; the series stand in the order in which they were asked for */
  getHistoryDataRequest(ask: {
    deviceParams: { deviceNid: string; devicePropertyList: string[] }[]
    startTime: string
    endTime: string
  }): { xaxis: string[]; series: HistorySeries[] }
  /** the newest first; without a period only the latest state */
  getDeviceHistory(ask: { deviceNid: string; index?: string; startPeriod?: string; endPeriod?: string }): {
    data: HealthRow[]
  }
  getDeviceHistoryAlarm(ask: { deviceNid: string; pageNo?: number; pageSize?: number }): { data: ChillerWarning[] }

  getDevicesFaultByPage(ask: ChillerFaultAsk & Period & { status: 0 | 1 }): ChillerFault[]
  /** all of one machine */
  getDeviceAllFault(ask: ChillerFaultAsk & { deviceNid: string; deviceSn?: string }): ChillerFault[]
  getFaultStatistics(ask: { projectId: string; status: 0 | 1 } & Period & KindFilter): {
    seriousTotal: number
    generalTotal: number
    slightTotal: number
  }
  /** also marks the fault as read */
  getFaultDetail(ask: { id: string; deviceNid: string; errorCode?: string }): ChillerFaultDetail
  /** a score from 1 to 5 */
  postErrorCodeAdviceScore(ask: { systemType: string; deviceType: string; errorCode: string; score: number }): unknown
  getWaterFaultUnread(ask: { projectId: string } & KindFilter): ChillerFault[]
  getIsSupportRepair(ask: { projectCode: string }): boolean
  getRepairDeviceInfo(ask: { projectCode: string } & KindFilter): { nid: string; name: string; sn: string }[]
  postCreateRepairOrder(ask: {
    projectId: string
    name: string
    phone: string
    address: string
    nids: string[]
    serviceTime?: string[]
    remark?: string
    areaCode?: string
  }): unknown

  /** without `nid` those of the whole project */
  getWarningInfoList(ask: { nid?: string; projectCode: string }): ChillerWarning[]
  getWarningInfoDetail(ask: { id: string }): ChillerWarningDetail
  postSaveReadStatus(ask: { warningInfoId: string; nid: string; projectCode: string }): unknown
  getTotalNum(ask: { nid: string }): number
  getUnreadNum(ask: { nid: string }): { unreadNum: number; latestReportTime?: Time }
  /** `propNameList`: keys joined by commas */
  getHistoryData(ask: DaysAsk & { propNameList: string }): (ChartPoint & {
    differCondLwtAndSatCondTemp?: number
    differEvapLwtAndSatEvapTemp?: number
    currTemp?: number
    targetTemp?: number
  })[]
  getWarnData(ask: DaysAsk): (ChartPoint & { warnTotalNum: number })[]
  getEnergyWasteData(ask: DaysAsk): (ChartPoint & { resfddWasteEnergy: number })[]

  queryDeviceReport(ask: { projectCode: string; nid?: string }): {
    reportTotalNum: number
    unreadReportNum: number
    latestCreateTime?: Time
  }
  /** reports whose days overlap the period */
  queryWaterReportList(
    ask: Paging & { projectCode: string; reportStartTime?: string; reportEndTime?: string; deviceName?: string },
  ): HealthReport[]
  setReadReport(ask: { projectCode: string; nid: string; reportId: string }): unknown

  /** whether a project's chillers may be controlled by managers: 1 no, 2 applied for, 3 yes */
  postChillerCheckControlAuth(ask: { projectCode: string }): 1 | 2 | 3
  postChillerSendControlAuth(ask: { projectCode: string }): unknown
  postChillerControlActionList(ask: { nid: string }): ChillerAction[]
  /** `password` is a stand-in, since the real one never leaves the cloud: commands pass it on as `_password` */
  postQueryControlCommandPwd(ask: { gatewaySn: string }): { password: string; id: string }
  postSetControlCommandPwd(ask: { gatewaySn: string; password: string; id?: string; userId?: string }): unknown
  postChillerControl(ask: { controls: ControlItem[]; nid: string; projectId: string; _password: string }): unknown
  /** what became of the last command to a machine */
  queryDeviceCommandResultV2(ask: { deviceNid: string }): ActionRecord
  queryDeviceFlowList(ask: Paging & { projectCode: string }): SimTraffic[]
}
