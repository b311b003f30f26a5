import type { ControlItem } from './control'
import type { GroupNode } from './devices'
import type { Paging, Time } from './envelope'
import type { HeatPumpListAsk, MasterType } from './heatPump'

type Switch = 'ENABLE' | 'DISABLE'

/** One timed command of a schedule, for machines of one type. */
export interface ScheduleCommand {
  /** of a stored command that is sent again; without it a command is new */
  id?: string | number
  status?: Switch
  deviceNids: string[]
  deviceSns?: string[]
  /** heat pumps: all that match the query whenever it runs, instead of the listed ones */
  isQuery?: boolean
  hpControlDeviceQry?: Partial<HeatPumpListAsk>
  /** "0 minute hour ? * days"; the cloud makes it from the schedule's own rule */
  scheduleRule?: string
  /** HH:mm in the time of the project */
  runTime: string
  runMode?: 'TIMING'
  /** the command in words */
  orderName?: string
  propertyList: ControlItem[]
  /** "indoor", "AC_FCU" or a master type; the cloud takes it from the devices */
  deviceType?: string
}

export interface ScheduleBase {
  name: string
  /** "SPECIAL" has priority */
  scheduleType: 'NORMAL' | 'SPECIAL'
  /** "0 0 0 ? * days"; days from 1, Monday, to 7. May be empty where only public holidays count */
  scheduleRule: string
  /** 1 every day, 2 working days, 3 weekends, 4 public holidays, 0 chosen days */
  repeatMode: number
  /** true only for repeat mode 4 */
  holidaySchedule: boolean
  /** chosen days leave public holidays out */
  ignoreHoliday: boolean
  /** the period comes again every year */
  alwaysEnable: boolean
  /** days that are left out: "YYYY-MM-DD" or "YYYY-MM-DD~YYYY-MM-DD", joined with "," */
  excludeDate: string
  /** as in its commands; "commercialHeatPump" for several master types, "integrated" for rooms and heat pumps */
  deviceType: string
}

export interface ScheduleForm extends Partial<ScheduleBase> {
  id?: string | number
  projectId: string
  name: string
  repeatMode: number
  startDate: string
  endDate: string
  status?: Switch | 'INEFFECTIVE'
  isAll?: 0 | 1
  /** the same as `deviceType`, where a schedule is for one type of heat pumps */
  masterType?: string
  taskInstructList: ScheduleCommand[]
  /** the saving suggestion that it carries out */
  forgetSmartSchId?: string | number
  [more: `_${string}`]: unknown
}

/** `context` is JSON: a `ScheduleCommand` without `id` and `status`. */
export interface ScheduleTask {
  id: string
  status: Switch
  context: string
}

export interface ScheduleRecord extends ScheduleBase {
  id: string
  /** "INEFFECTIVE": its period is over */
  status: Switch | 'INEFFECTIVE'
  startTime: Time
  endTime: Time
  /** 1: it commands every device of its type; in integrated projects every indoor unit */
  isAll?: 0 | 1
  isContainLockControl?: boolean
  scheduleTaskDtos?: ScheduleTask[] | null
  /** a tree for each type of device, which its top nodes name */
  deviceTree?: (GroupNode & { deviceType: string })[] | null
  /** 4: made by a controller in the building, can be looked at only */
  origin?: number
  /** false: it also commands devices that the user does not reach, or tells them what the user may not */
  editable?: boolean
}

/** A schedule as the pages of heat pumps read it. */
export interface HeatPumpSchedule extends ScheduleBase {
  id: string
  /** "INEFFECTIVE": its period is over */
  status: Switch | 'INEFFECTIVE'
  startTime: Time
  endTime: Time
  /** as in `ScheduleRecord` */
  editable?: boolean
  executeAreaList?: { groupName: string }[] | null
  scheduleTaskDTOList?: ScheduleTask[] | null
}

export interface ScheduleConflict {
  nid: string
  devName: string
  runTime: string
  scheduleId: string
  /** the schedule that commands the device already; `editable` until it has run */
  scheduleDto: { id: string; name?: string; editable: boolean }
}

/** A command of a schedule on one day. */
export interface CalendarTask extends Omit<ScheduleBase, 'name'> {
  scheduleId: string
  scheduleTaskId: string
  scheduleName: string
  status: Switch
  /** of this command alone */
  taskStatus?: Switch
  /** false: the user cannot change or switch the schedule */
  editable?: boolean
  /** how many commands the schedule has */
  taskCount: number
  /**
   * the day of the task and that of the next run, if there is one; from `calendarPeriodCollect` every day of the span
   * on which it runs. Empty for a schedule that never runs, which is shown on the first day of its period.
   */
  dateRange: string[]
  startTime: Time
  endTime: Time
  /** where its rooms and its heat pumps are; the cloud may send this only with the first task of a schedule */
  area: string[]
  hpArea: string[]
  /** the top groups of its devices */
  deviceTree: { name: string }[]
  /** the command, with all devices of the schedule; the cloud may send these only with the schedule's first task */
  taskInstruct: Pick<ScheduleCommand, 'runTime' | 'propertyList' | 'deviceNids'>
  origin?: number
  runTime: string
  executed: boolean
}

export interface CalendarDay {
  day: string
  /** schedules without and with priority run on it */
  normal: boolean
  special: boolean
  tasks: CalendarTask[]
}

/** Days as "YYYY-MM-DD", both included. */
interface SpanAsk {
  start: string
  end: string
  projectId: string
}

interface HeatPumpScheduleAsk extends Paging {
  projectId: string
  /** an empty text means all */
  scheduleType: ScheduleBase['scheduleType'] | ''
  status: Switch | ''
  deviceType: MasterType | ''
  alwaysEnable: boolean | ''
  /** only those that run within these days; a time may follow the day */
  startTime: string | null
  endTime: string | null
}

interface PlainScheduleCalls {
  scheduleAdd(ask: ScheduleForm): { id: string; name: string }
  scheduleUpdate(ask: ScheduleForm): unknown
  /** devices that another schedule commands at the same time; what is switched off does not count */
  qryConflictSchedule(ask: ScheduleForm): ScheduleConflict[]
  getById(ask: { scheduleId: string | number; projectId?: string }): ScheduleRecord
  calendarDelete(ids: (string | number)[]): unknown
  enableSchedule(ask: { enable: boolean; scheduleId: string | number }): unknown
  /** one command of a schedule */
  enableScheduleTask(ask: { enable: boolean; scheduleTaskId: string | number }): unknown
  calendarDay(ask: { day: string; projectId: string }): { tasks: CalendarTask[] }
  /** every day of the span in its order; `isIntelligence`: only schedules that carry out a saving suggestion */
  calendarPeriod(ask: SpanAsk & { isIntelligence?: boolean }): CalendarDay[]
  /** each schedule that runs within the span, once */
  calendarPeriodCollect(ask: SpanAsk): CalendarTask[]
}

export interface ScheduleCalls extends PlainScheduleCalls {
  scheduleAddFCU: PlainScheduleCalls['scheduleAdd']
  scheduleUpdateFCU: PlainScheduleCalls['scheduleUpdate']
  qryConflictScheduleFCU: PlainScheduleCalls['qryConflictSchedule']
  getByIdFCU: PlainScheduleCalls['getById']
  calendarDeleteFCU: PlainScheduleCalls['calendarDelete']
  enableScheduleFCU: PlainScheduleCalls['enableSchedule']
  enableScheduleTaskFCU: PlainScheduleCalls['enableScheduleTask']
  calendarPeriodFCU: PlainScheduleCalls['calendarPeriod']

  postScheduleAdd: PlainScheduleCalls['scheduleAdd']
  postHPSchduleUpdate: PlainScheduleCalls['scheduleUpdate']
  postHPQryConflictSchedule(ask: ScheduleForm): (ScheduleConflict & {
    hpScheduleDTO: ScheduleConflict['scheduleDto']
  })[]
  getHeatPumpScheduleById(ask: { scheduleId: string | number }): HeatPumpSchedule
  postScheduleDeletes: PlainScheduleCalls['calendarDelete']
  postSchduleEnableSchedule: PlainScheduleCalls['enableSchedule']
  postScheduleEnableScheduleTask: PlainScheduleCalls['enableScheduleTask']
  postSchedulePage(ask: HeatPumpScheduleAsk): HeatPumpSchedule[]
  /** with the days of the span on which each runs */
  getCalendarPeriodCollect(ask: SpanAsk): (HeatPumpSchedule & { dateArrays: string[] })[]
  getScheduleCalendarPeriodCollect: ScheduleCalls['getCalendarPeriodCollect']

  /** type 0 is a free day, 1 a day of a weekend that is worked instead */
  getHolidayList(ask: { year: number | string }): { holiday: string; type: 0 | 1 }[]
}
