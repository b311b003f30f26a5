import type { MasterType } from '@/api/calls/heatPump'
import type { HeatPumpSchedule, ScheduleCommand, ScheduleConflict, ScheduleForm } from '@/api/calls/schedules'
import { api } from '@/api/client'
import { chipsOf, powerText, switchesOn } from '@/features/schedules/commands/words'
import type { SwitchedKind } from '@/features/schedules/kind'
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
export const isOver = ({ status, alwaysEnable, endTime }: HeatPumpSchedule) =>
  status === 'INEFFECTIVE' || isPast({ alwaysEnable, endDate: endTime })

export const colourOf = (schedule: HeatPumpSchedule) =>
  `var(--newTheme_${isOver(schedule) ? 'gray1' : schedule.scheduleType === 'SPECIAL' ? 'orange1' : 'blue1'})`

/** The other schedules that command the same heat pumps at the same time. */
export const conflictsOf = async (form: ScheduleForm): Promise<ScheduleConflict[]> =>
  ((await api.postHPQryConflictSchedule(form)).data ?? []).map((one) => ({
    ...one,
    scheduleId: one.hpScheduleDTO.id,
    scheduleDto: one.hpScheduleDTO,
  }))
async function read(ask: { scheduleId: string }) {
  const { data } = await api.getHeatPumpScheduleById(ask)
  return { data: data && { ...data, scheduleTaskDtos: data.scheduleTaskDTOList } }
}

export const calls = {
  read,
  conflicts: async (form: ScheduleForm) => ({ data: await conflictsOf(form) }),
  enable: api.postSchduleEnableSchedule,
  enableCommand: api.postScheduleEnableScheduleTask,
  remove: api.postScheduleDeletes,
}

export const switched: SwitchedKind = { calls, page: 'pages/heatPump-schedule/create/index' }

export const chipOf = (type: string) => chipsOf(commands[type as MasterType]?.commands ?? rows)
/** The values of a command that are worth showing: beside "off" the others have no effect. */
export const itemsOf = ({ propertyList }: Pick<ScheduleCommand, 'propertyList'>) =>
  switchesOn(propertyList) ? propertyList : propertyList.filter(({ name }) => name === 'onOff')

/** "ON Heating 45℃" */
export const commandText = (command: ScheduleCommand) =>
  [powerText(command.propertyList), ...itemsOf(command).map((item) => chipOf('')(item)?.text)].filter(Boolean).join(' ')
