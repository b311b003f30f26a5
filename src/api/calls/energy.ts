import type { Time } from './envelope'

/** Energy is in kWh; `pv…` is the part of it that solar panels gave. Times are in the zone of the project. */

interface ProjectAsk {
  projectCode: string
}
/** Days as "YYYY-MM-DD", both included. */
interface SpanAsk extends ProjectAsk {
  startDate: string
  endDate: string
}

/** An hour ("YYYY-MM-DD HH:mm:ss"), a day, or a month told by its first day. */
interface Dated {
  dt: Time
}
export interface EnergyRow extends Dated {
  energy: number
}

/**
 * Only the fields for the period asked for are there; the lists end with the newest data. On the energy home the lists
 * hold what came from the grid, the totals everything.
 */
export interface EnergyTrend {
  /** of the newest data */
  updateTime: Time
  dayEnergy?: number
  dayHourEnergyList?: EnergyRow[]
  monthEnergy?: number
  monthDayEnergyList?: EnergyRow[]
  yearEnergy?: number
  yearMonthEnergyList?: EnergyRow[]
  /** per cent more, or less below 0, than in the same days of the year before, if those are known */
  samePeriodMonthEnergyRate?: number
  samePeriodYearEnergyRate?: number
  pvEnergy: number
  /** for the same times as the other list */
  pvEnergyList: (Dated & { pvEnergy: number })[]
  wasteEnergy: number
}

/** A day or month with all that was wasted in it, together and by its reasons. */
export interface WasteRow extends EnergyRow {
  normalEnergy: number
  wasteEnergy: number
  pvEnergy: number
  forgetEnergy: number
  overRunEnergy: number
  openWindowEnergy: number
  poorHeatEnergy: number
  refrigerantEnergy: number
  /** per cent of the energy: for the reason asked for, otherwise for all of them */
  wasteRate: number
}

/** An outdoor unit that wastes energy. */
export interface WastefulOutdoor {
  outdoorNid: string
  energy: number
  outdoorSn: string
  prdModel: string
  graywateSn: string
  indoorList: { nid: string; name: string }[]
  /** the days on which it did */
  dayEnergyList: EnergyRow[]
}

export type WasteType = 'forget' | 'over_run' | 'open_window' | 'poor_heat' | 'refrigerant_unusual'

/** Only what belongs to the reason asked for. */
export interface WasteDetail {
  forgetEnergy?: number
  forgetWasteList?: WasteRow[]
  overRunEnergy?: number
  overRunWasteList?: WasteRow[]
  openEnergy?: number
  openWasteList?: WasteRow[]
  poorHeatEnergy?: number
  poorHeatList?: WasteRow[]
  poorHeatNidList?: WastefulOutdoor[]
  refrigerantEnergy?: number
  refrigerantList?: WasteRow[]
  refrigerantNidList?: WastefulOutdoor[]
}

/** A unit of a suggestion. */
export interface SavingUnit {
  id: string
  nid: string
  sn: string
  name: string
}
/** Savings are for a year. */
export interface SwitchOffAdvice {
  id: string
  /** "HH:mm:ss" */
  offTime: string
  offIndoorList: SavingUnit[]
  offSave: number
}
export interface TemperatureAdvice {
  heatList: { heatTemp: number; heatIndoorList: SavingUnit[]; heatSave: number }[]
  coldList: { coldTemp: number; coldIndoorList: SavingUnit[]; coldSave: number }[]
}

/** A day or a month of the power statistics. */
export interface PowerRow {
  month: number
  /** missing in rows of months */
  day?: number
  energy: number
  /** cooling, heating, other; missing where modes are not counted */
  runModelEnergys?: { runModelEnergy: number }[]
}

export type ReportType =
  | 'energy_saving_monthly_report'
  | 'air_conditioning_semi_annual_report'
  | 'air_conditioning_annual_report'

/** "YYYY-MM" */
interface MonthText {
  yearMonthFormat: string
}
/** The address is empty until somebody has asked for the report and it is written. */
interface ReportAddress {
  reportUrl: string
}
interface ReportPeriod extends ReportAddress {
  startYearMonth: MonthText
  endYearMonth: MonthText
}

export interface EnergyCalls {
  modifyEnergySaveModules(ask: ProjectAsk & { moduleDTOList: { module: string; isDisplay: boolean }[] }): unknown

  /** money for a kWh */
  getElectricityPrice(ask: ProjectAsk): number
  /** from 0 to 100; a text with at most two decimals */
  updateElectricityPrice(ask: ProjectAsk & { electricityPrice: string }): unknown
  getOutdoorMeterCount(ask: ProjectAsk): { meterCount: number; sysCount: number; outdoorCount: number }

  /** one row an hour, a day or a month */
  getEnergyListByType(ask: SpanAsk & { dateType: 'day' | 'month' | 'year' }): EnergyTrend
  /** the day, month and year of the newest data */
  getEnergyOverView(ask: ProjectAsk): Omit<EnergyTrend, 'pvEnergy' | 'pvEnergyList' | 'wasteEnergy'>
  /** the twelve months before this one, the oldest first */
  getLatestMonthWaste(ask: ProjectAsk): { wasteEnergy: number; latestWasteList: WasteRow[] }
  getWasteDetailByType(ask: SpanAsk & { wasteType: WasteType }): WasteDetail

  getDeviceForTurnOff(ask: SpanAsk): SwitchOffAdvice[]
  getDeviceForTempSetting(ask: SpanAsk): TemperatureAdvice
  /** what a year saves if these units are switched off at this time, "HH:mm:ss" */
  postModifyTimeOrDevice(ask: { nidList: string[]; forgetOffTime: string }): number
  /** what a year saves if these units are not heated or cooled beyond this temperature */
  postModifyTempOrDevice(ask: { nidList: string[]; tempSetting: number | string; tempType: 'heat' | 'cool' }): number
  /** whether a schedule carries out a suggestion */
  postIsSmartSchExist(ask: ProjectAsk): boolean

  /** up to yesterday; the month is asked for with two digits */
  postPowerMonthOrYearStat(ask: {
    projectId: string
    groupType: 'month' | 'year'
    year: number | string
    month?: string
  }): {
    energyTotal: number
    energyBillTotal: number
    queryStartTime: string
    queryEndTime: string
    energyStatList: PowerRow[]
  }
  /** what this month has cost so far */
  getEnergyCost(ask: { projectId: string }): number
  /** kW */
  getRealtimePower(ask: { projectId: string }): number

  /** `param` is JSON: `projectId`, `startDate`, `endDate`, and for half a year which chapters are shown */
  postReportSubmit(ask: { param: string; type: ReportType }): unknown
  getReportListV3(ask: { projectId: string; year: number | string }): (MonthText & ReportAddress)[]
  /** halves of a year, and the whole one */
  getReportYearMonthList(ask: { projectId: string; year: number | string }): {
    yearMonthVOList: ReportPeriod[]
    annualYearMonthVOList: ReportPeriod[]
  }
}
