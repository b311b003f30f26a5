import type { CalendarDay, CalendarTask, ScheduleCalls, ScheduleForm, ScheduleRecord } from '@/api/calls/schedules'
import type { Envelope } from '@/api/calls'
import type { Route } from '@/config/pages'
import { useCommandEditor, type CommandEditor } from '@/features/control/editor'
import type { CommandSpec } from '@/features/control/spec'
import type { TreeShape } from '@/features/groups/tickTree'
import { t, type TextKey } from '@/locale'
import type { Project } from '@/store/keys'
import { chipsOf, type ChipOf } from './commands/words'

/** The state of a schedule after it was switched or deleted. */
export type Standing = 'ENABLE' | 'DISABLE' | 'GONE'

/** A unit that a schedule can command. */
export interface Unit {
  nid: string
  sn: string
  name: string
  /** decides its commands: a key of `ScheduleKind.types` */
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

/** A tree to choose units from. */
export interface UnitTree {
  /** what it holds; only where there are several trees, each of which can then be left out */
  title?: TextKey
  types: readonly string[]
  load(project: Project): Promise<readonly Group[]>
}

/** The commands for units of one type. */
export interface UnitType {
  /** the heading of its part of the summary */
  title?: TextKey
  /** the heading of its commands, where one tree holds several types */
  short?: TextKey
  editor(units: () => readonly Unit[]): CommandEditor
  chipOf: ChipOf
}
/** The type of units with the commands of `spec`, whose rules see only the fields of `Unit` here. */
export const unitTypeOf = <U extends { nid?: string }>(spec: CommandSpec<U>): UnitType => ({
  chipOf: chipsOf(spec.commands),
  editor: (units) =>
    useCommandEditor(spec, {
      scene: 'schedule',
      units: units as () => readonly object[] as () => readonly U[],
      owns: ['onOff'],
    }),
})

/** A schedule in a list, with the fields of its first run within the listed days. */
export interface ScheduleRow extends CalendarTask {
  /** it will run again */
  isActive: boolean
  /** its commands, as they run on that day */
  runs: readonly CalendarTask[]
  /** how many units it commands */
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

/**
 * Whether a schedule can only be looked at: a controller in the building made it, or it commands units that the user
 * may not.
 */
export const isFixed = (one: { origin?: number; editable?: boolean } | undefined) =>
  one?.origin === 4 || one?.editable === false

type Call<Name extends keyof ScheduleCalls> = (
  ...ask: Parameters<ScheduleCalls[Name]>
) => Promise<Envelope<ReturnType<ScheduleCalls[Name]>>>

/** What the switch of a schedule needs to know of its kind. */
export interface SwitchedKind {
  calls: Pick<ScheduleKind['calls'], 'read' | 'conflicts' | 'enable' | 'enableCommand'>
  types: ScheduleKind['types']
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
  /** all commands of a type are for the units of its first one */
  firstDecides?: boolean
  /** a schedule is for one type of units, which is chosen first */
  oneType?: boolean
  /** no single days can be left out of its period */
  unbroken?: boolean
  /** schedules for public holidays are stored with an empty `scheduleRule` */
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
  /** what the usage events call the page when a schedule is switched or deleted; without it neither is counted */
  usage?: { page: string; prefix: string }
  /** what the cloud wants back of a stored schedule that is changed or copied */
  returned?(record: ScheduleRecord): Partial<ScheduleForm>
}
