import type { Paging } from './envelope'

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
  liftServiceOrder(ask: LiftRepairOrder): unknown
  /** the areas right below one; an empty code asks for the outermost */
  getLiftArea(ask: { addressCode: string }): { code: string; name: string; hasChildren?: boolean }[]
  callLiftTo(ask: { innerCallFloor: string; outCode: string }): unknown
}
