import type { ControlItem } from '@/api/calls/control'
import type { HeatPumpListAsk, MasterType } from '@/api/calls/heatPump'
import type { HeatPumpSchedule, ScheduleCommand, ScheduleForm } from '@/api/calls/schedules'
import { api } from '@/api/client'
import { chipsOf, powerText, switchesOn } from '@/features/schedules/commands/words'
import { question } from '@/features/schedules/wizard/question'
import { isOver as isPast } from '@/features/schedules/rule/terms'
import { t } from '@/locale'
import { commands, rows } from './commands'
import { types } from './unit'

/** Schedules of heat pumps: what their records say, in words. */

/** What a list of schedules is narrowed by. An empty text means all. */
export interface ScheduleFilter {
  scheduleType: HeatPumpSchedule['scheduleType'] | ''
  status: 'ENABLE' | 'DISABLE' | ''
  alwaysEnable: boolean | ''
  deviceType: MasterType | ''
}
export const allSchedules: ScheduleFilter = { scheduleType: '', status: '', alwaysEnable: '', deviceType: '' }

export const masterText = (type: string) => (types[type] ? t(types[type].text) : '')

export const masterTypes = () =>
  (['heatingUnit', 'heatingWaterUnit', 'moduleUnit'] satisfies MasterType[]).map((value) => ({
    value,
    name: masterText(value),
  }))

export const commandsOf = ({ scheduleTaskDTOList }: Pick<HeatPumpSchedule, 'scheduleTaskDTOList'>) =>
  (scheduleTaskDTOList ?? []).map(({ id, status, context }): ScheduleCommand => ({
    id,
    status,
    ...(JSON.parse(context) as ScheduleCommand),
  }))

/** Its last day has passed; a schedule for every year never ends. */
export const isOver = ({
  status,
  alwaysEnable,
  endTime,
}: Pick<HeatPumpSchedule, 'status' | 'alwaysEnable' | 'endTime'>) =>
  status === 'INEFFECTIVE' || isPast({ alwaysEnable, endDate: endTime })

export const colourOf = (schedule: HeatPumpSchedule) =>
  `var(--newTheme_${isOver(schedule) ? 'gray1' : schedule.scheduleType === 'SPECIAL' ? 'orange1' : 'blue1'})`

/** The record knows no days that are left out, and names the type of its units once; each command tells if it has a query. */
const recordOf = ({ excludeDate: _days, masterType: _type, isAll: _all, ...form }: ScheduleForm): ScheduleForm => ({
  ...form,
  taskInstructList: form.taskInstructList.map((one) => ({ isQuery: false, ...one })),
})

/** the other schedules that command the same heat pumps at the same time */
async function conflicts(form: ScheduleForm) {
  const { data = [] } = await api.postHPQryConflictSchedule(recordOf(form))
  return { data: data.map((one) => ({ ...one, scheduleId: one.hpScheduleDTO.id, scheduleDto: one.hpScheduleDTO })) }
}
async function read(ask: { scheduleId: string | number }) {
  const { data } = await api.getHeatPumpScheduleById(ask)
  return { data: data && { ...data, scheduleTaskDtos: data.scheduleTaskDTOList } }
}

export const calls = {
  read,
  conflicts,
  add: (form: ScheduleForm) => api.postScheduleAdd(recordOf(form)),
  update: (form: ScheduleForm) => api.postHPSchduleUpdate(recordOf(form)),
  enable: api.postSchduleEnableSchedule,
  enableCommand: api.postScheduleEnableScheduleTask,
  remove: api.postScheduleDeletes,
}

export const chipOf = (type: string) => chipsOf(commands[type as MasterType]?.commands ?? rows)
/** The values of a command that are worth showing: beside "off" the others have no effect. */
export const itemsOf = (items: readonly ControlItem[]) =>
  switchesOn(items) ? items : items.filter(({ name }) => name === 'onOff')

/** "ON Heating 45℃" */
export const commandText = (command: ScheduleCommand) =>
  [powerText(command.propertyList), ...itemsOf(command.propertyList).map((item) => chipOf('')(item)?.text)]
    .filter(Boolean)
    .join(' ')

/** Units of one type, by their `sysId`; with a query they are all that match it, whenever a command runs. */
export interface Choice {
  nids: readonly string[]
  query?: Partial<HeatPumpListAsk>
}
/** Asks the page that chooses the units of a schedule. */
export const unitsQuestion = question<Choice & { type: MasterType }, Choice>('heatpump_schedule_devices')
