import type { ControlItem } from '@/api/calls/control'
import type { ScheduleBase, ScheduleCommand, ScheduleForm, ScheduleRecord, ScheduleTask } from '@/api/calls/schedules'
import type { Unit } from '../kind'
import { commandRule } from '../rule/rule'

/** A command as it is composed. `key` tells it apart while it has no id. */
export interface DraftCommand {
  key: number
  id?: string | number
  status?: 'ENABLE' | 'DISABLE'
  type: string
  runTime: string
  orderName: string
  items: readonly ControlItem[]
  /** the units that it was stored for */
  nids?: readonly string[]
}
/** Heat pumps that are chosen as whatever matches when a command runs; `nids` match now. */
export interface Matching {
  query: ScheduleCommand['hpControlDeviceQry']
  nids: readonly string[]
}

export interface Draft extends Omit<ScheduleBase, 'deviceType' | 'repeatMode' | 'scheduleType'> {
  id?: string
  startDate: string
  endDate: string
  repeatMode?: number
  /** empty until it is chosen, where that is asked for */
  scheduleType: 'NORMAL' | 'SPECIAL' | ''
  status: 'ENABLE' | 'DISABLE'
  /** the type of its units, where a schedule is for one type */
  masterType?: string
  /** by type, as long as nobody chooses other units */
  matching?: Readonly<Record<string, Matching>>
  commands: readonly DraftCommand[]
}

let keys = 0
export const newKey = () => ++keys

export const newDraft = (): Draft => ({
  name: '',
  startDate: '',
  endDate: '',
  excludeDate: '',
  scheduleRule: '',
  ignoreHoliday: false,
  holidaySchedule: false,
  scheduleType: '',
  status: 'ENABLE',
  alwaysEnable: false,
  commands: [],
})

/**
 * A stored schedule to look at and to change, or with `copied` to make another one from. Commands that do not name the
 * type of their units get `usualType`.
 */
export function draftOf(record: ScheduleRecord, copied: boolean, usualType = ''): Draft {
  const { id, name, scheduleRule, repeatMode, scheduleType, status, alwaysEnable, ignoreHoliday } = record
  const matching: Record<string, Matching> = {}
  const commands = (record.scheduleTaskDtos ?? []).map((task): DraftCommand => {
    const saved = JSON.parse(task.context) as ScheduleCommand
    const type = saved.deviceType || record.deviceType || usualType
    if (saved.isQuery) matching[type] ??= { query: saved.hpControlDeviceQry, nids: saved.deviceNids }
    return {
      key: newKey(),
      ...(copied ? {} : { id: task.id }),
      status: task.status,
      type,
      runTime: saved.runTime,
      orderName: saved.orderName ?? '',
      items: saved.propertyList,
      nids: saved.deviceNids,
    }
  })
  return {
    ...(copied ? {} : { id }),
    name,
    startDate: record.startTime.slice(0, 10),
    endDate: record.endTime.slice(0, 10),
    excludeDate: record.excludeDate || '',
    repeatMode,
    scheduleRule: scheduleRule || '',
    ignoreHoliday,
    holidaySchedule: repeatMode === 4,
    scheduleType,
    // "INEFFECTIVE" means that its time is over; if it is given a new one, it is to run again
    status: status === 'DISABLE' ? status : 'ENABLE',
    alwaysEnable,
    matching,
    commands,
  }
}

const written = (nids: readonly string[]) => [...nids].sort().join()

/**
 * Whether commands of one type are stored for different units. Saving would lose that: units are chosen for all of
 * them.
 */
export function differs(commands: readonly Pick<DraftCommand, 'type' | 'nids'>[]): boolean {
  const first = new Map<string, string>()
  return commands.some(({ type, nids }) => {
    if (!nids) return false
    const units = written(nids)
    if (!first.has(type)) first.set(type, units)
    return first.get(type) !== units
  })
}

/** A stored schedule as it would be sent, with only the `wanted` commands, all switched on. */
export function storedForm(
  { startTime, endTime, scheduleTaskDtos, ...terms }: ScheduleRecord,
  projectId: string,
  wanted: (task: ScheduleTask) => boolean,
): ScheduleForm {
  return {
    ...terms,
    projectId,
    status: 'ENABLE',
    startDate: startTime.slice(0, 10),
    endDate: endTime.slice(0, 10),
    taskInstructList: (scheduleTaskDtos ?? []).filter(wanted).map(({ id, context }) => ({
      ...(JSON.parse(context) as ScheduleCommand),
      id,
      status: 'ENABLE',
    })),
  }
}

/** The query behind the units of a type, unless somebody has chosen others since. */
export function queryOf({ matching }: Pick<Draft, 'matching'>, type: string, nids: readonly string[]) {
  const all = matching?.[type]
  return all && written(all.nids) === written(nids) ? all.query : undefined
}

/**
 * What is sent: every command with the days of the schedule and with the units chosen now. `typed`: there are several
 * types of units, so that each command names its own.
 */
export function formOf(
  { commands, matching, repeatMode = 0, ...draft }: Draft,
  more: Pick<ScheduleForm, 'projectId' | 'deviceType' | 'isAll'>,
  unitsOf: (type: string) => readonly Unit[],
  typed = true,
): ScheduleForm {
  return {
    ...draft,
    ...more,
    scheduleType: draft.scheduleType || 'NORMAL',
    repeatMode,
    taskInstructList: commands.map(({ id, status, type, runTime, orderName, items }) => {
      const deviceNids = unitsOf(type).map(({ nid }) => nid)
      const query = queryOf({ matching }, type, deviceNids)
      return {
        ...(id === undefined || draft.id === undefined ? {} : { id }),
        ...(status ? { status } : {}),
        deviceNids,
        deviceSns: unitsOf(type).map(({ sn }) => sn),
        ...(query && { isQuery: true, hpControlDeviceQry: query }),
        scheduleRule: commandRule(runTime, draft.scheduleRule),
        runTime,
        runMode: 'TIMING' as const,
        orderName,
        propertyList: [...items],
        ...(typed && { deviceType: type }),
      }
    }),
  }
}
