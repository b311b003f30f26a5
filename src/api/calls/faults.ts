import type { Paging, Time } from './envelope'
import type { UnreadEvent } from './home'

export interface UnreadFault {
  faultId: string
  nid: string
  deviceName: string
  errorCode?: string
  [more: string]: unknown
}

export interface FaultAsk {
  projectId: string
  /** "indoor", "outdoor" or none */
  devType?: string
  eventType?: string
  /** "vrf" for both of these, "commercialHeatPump", "AC_FCU" or none */
  deviceType?: string
}
export interface FaultCounts {
  total: number
  indoorCount: number
  outdoorCount: number
  commercialHeatPumpCount: number
}

export interface FaultRecord extends UnreadFault {
  id: string
  areaName?: string
  errorName?: string
  devType?: string
  /** 1: reported for repair */
  maintenanceStatus?: number
  /** once the service has the order */
  serviceOrderNo?: string
  /** how far it is, in words */
  serviceStatus?: string
  /** 1: the unit runs on in spite of its fault, for so many hours; 0: it can be told to */
  backup?: { nid?: string; backupRunStatus?: number; backupRunLeftTime?: number | string }
  readStatus?: number
  startTime?: Time
}

export interface FaultDetail extends FaultRecord {
  /** "fault" or "warning" */
  eventType: string
  sysTypeName?: string
  deviceType?: string
  sn8Type?: string
  sn?: string
  outdoorDevSn?: string
  isMasterOutdoor?: boolean
  prjStartTime?: string
  /** "afterSale": the after-sales helper has reported it */
  orderSource?: string
  askOrderId?: string
}

/** What the cloud tells a project. */
export interface SystemMessage {
  id: string
  type:
    | 'device_advent_tips'
    | 'schedule_tips'
    | 'notify_monthReport'
    | 'notify_semiAnnualReport'
    | 'notify_after_sale_helper'
  title: string
  /** numbers written as 400-000-0000 can be called */
  content: string
  createTime: Time
  isRead: boolean
  /** a page that opens instead of the message */
  contentUrl?: string
}
export interface SystemMessageDetail extends SystemMessage {
  /** a further text, with links */
  unsupportedMessage?: string
}
interface MessageAsk extends Paging {
  projectId: string
  /** always this value, whatever the messages are about */
  type: 'device_advent_tips'
  /** empty for all */
  sysType?: 'vrf' | 'commercialHeatPump'
}

export interface HeatPumpFault {
  id: string
  nid: string
  deviceName: string
  faultName: string
  errorCode: string
  /** 1 serious, 2 general, 3 slight, 4 a prompt */
  faultLevel: number
  /** in the project's time zone */
  faultReportTime: string
  /** 1 current, 0 cleared */
  status: 0 | 1
  /** reported for repair */
  isMaintain: boolean
  maintenanceStatus: '0' | '1'
  readStatus: boolean
}
export interface HeatPumpFaultDetail extends HeatPumpFault {
  timeStamp: Time
  duration: string
  orderSource?: string
  serviceOrderNo?: string
  serviceStatus?: string
  faultReason?: string
  faultSolution?: string
}
interface HeatPumpFaultAsk extends Paging {
  projectId: string
  status: 0 | 1
  /** empty for all */
  faultLevel?: number | ''
  /** cleared ones that began on these days, "YYYY-MM-DD" */
  startTime?: string
  endTime?: string
}

/** Whether and how often somebody is told of a fault that nobody has reported. It is sent back in the same form. */
export interface LevelNotice {
  projectCode: string
  /** 1 critical, 2 general, 3 minor, 4 a prompt */
  faultLevel: number
  status: boolean
  /** minutes, from 60 to 2880 */
  notifyFreq: number
}
export interface FaultNotices {
  projectCode: string
  status: boolean
  faultList: LevelNotice[]
}

interface Contact {
  name: string
  phone: string
  address: string
  remark?: string
  areaCode?: string
}

/** An order that nobody has received yet: a new one about the same fault replaces it. */
export interface PendingOrder extends Partial<Omit<Contact, 'areaCode'>> {
  /** weekdays, Sunday 0 */
  days: number[]
  about: { faultId: string; nid: string }[]
}

export interface FaultCalls {
  /** the faults of now */
  getFaultList(ask: { projectId: string }): FaultRecord[]
  getFaultUnread(ask: { projectId: string }): FaultRecord[]
  getUnreadEventListFCU(ask: { projectId: string }): UnreadEvent[]
  getCurrentFaultPage(ask: FaultAsk & Paging): FaultRecord[]
  getCurrentFaultPageFCU(ask: FaultAsk & Paging): FaultRecord[]
  /** those that nobody has reported for repair */
  allFault(ask: Pick<FaultAsk, 'projectId' | 'devType'>): FaultRecord[]
  countByCate(ask: { projectId: string; eventType?: string }): FaultCounts
  getByFaultId(ask: { faultId: string; projectId: string }): FaultDetail
  postSaveReadFault(ask: { projectId: string; faultId: string }): unknown
  /** has a faulty unit run on for three more days */
  backupOn(ask: { nid: string; projectId?: string }): unknown
  getContactInfo(ask: { projectId: string }): {
    /** what somebody has ordered already; not every cloud tells */
    pending?: PendingOrder[]
    contactList?: { realName?: string; userName?: string; phone?: string }[]
    /** ends with `address` */
    completeAreaName?: string
    address?: string
    areaName?: string
    latitude?: string | number
    longitude?: string | number
  }
  afterServiceOrder(
    ask: Contact & {
      projectId: string
      faultIds: string[]
      /** weekdays in words */
      serviceTime?: string[]
      la?: string | number
      long?: string | number
    },
  ): unknown
  postOrderCountByCate(ask: { projectId: string }): FaultCounts
  /** the faults that were reported for repair */
  postOrderPage(ask: FaultAsk & Paging): FaultRecord[]

  getSystemFaultPage(ask: MessageAsk): SystemMessage[]
  getSystemFaultPageFCU(ask: MessageAsk): SystemMessage[]
  countBySysType(ask: { projectId: string; eventType?: string }): {
    total: number
    vrfCount: number
    commercialHeatPumpCount: number
  }
  getSystemFaultDetail(ask: { id: string }): SystemMessageDetail
  readSystemFault(ask: { msgId: string; userId?: string }): unknown
  readSystemFaultFCU(ask: { msgId: string; userId?: string }): unknown
  /** for the caller alone */
  deleteSystemFault(ask: { ids: string[] }): unknown
  deleteSystemFaultFCU(ask: { ids: string[] }): unknown

  getHeatpumpFaultPage(ask: HeatPumpFaultAsk): HeatPumpFault[]
  getHeatPumpFaultList(ask: HeatPumpFaultAsk): HeatPumpFault[]
  /** of one unit, current ones first */
  getHeatpumpDefaultList(ask: { deviceNid: string } & Paging): HeatPumpFault[]
  heatPumpFault_statistics(ask: { projectCode: string; faultLevel?: string }): {
    seriousTotal: number
    generalTotal: number
    slightTotal: number
  }
  /** opening a fault makes it read */
  getHeatpumpDetailByFaultId(ask: { faultRecordId: string }): HeatPumpFaultDetail
  /** every current fault; `name` is that of the unit */
  heatPumpRepair_queryFailDeviceList(ask: { projectCode: string }): (HeatPumpFault & { name: string })[]
  /** fills in the form of the order; fields without a place in the form are sent back with the order */
  heatPumpRepair_contactInfo(ask: { projectCode: string }): {
    pending?: PendingOrder[]
    userName?: string
    phone?: string
    areaName?: string
    address?: string
    areaCode?: string
    latitude?: number
    longitude?: number
    /** weekdays, Sunday 0 */
    serviceTime?: number[]
  }
  heatPumpRepair_creatRepairOrder(
    ask: Contact & { projectId: string; nids: string[]; serviceTime: number[]; [more: string]: unknown },
  ): unknown
  /** the faults of which the caller is to be told now, each once in its interval */
  getAppFaultNotify(ask: { projectCode: string }): HeatPumpFault[]
  getFaultNotifyDetail(ask: { projectCode: string }): FaultNotices
  postFaultNotifyOnOff(ask: FaultNotices): unknown
  postEditNotifyFreq(ask: LevelNotice): unknown
}
