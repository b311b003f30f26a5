import type { HeatPumpListAsk, MasterType } from '@/api/calls/heatPump'
import type { HeatPumpSchedule, ScheduleCommand, ScheduleForm } from '@/api/calls/schedules'
import { agree, merged, mergedChoice, mergedList, type Part, type Three } from '@/api/merge'
import { orderName } from '@/features/schedules/commands/words'
import { differs } from '@/features/schedules/wizard/draft'
import { commandName, commandParts, termParts } from '@/features/schedules/wizard/merging'
import { question } from '@/features/schedules/wizard/question'
import { commandRule } from '@/features/schedules/rule/rule'
import { t } from '@/locale'
import { session } from '@/store/session'
import { same } from '@/utils/same'
import { commandsOf, commandText } from './schedule'
import { types } from './unit'

/** A schedule while it is being made or changed. */

/** The units of all its commands: listed ones, or whichever match the query when it runs. */
export interface Units {
  isQuery: boolean
  hpControlDeviceQry?: Partial<HeatPumpListAsk>
  deviceNids: string[]
  deviceSns: string[]
}
export const noUnits: Units = { isQuery: false, deviceNids: [], deviceSns: [] }

export interface Draft {
  id?: string
  name: string
  status: 'ENABLE' | 'DISABLE'
  scheduleType: HeatPumpSchedule['scheduleType'] | ''
  alwaysEnable?: boolean
  startDate: string
  endDate: string
  excludeDate: string
  repeatMode?: number
  scheduleRule: string
  ignoreHoliday: boolean
  deviceType: MasterType | ''
  units: Units
  /** the names of the chosen units */
  names: readonly string[]
  commands: readonly ScheduleCommand[]
}

export const newDraft = (): Draft => ({
  name: '',
  status: 'ENABLE',
  scheduleType: '',
  startDate: '',
  endDate: '',
  excludeDate: '',
  scheduleRule: '',
  ignoreHoliday: false,
  deviceType: '',
  units: noUnits,
  names: [],
  commands: [],
})

/** A stored schedule to change or, with `copied`, to make another one from. */
export function draftOf(record: HeatPumpSchedule, copied = false): Draft {
  const { id, name, status, scheduleType, alwaysEnable, repeatMode, scheduleRule, ignoreHoliday } = record
  const commands = commandsOf(record).map((one) => (copied ? { ...one, id: undefined } : one))
  const { isQuery = false, hpControlDeviceQry, deviceNids = [], deviceSns = [] } = commands[0] ?? {}
  return {
    id: copied ? undefined : id,
    name,
    // "INEFFECTIVE" means that its time is over; if it is given a new one, it is to run again
    status: status === 'DISABLE' ? status : 'ENABLE',
    scheduleType,
    alwaysEnable,
    startDate: record.startTime.slice(0, 10),
    endDate: record.endTime.slice(0, 10),
    excludeDate: record.excludeDate || '',
    repeatMode,
    scheduleRule,
    ignoreHoliday,
    // a schedule for several types can only be kept for one of them, which has to be chosen
    deviceType: record.deviceType in types ? (record.deviceType as MasterType) : '',
    units: { isQuery, ...(isQuery && { hpControlDeviceQry }), deviceNids, deviceSns },
    names: [],
    commands,
  }
}

/** Whether the stored commands go to different units. Saving ends that: a draft has one choice of units for all. */
export const unitsDiffer = (commands: readonly ScheduleCommand[]) =>
  differs(commands.map(({ deviceNids: nids }) => ({ type: '', nids: nids.length ? nids : undefined })))

/** What is sent: every command with the days of the schedule and with the units chosen now. */
export function formOf(draft: Draft): ScheduleForm {
  const { units, names: _, commands, scheduleType, repeatMode = 0, ...more } = draft
  return {
    ...more,
    scheduleType: scheduleType || 'NORMAL',
    repeatMode,
    holidaySchedule: repeatMode === 4,
    projectId: session.project.value?.id ?? '',
    taskInstructList: commands.map(({ hpControlDeviceQry: _query, ...command }) => ({
      ...command,
      ...units,
      deviceType: more.deviceType,
      scheduleRule: commandRule(command.runTime, more.scheduleRule),
    })),
  }
}

const sizeText = ({ units: { deviceNids } }: Draft) =>
  `${deviceNids.length} ${t('page.heatpump.selectNumberNext', { n: deviceNids.length })}`
const unitsPart: Part<Draft> = { of: ['units'], label: 'page.heatpump.schedule.controlDevice', say: sizeText }
const parts = commandParts<ScheduleCommand>(['runTime'], ['propertyList'], commandText)

async function mergedUnits(drafts: Three<Draft>): Promise<Units> {
  const lists = [drafts.base, drafts.mine, drafts.now].map(({ units }) => units)
  if (lists.some(({ isQuery }) => isQuery)) return (await merged([unitsPart], drafts)).units
  const [base, mine, now] = lists.map((one) => new Map(one.deviceNids.map((nid, i) => [nid, one.deviceSns[i] ?? ''])))
  const deviceNids = mergedChoice({ base: base!.keys(), mine: mine!.keys(), now: now!.keys() })
  return { isQuery: false, deviceNids, deviceSns: deviceNids.map((nid) => mine!.get(nid) ?? now!.get(nid)!) }
}

/** The draft with what others have done to the schedule since it was begun. */
export async function mergedSchedule(drafts: Three<Draft>): Promise<Draft> {
  const { base, mine, now } = drafts
  const terms = await merged(termParts as readonly Part<Draft>[], drafts)
  const { deviceType, names } = mine
  // with another type there is nothing to merge: units and commands are replaced
  if (deviceType !== now.deviceType) return { ...terms, deviceType, names, units: mine.units, commands: mine.commands }
  const lists = { base: base.commands, mine: mine.commands, now: now.commands }
  const commands = await mergedList(parts, lists, commandName)
  const units = await mergedUnits(drafts)
  return {
    ...terms,
    units,
    names: same(units, mine.units) ? names : [],
    commands: commands.map((one) => ({ ...one, orderName: orderName(one.runTime, one.propertyList) })),
  }
}

/** Whether the stored schedule is the one that was sent. */
export const isStored = (sent: Draft, now: Draft) =>
  agree(termParts as readonly Part<Draft>[], sent, now) &&
  same([...sent.units.deviceNids].sort(), [...now.units.deviceNids].sort()) &&
  sent.commands.length === now.commands.length &&
  sent.commands.every((one) => now.commands.some((stored) => agree(parts, one, stored)))

/** Asks the page that composes a command. It answers with two if units are to be switched on and later off again. */
export const commandQuestion = question<{ draft: Draft; index?: number }, readonly ScheduleCommand[]>(
  'hp_instruct_detail',
)
export const unitsQuestion = question<{ type: MasterType; units: Units }, Pick<Draft, 'units' | 'names'>>(
  'heatpump_schedule_devices',
)
