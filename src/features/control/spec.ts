import type { ActionItem } from '@/api/calls/control'
import type { Right } from '@/config/rights'
import type { TextKey } from '@/locale'

/** One unit is commanded with its present values; many units, shortcuts and schedules begin with set ones. */
export type Scene = 'single' | 'batch' | 'quick' | 'schedule'
export type Section = 'normal' | 'lock' | 'eco'
export type Values = Readonly<Record<string, string>>

/** Left alone, and never sent. */
export const UNSET = 'unset'
export const isSet = (value: string | undefined): value is string =>
  value !== undefined && value !== UNSET && value !== ''
/** A command begins with the value that the cloud lists. */
export const LISTED = undefined

/** How a value is drawn: a glyph, or one step of a scale, a bar that grows with them. */
export interface Sign {
  glyph?: string
  step?: boolean
}
export interface Option extends Sign {
  value: string
  label: string
}

/** One thing that a command sets, as it is shown beside others. */
export interface Chip {
  text: string
  glyph: string
  look?: 'cool' | 'heat' | 'wind' | 'dry' | 'auto'
}

/** A command that was given, with the cloud's words for it and for its value. */
export interface Given {
  value: string
  word: string
  title: string
  unit: string
  /** all that was commanded with it */
  beside: Values
}
/** What the log says of it; nothing if another command tells it, or there is nothing to tell. */
export type Story = (given: Given) => string | { text: string; glyph?: string }

interface Row {
  title: TextKey
  tip?: TextKey
  /** What shortcuts and schedules begin with, and many units once it is taken into their command. */
  usual: string | typeof LISTED
  /** who may give it; in shortcuts and schedules everybody may */
  needs?: Right
  /** stands inside another box, and counts only while that one has one of these values */
  inside?: { box: string; while: readonly string[] }
  /** many units: has no switch of its own, because the box around it has one */
  plain?: boolean
  log: Story
}
/** A figure to set on its scale. */
interface Figure {
  look: 'figure'
  unit: string
  /** after the point, as cards tell it */
  digits?: number
  /** a lowest one: what lies above it is marked */
  reverse?: boolean
  columns?: undefined
}
/** Tiles to choose from. */
interface Tiles<U> {
  look: 'options' | 'power'
  /** tiles in a row; by default as many as there are, up to five */
  columns?: number
  /** the app's own words for values; the others are called as the cloud calls them, without what is `spare` */
  words?: Readonly<Record<string, TextKey>>
  spare?: string
  sign(value: string, unit: U | undefined): Sign | undefined
  unit?: undefined
  digits?: undefined
  reverse?: undefined
}
/** Open or closed, and may hold tiles. */
type Lock<U> = { look: 'lock' } & Partial<Omit<Tiles<U>, 'look'>>

/** Schedules tell what of a command; they set nothing but these. */
interface Usual {
  section: 'normal'
  chip(value: string): Chip | undefined
}
interface Special {
  section: 'lock' | 'eco'
}

/** All that is to be known of one thing that a kind of equipment can be told. */
export type Command<U = unknown> = Row & (Figure | Tiles<U> | Lock<U>) & (Usual | Special)
/** By name, in the order in which they stand on the page and are sent. */
export type Commands<U = unknown> = Readonly<Record<string, Command<U>>>
export type Box = Command<never> & { name: string }

/** Those of many units that have what a command needs. */
export interface Capable {
  /** "{xx} units can …" */
  count: TextKey
  title: TextKey
  units: readonly { nid?: string; name?: string }[]
}

/** What a kind of equipment can be told to do, and what its commands have to do with each other. */
export interface CommandSpec<U> {
  load(where: { nid?: string; scene: Scene; units: readonly U[] }): Promise<ActionItem[]>
  /** whatever else the cloud lists is known, and never told */
  commands: Commands<U>
  /** "off" of the power: everything else waits */
  power: string
  /** what many units have, as far as it is the same; without it nothing is shown of how they are */
  common?(units: readonly U[]): Values
  /** the modes in which many units are: a figure that is told without one has to fit them all */
  modes?(units: readonly U[]): readonly string[]
  /** a mode is never told without a figure that hangs on it */
  pairs?: boolean
  /** what is told with every command, since these units only seem to have it */
  renews?(units: readonly U[]): readonly string[]
  /** commands that make no sense beside the present values, or that a single unit cannot be given now */
  barred?(values: Values, scene: Scene, unit?: U): readonly string[]
  /** what a choice sets besides: a lock takes its opposite off, a mode chooses the speed of the fan */
  along?(name: string, value: string, items: Items): Readonly<Record<string, string>>
  /** commands that are not offered at all; `allowed` tells which values the others leave to one */
  hidden?(values: Values, scene: Scene, allowed: (name: string) => ReadonlySet<string> | undefined): readonly string[]
  /** a second reading beside a figure, such as the temperature of the room */
  reading?(name: string, unit: U): string | undefined
  /** none of these units takes the value */
  lacks?(name: string, value: string, units: readonly U[]): boolean
  /** what is to be known of a command for these units */
  note?(name: string, units: readonly U[], values: Values): string | undefined
  /** for commands that only some of many units can carry out */
  capable?(name: string, units: readonly U[]): Capable | undefined
  /** the range that a lock of the unit leaves */
  lockedRange?(name: string, values: Values, items: Items): { min?: number; max?: number } | undefined
}

export interface Item extends ActionItem {
  options: readonly Option[]
  /** the value that the unit had when it was loaded */
  origin: string
  /** what a command to others begins with */
  usual: string
}
export type Items = Readonly<Record<string, Item>>
