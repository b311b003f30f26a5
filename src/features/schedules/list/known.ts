import type { ControlItem } from '@/api/calls/control'
import type {
  CalendarTask,
  HeatPumpSchedule,
  ScheduleBase,
  ScheduleCommand,
  ScheduleRecord,
} from '@/api/calls/schedules'
import { t } from '@/locale'
import { written } from '@/utils/figures'
import type { ChipOf } from '../commands/words'
import type { ScheduleKind, ScheduleRow } from '../kind'
import { leftOutText, repeatText } from '../rule/rule'
import { whenText } from '../rule/terms'
import { saidOf, spoken } from '../wizard/merging'

/** What people know of a schedule when they switch or delete it, whether a list has told it or the record. */
export interface Known {
  id: string
  name: string
  on: boolean
  /** when it runs, and for how many devices */
  terms: readonly string[]
  /** how many commands it has */
  count: number
  /** missing where a list does not tell all of them */
  commands?: readonly { id: string | number; text: string; on: boolean }[]
  /** missing in what a list tells */
  record?: ScheduleRecord
}

type Terms = Omit<ScheduleBase, 'name' | 'deviceType'> & { startTime: string; endTime: string; status: string }
interface Command {
  id: string | number
  status?: string
  runTime: string
  propertyList: readonly ControlItem[]
}

function known(
  { types }: Pick<ScheduleKind, 'types'>,
  one: Terms & { id: string; name: string },
  units: number,
  commands: readonly Command[],
  count = commands.length,
): Known {
  const chipOf: ChipOf = (item) => Object.values(types).flatMap((type) => type.chipOf(item) ?? [])[0]
  const [startDate, endDate] = [one.startTime.slice(0, 10), one.endTime.slice(0, 10)]
  return {
    id: one.id,
    name: one.name,
    on: one.status === 'ENABLE',
    terms: [
      whenText({ ...one, startDate, endDate }),
      repeatText(one),
      ...(one.excludeDate ? [`${t('page.zef.schedule.excludeDate')}: ${leftOutText(one.excludeDate)}`] : []),
      `${t('page.zef.schedule.taskDeviceTotal')}: ${written(units)}`,
    ],
    count,
    commands:
      count === commands.length
        ? commands
            .map(({ id, status, runTime, propertyList }) => ({
              id,
              text: saidOf({ runTime }, spoken(propertyList, chipOf)),
              on: status !== 'DISABLE',
            }))
            .sort((a, b) => a.text.localeCompare(b.text))
        : undefined,
  }
}

export function knownRecord(kind: Pick<ScheduleKind, 'types'>, record: ScheduleRecord): Known {
  const commands = (record.scheduleTaskDtos ?? []).map(({ id, status, context }) => ({
    ...(JSON.parse(context) as ScheduleCommand),
    id,
    status,
  }))
  const units = new Set(commands.flatMap(({ deviceNids }) => deviceNids))
  return { ...known(kind, record, units.size, commands), record }
}

/** The same from a list that tells the whole record in its own form. */
export const knownPlan = (kind: Pick<ScheduleKind, 'types'>, plan: HeatPumpSchedule): Known =>
  knownRecord(kind, { ...plan, scheduleTaskDtos: plan.scheduleTaskDTOList })

/** What a list has to tell of one. */
export type Listed = CalendarTask & Pick<ScheduleRow, 'units' | 'runs'>
export const knownRow = (kind: Pick<ScheduleKind, 'types'>, row: Listed): Known =>
  known(
    kind,
    { ...row, id: row.scheduleId, name: row.scheduleName },
    row.units,
    row.runs.map(({ scheduleTaskId, taskStatus, taskInstruct }) => ({
      ...taskInstruct,
      id: scheduleTaskId,
      status: taskStatus,
    })),
    row.taskCount,
  )
