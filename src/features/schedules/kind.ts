import type { CalendarDay, CalendarTask, HeatPumpSchedule, ScheduleCalls, ScheduleRecord } from '@/api/calls/schedules'
import type { Envelope } from '@/api/calls'
import type { Route } from '@/config/pages'
import { useCommandEditor, type CommandEditor } from '@/features/control/editor'
import type { CommandSpec } from '@/features/control/spec'
import type { TreeShape } from '@/features/groups/tickTree'
import { t, type TextKey } from '@/locale'
import type { Project } from '@/store/keys'
import { chipsOf, type ChipOf } from './commands/words'

/** How a schedule stands after it was switched or deleted. */
export type Standing = 'ENABLE' | 'DISABLE' | 'GONE'

/** A unit that a schedule can command. */
export interface Unit {
  nid: string
  sn: string
  name: string
  /** its commands are those of this type */
  type: string
  vrfIndoorTypeName?: string
  /** why no schedule can command it; it is shown all the same */
  barred?: string
}
export interface Group {
  id: string | number
  name: string
  groups: readonly Group[]
  units: readonly Unit[]
}
export const groupsOfUnits: TreeShape<Group, Unit> = {
  group: ({ id, name, groups, units }) => ({ id, name, children: groups, leaves: units }),
  leaf: ({ nid, name, barred }) => ({ id: nid, name, barred }),
}

/** Units that are chosen from one tree. */
export interface UnitTree {
  /** where there are several trees: what it holds; each can then be switched off */
  title?: TextKey
  types: readonly string[]
  load(project: Project): Promise<readonly Group[]>
}

/** What units of one type are told. */
export interface UnitType {
  /** heads its part of the summary */
  title?: TextKey
  /** heads its commands where one tree holds several types */
  short?: TextKey
  editor(units: () => readonly Unit[]): CommandEditor
  chipOf: ChipOf
}
/** What schedules tell of a kind's commands. Of a unit they know little more than its name, and rules see only that. */
export const unitsTold = <U extends { nid?: string }>(spec: CommandSpec<U>): UnitType => ({
  chipOf: chipsOf(spec.commands),
  editor: (units) =>
    useCommandEditor(spec, {
      scene: 'schedule',
      units: units as () => readonly object[] as () => readonly U[],
      owns: ['onOff'],
    }),
})

/** A schedule in a list, told by its first command within the days that are looked at. */
export interface ScheduleRow extends CalendarTask {
  /** it has a run to come */
  isActive: boolean
  /** each of its commands was switched off */
  commandsOff: boolean
  /** how many it commands */
  units: number
}
export interface Line {
  label: string
  text: string
}
export interface Tab {
  key: string
  text: TextKey
  has(row: ScheduleRow): boolean
}

/** The types of units to choose from, where a schedule is for one of them. */
export const typesOf = ({ oneType, types }: ScheduleKind) =>
  oneType ? Object.entries(types).map(([value, { short }]) => ({ value, name: t(short!) })) : undefined

/** Who may only look at a schedule: a controller in the building made it, or it commands more than the user may. */
export const isFixed = (one: { origin?: number; editable?: boolean } | undefined) =>
  one?.origin === 4 || one?.editable === false

type Call<Name extends keyof ScheduleCalls> = (
  ...ask: Parameters<ScheduleCalls[Name]>
) => Promise<Envelope<ReturnType<ScheduleCalls[Name]>>>

/** When a schedule runs and what it commands, in whichever record it is stored. */
export type StoredSchedule = Omit<ScheduleRecord, 'status' | 'isAll' | 'isContainLockControl' | 'deviceTree'> &
  Pick<HeatPumpSchedule, 'status'>

/** What switching one needs. */
export interface SwitchedKind {
  calls: Pick<ScheduleKind['calls'], 'conflicts' | 'enable' | 'enableCommand'> & {
    read(ask: { scheduleId: string }): Promise<Envelope<StoredSchedule>>
  }
  page: Route
}

/** What schedules of one kind of project have of their own. */
export interface ScheduleKind {
  calls: {
    read: Call<'getById'>
    conflicts: Call<'qryConflictSchedule'>
    add: Call<'scheduleAdd'>
    update: Call<'scheduleUpdate'>
    remove: Call<'calendarDelete'>
    enable: Call<'enableSchedule'>
    enableCommand: Call<'enableScheduleTask'>
    period: Call<'calendarPeriod'>
  }
  /** the page of one schedule */
  page: Route
  trees: readonly UnitTree[]
  types: Readonly<Record<string, UnitType>>
  /** the type of a schedule, from those of its commands */
  typeOf(types: ReadonlySet<string>): string
  /** the units of the first command of a type stand for those of all its commands */
  firstDecides?: boolean
  /** a schedule is for one type of units, which is chosen first */
  oneType?: boolean
  /** schedules for public holidays are kept without days */
  bareHolidays?: boolean
  /** numbered headings of the three steps; the title then says what is being done */
  steps?: readonly [TextKey, TextKey, TextKey]
  /** its own words for adding a command, and for the page that sets one */
  words?: { add: TextKey; set: TextKey }
  /** what the list shows differently */
  list?: {
    tabs?: readonly Tab[]
    /** a word before the name */
    tagOf?(row: ScheduleRow): { text: string; look?: 'ok' | 'warn' } | undefined
    /** what a row tells when it is expanded */
    linesOf?(row: ScheduleRow): readonly Line[]
    /** the colours of the dots under a day, instead of a line */
    dotsOf?(day: CalendarDay): readonly string[]
  }
  usage: { page: string; prefix: string }
}
