import type { ActionItem, ControlItem } from '../../src/api/calls/control'
import type { KindId } from '../../src/config/kinds'
import type { ProjectRow } from '../../src/api/calls/home'
import type { FaultKind, Wear } from './wear'

/** The sorts of machine, as calls name them. */
export type FamilyId = 'indoor' | 'outdoor' | 'AC_FCU' | 'commercialHeatPump' | 'elevator' | 'chiller' | 'airCompressor'

export type Words = readonly [en: string, cn: string]

/** The values of a setting with their names, and the types that know a value, if not all do. */
export type Labelled = readonly (readonly [val: string, en: string, cn: string, only?: readonly string[]])[]

export const ON_OFF: Labelled = [
  ['0', 'Off', '关'],
  ['1', 'On', '开'],
]
/** The modes of machines that warm or cool a room. */
export const AIR_MODES: Labelled = [
  ['2', 'Cool', '制冷'],
  ['3', 'Heat', '制热'],
  ['1', 'Fan', '送风'],
  ['6', 'Dry', '除湿'],
  ['7', 'Auto', '自动'],
]
export const LOCK: Labelled = [
  ['0', 'Unlocked', '解锁'],
  ['1', 'Locked', '锁定'],
]

/** One thing that a machine can be told. */
export interface Ability {
  title: Words
  /** the values that it takes; without them it is a figure within `more.limit` */
  labels?: Labelled
  more?: Partial<ActionItem>
  /**
   * the value of a new machine, where `beside` holds the settings that stand before this one; without it the first
   * label or lowest figure
   */
  first?: string | ((dice: (what: string) => number, beside: Settings, type: string) => string)
  /** types of unit that lack it */
  not?: readonly string[]
  /** the only types that have it */
  only?: readonly string[]
  /** the setting that it changes, if that has another name */
  sets?: string
  /** the value that the setting in `sets` gets, if not that of the command */
  as?: string
  /** the setting that goes off when this one goes on */
  ousts?: string
  /** the app can read it, but not command it */
  readOnly?: boolean
  /** what is told of it only while a unit is set in some way */
  now?(settings: Settings): Partial<ActionItem> | undefined
}

/** Whether units of a type can be told this. */
export const has = ({ not, only }: Ability, type: string) => !not?.includes(type) && (!only || only.includes(type))

/** Whether a unit can be told this. */
export const knows = ({ family, type }: Pick<Unit, 'family' | 'type'>, name: string) => {
  const ability = family.abilities[name]
  return !!ability && [type.code, type.also].some((code) => code !== undefined && has(ability, code))
}

/** What a unit is set to. The measured values follow from it with time. */
export type Settings = Record<string, string>

export interface Unit {
  family: Family
  nid: string
  siteId: string
  name: string
  number: string
  /** `also`: another code by which `abilities` know it */
  type: { code: string; also?: string; name: string; cn?: string; picture: string }
  groupId: number
  systemId: string
  settings: Settings
  /** when the settings last changed, and how warm its room or water was then */
  since: number
  from: number
  offline: boolean
  wear: Wear
  vip: boolean
  /** its room needs cooling day and night */
  always?: boolean
  /** the picture somebody chose for it */
  picture?: string
  /** its name and number as a search compares them */
  words?: string
}

export interface Group {
  /** each sort of machine has groups of its own; those of heat pumps are called partitions */
  family: FamilyId
  id: number
  parentId: number
  level: number
  name: string
  /** floor space in m² */
  area?: string
}

export interface Building {
  site: Site
  /** the sort of machine that is meant when none is named */
  main: FamilyId
  /** when it was made, at the first call about its project */
  since: number
  units: Map<string, Unit>
  groups: Map<number, Group>
  /** units that work together; the outdoor unit that they share is seen only in faults */
  systems: { nid: string; name: string; outdoor?: Unit }[]
  /** the newest id that a group was given */
  lastGroup?: number
}

/** A project: a building site of a company. */
export interface Site extends ProjectRow {
  tenantId: string
  kind: KindId
  centre: string
  /** hours from UTC */
  zone: number
  /** how many machines of each sort stand in it at first */
  holds: Partial<Record<FamilyId, number>>
  /** its electricity accounts in the virtual power plant: 0 until it signs, none where that is not offered */
  accounts?: number
  /** on the caller's own copy: the only devices that they reach */
  only?: ReadonlySet<string>
}

/** Why a machine that was told something does not do it. */
export interface Refusal {
  /**
   * `state`: a fault, a lock, the line, which may change at any time; `mode`: it works, but not in the mode that it is
   * in; `type`: machines of its type never do this
   */
  because: 'state' | 'mode' | 'type'
  words: Words
  /** a lock that leaves other values: a schedule, which nobody watches, is carried out with one of these */
  yields?: boolean
}

/** A sort of machine: everything in which it differs from the others. */
export interface Family {
  id: FamilyId
  /** in the order in which they are offered */
  abilities: Readonly<Record<string, Ability>>
  /** the values of `scene` with which the app may ask for the abilities */
  scenes: readonly string[]
  faults: readonly FaultKind[]
  /** what a unit takes while it runs, in kW */
  power(unit: Unit): number
  /** why a unit that is online does not carry out a command now */
  held?(unit: Unit, controls: readonly ControlItem[]): Refusal | undefined
  /** what a command does besides changing settings */
  obeyed?(unit: Unit, controls: readonly ControlItem[], time: number): void
  /** the machines that do as this one is told */
  followers?(unit: Unit): readonly Unit[]
  /** ms before a unit answers a command; a second without it */
  answersIn?: number
  /** under which code statistics count the units that are off; "3" without it */
  offCode?: string
  /** kWh that a unit takes on a usual day */
  usual: number
  /** the temperature that its room or its water goes to by itself */
  aim(unit: Unit): number
  /** puts so many of them into a new building */
  fill(building: Building, many: number): void
}

/** Filled by `addFamily`, which the module of each family calls. */
export const families = new Map<FamilyId, Family>()
export const addFamily = (family: Family) => void families.set(family.id, family)

/** What a project of a kind is mainly about: whoever names no sort of machine means this one. */
export const mainFamily: Readonly<Record<KindId, FamilyId>> = {
  zef: 'indoor',
  zir: 'indoor',
  heatPump: 'commercialHeatPump',
  fengjipanguan: 'AC_FCU',
  water: 'chiller',
  'air-compressor': 'airCompressor',
  lift: 'elevator',
}
