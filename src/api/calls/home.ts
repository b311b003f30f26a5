import type { HeatPumpFilter, HeatPumpTotals } from './heatPump'
import type { Paging } from './envelope'
import type { Project } from './project'
import type { TaskRow } from './tasks'

export type { QuickControl } from './shortcuts'

/** How many units are in a state. */
export interface StatusCount {
  code: string
  value: number
  /** the state in words; `en` and `cn` are the same in these languages */
  desc?: string
  en?: string
  cn?: string
}

/** A project as the list of projects shows it. */
export interface ProjectRow extends Project {
  /** the way to its area, from the country down */
  completeAreaName?: string
  deviceRunStatisticDTO?: { deviceStatus?: StatusCount[] }
}

/** How many units carry each lock; the season fields ask to undo mode locks that no longer fit. */
export interface LockStatistic {
  isLock: boolean
  lockOn?: number
  lockOff?: number
  lockCoolingTempLower?: number
  lockHeatingTempUpper?: number
  lockMode?: number
  lockFanSpeed?: number
  lockRemoteController?: number
  lockLineController?: number
  /** the user is to be reminded of the season */
  executionMetadataNotifyToUnLockMode?: boolean
  /** "heatingChangeToCooling", or the other way round */
  seasonType?: string
  lockModeForHeating?: number
  lockModeForCooling?: number
}

/** What the text of `getWeatherDetail` holds. */
export interface Weather {
  data?: {
    location?: { name?: string; city?: string; cityEn?: string }
    /** now: °C and per cent */
    observe?: { temperature?: number | string; wetness?: number | string }
    /** today first */
    days?: { dayHighTemperature?: number | string; nightLowTemperature?: number | string }[]
  }
}

/** Energy in kWh; none while a project has no meter. */
export interface EnergyStatistic {
  yesterdayEnergyTotal?: number
  currentMonthEnergyTotal?: number
  compareToThePreviousDayPercent?: number
  isUp?: boolean
}

export interface UnreadEvent {
  eventType: string
  eventTitle: string
  faultOrWarningId: string
}

/** Energy that was wasted for one reason: last month, and twelve months, the newest first. */
export interface WasteStatistic {
  /** kWh, and its share of all energy as a fraction */
  currentInfo?: { energyWaste?: number; rate?: number }
  appHomePageEnergyWasteDtoList?: { energyWaste: number }[]
}
/** Whole months, from the first day to the last: "YYYY-MM-DD". */
interface MonthsAsk {
  projectCode: string
  startDate: string
  endDate: string
}

export interface HomeCalls {
  /** last month's and this month's bills; the shares wasted are fractions */
  indexTopBanner(ask: { projectCode: string }): {
    lastMonthEnergyBillTotal?: number
    estimateCurrentEnergyBillTotal?: number
    lastMonthWasteEnergyBillTotal?: number
    lastMonthBuildWasteEnergyRate?: number
    lastMonthDeviceWasteEnergyRate?: number
  } | null
  forgetEnergyWaste(ask: MonthsAsk): WasteStatistic
  overRunEnergyWaste(ask: MonthsAsk): WasteStatistic
  openWindowEnergyWaste(ask: MonthsAsk): WasteStatistic
  heatDissEnergyWaste(ask: MonthsAsk): WasteStatistic
  refrigerantAbnormalEnergyWaste(ask: MonthsAsk): WasteStatistic
  getDeviceInfo(ask: { projectCode: string }): {
    outDoorHorsesTotal?: number
    outDoorTotal?: number
    inDoorTotal?: number
  }
  getBuildInfo(ask: { projectCode: string }): { meterEnergy?: number; buildArea?: number; airConditioningArea?: number }
  /** the days of this month, today last */
  getBusinessEnergyOverview(ask: { projectCode: string }): {
    monthDayEnergyList?: { energy?: number }[]
    pvEnergyList?: { pvEnergy?: number }[]
  }
  /** which reasons of waste the project shows */
  getEnergySaveModules(ask: { projectCode: string }): { module: string; isDisplay: boolean }[]

  getLastProject(ask: {
    mode?: string
    userId?: string
    tenantId?: string
  }): { projectId?: string; mode?: string } | null
  getAllLastProject(): { id: string; projectType?: string | number } | null
  queryProjectById(ask: { projectId?: string }): ProjectRow | null
  getProjectList(ask: Paging & { name?: string; projectType: string }): ProjectRow[]
  saveLastProject(ask: { projectId: string; mode: string; userId?: string; tenantId?: string }): unknown
  postIsV4ProjectWithAmmeter(ask: { projectId: string }): { isV4Project: boolean; existAmmeter: boolean }
  /** JSON text: `Weather` */
  getWeatherDetail(ask: { areaId: string; global: boolean }): string
  postLockRunStatistic(ask: { projectId: string; deviceType: string }): LockStatistic
  /** month from 1 to 12 */
  getEnergyYesterdayStatistic(ask: {
    projectId: string
    groupType: 'month'
    year: number
    month: number
  }): EnergyStatistic
  getUnreadEventList(ask: { projectId: string }): UnreadEvent[]
  /** days as "YYYY-MM-DD", both included */
  getScheduleTaskList(ask: {
    needTotalCount: boolean
    projectId: string
    type: number
    orderBy: string
    orderDirection: 'ASC' | 'DESC'
    startTime?: string
    endTime?: string
  }): TaskRow[]
  /** heat pumps can be narrowed down, and are counted by their master types too */
  postContractRealtimeContractStatistic(
    ask: { deviceTypes: string[]; projectId: string; staticsType: number; type: number } & HeatPumpFilter,
  ): { realtimeStatusTotal: number; deviceStatus: StatusCount[] } & Partial<HeatPumpTotals>
  notifyChangeSeasonToUnClock(ask: { notify: boolean; projectId: string }): unknown
  /** remembers which statistic card of a home was shown last; the next call tells whether it was the first one */
  saveDeviceStatisticCardLastView(ask: { cardType: number; projectId: string }): unknown
  getIsDeviceRunStatisticLastView(ask: { projectId: string }): boolean
  allV4Device(ask: { projectCode: string }): boolean
  /** settings of the cloud by name; all are texts */
  getProperty(): Partial<Record<string, string>>
}
