import type { Paging, Time } from './envelope'

export type LiftStatus = 'normal' | 'maintenance' | 'fault' | 'offline'

/** A lift as a card of the list shows it, with the air conditioner of its car. */
export interface Lift {
  /** by which it is commanded */
  nid: string
  /** its own code, by which all lift calls name it */
  outCode: string
  name?: string
  status: LiftStatus
  liftFaultCode?: string
  curFloor?: string | number
  /** 1 open; anything else is closed */
  openCmd?: string | number
  /** the car has an air conditioner that can be reached */
  acConnected: boolean
  acStatus?: string | number
  acMode?: string | number
  acFanSpeedSetting?: string | number
  acTempSetting?: string | number
  acCurTemp?: string | number
}

/** What changes from second to second. */
export interface LiftMove {
  outCode: string
  /** "up" or "down" while it moves */
  direction?: string
  /** newer than those of the list, where the cloud tells them */
  curFloor?: string | number
  openCmd?: string | number
}

export interface LiftFilter {
  projectCode: string
  /** empty for any */
  status: string
  /** a part of a name or code */
  name: string
  /** only lifts whose air conditioner can be controlled */
  acControlled?: boolean
}

export interface LiftDetail {
  liftName: string
  outCode: string
  status: LiftStatus
  liftFaultCode?: string
  controllable: boolean
  /** the floors that it serves, where the cloud knows them */
  floors?: string[]
  properties?: { name: string; value?: string }[]
}

interface Named {
  projectCode: string
  outCode: string
}

export interface LiftRepairOrder {
  projectCode: string
  liftName: string
  contactPerson: string
  contactPhone: string
  /** of the innermost area */
  locationCode: string
  contactAddress: string
  repairType: string
  /** "YYYY-MM-DD HH:mm:ss" */
  prepareStartTime: string
  prepareEndTime: string
  message: string
  /** the fault that the order is about, if it began with one */
  faultId?: string
  repairPictureFileNames: string[]
}

export type LiftFaultLevel = 'ELEVATOR_ENTRAPMENT' | 'LEVEL_ONE' | 'LEVEL_TWO' | 'LEVEL_THREE'
export type LiftEventType = 'retention' | 'personnelFall'
/** state of a repair order in the list of faults */
export type LiftOrderStatus = 'Pending' | 'Assigned' | 'InProgress' | 'Completed' | 'Cancelled'
/** state of the same order in the list of repairs; only the first can be cancelled */
export type LiftRepairStatus = 'PendingAssignment' | 'InProgress' | 'Completed' | 'Cancelled'
export type LiftPlanStatus = 'Pending' | 'InProgress' | 'Completed'
export type LiftServiceType = 'halfMonth' | 'quarter' | 'halfYear' | 'year'

/** A fault of the last weeks; all times are in the project's time zone. */
export interface LiftFault {
  id: string
  liftName: string
  faultLevel: LiftFaultLevel
  faultContent: string
  /** a repair was asked for */
  repairStatus: boolean
  orderStatus?: LiftOrderStatus
  reportTime: string
  removeTime?: string
  repairTime?: string
  cancelRepairTime?: string
}

/** What happened to somebody in a car. */
export interface LiftEvent {
  id: string
  liftName: string
  errorCode: LiftEventType
  removeStatus: boolean
  reportTime: string
  removeTime?: string
}

export interface LiftRepair {
  id: string
  liftName: string
  repairType: string
  repairStatus: LiftRepairStatus
  contactAddress: string
  contactPerson?: string
  contactPhone?: string
  /** when somebody may come */
  prepareStartTime?: Time
  prepareEndTime?: Time
  /** when somebody was there */
  repairStartTime?: Time
  repairEndTime?: Time
  /** what else the form said; not every cloud tells */
  message?: string
  area?: { code: string; name: string }[]
  pictures?: LiftPicture[]
}
export interface LiftPicture {
  fileName: string
  /** where it is shown from */
  signatureUrl: string
}

export interface LiftPlanOrder {
  annualInspectionDate?: Time
  completedTime?: Time
  orderNo: string
  orderCreateName: string
  orderStatus: LiftPlanStatus
}
export interface LiftProgress {
  id: string
  /** as it is shown */
  annualInspectionDate?: string
  completedTime?: Time
  liftName: string
  orderStatus: LiftPlanStatus | 'Assigned'
  orderType: LiftServiceType
}

export interface LiftCalls {
  queryLiftDeviceStatus(ask: { projectCode: string }): {
    deviceTotal?: number
    normalTotal?: number
    maintenanceTotal?: number
    offlineTotal?: number
    faultTotal?: number
  }
  getLiftHomeEventList(ask: { projectCode: string }): {
    total: number
    list: { dateType: string; content: string }[]
  }
  getLiftDeviceList(ask: LiftFilter & Paging): Lift[]
  getLiftDeviceListStatus(ask: { projectCode: string; outCode: string[] }): LiftMove[]
  getLiftDetailForProperty(ask: Named): LiftDetail
  getLiftRealData(ask: Named): {
    /** "direction" is "1" up, "2" down */
    realData?: { name: string; value?: string }[]
    acConnected?: boolean
    curFloor?: string
    openCmd?: string | number
  }
  getLiftLastPlan(ask: Named): { lastMaintenanceTime?: string; nextMaintenanceTime?: string } | null
  /** times as "YYYY-MM-DD HH:mm:ss"; without an `outCode` those of all lifts */
  getLiftPlanList(ask: { projectCode: string; startTime: string; endTime: string; outCode?: string }): LiftPlanOrder[]
  /** empty fields do not filter */
  getLiftProgressList(
    ask: { projectCode: string; liftName?: string; startTime?: string; endTime?: string } & Paging,
  ): LiftProgress[]
  getCurrentLiftFaultPage(ask: { projectCode: string; faultLevel: LiftFaultLevel | 'all' } & Paging): LiftFault[]
  liftCountByCate(ask: { projectCode: string }): { faultLevel: LiftFaultLevel | 'all'; num: number }[]
  getLiftEventPage(ask: { projectCode: string; eventType: LiftEventType | 'all' } & Paging): LiftEvent[]
  getLiftEventTypes(ask: { projectCode: string }): { eventType: LiftEventType | 'all'; num: number }[]
  liftServiceOrder(ask: LiftRepairOrder): unknown
  getLiftRepairList(
    ask: { projectCode: string; liftName?: string; prepareStartTime?: string; prepareEndTime?: string } & Paging,
  ): LiftRepair[]
  cancelLiftRepair(ask: { id: string }): unknown
  /** the areas right below one; an empty code asks for the outermost */
  getLiftArea(ask: { addressCode: string }): { code: string; name: string; hasChildren?: boolean }[]
  callLiftTo(ask: { innerCallFloor: string; outCode: string }): unknown
}
