import type { ActionItem, ControlItem } from '@/api/calls/control'
import type { Right } from '@/config/rights'
import type { TextKey } from '@/locale'

/** What a command is made for: a single unit, many units ("batch"), a shortcut ("quick") or a schedule. */
export type Scene = 'single' | 'batch' | 'quick' | 'schedule'
export type Section = 'normal' | 'lock' | 'eco'
export type Values = Readonly<Record<string, string>>

/** The value of a command that is left out and not sent. */
export const UNSET = 'unset'
export const isSet = (value: string | undefined): value is string =>
  value !== undefined && value !== UNSET && value !== ''
/** For `usual`: the command begins with the value that the cloud lists. */
export const LISTED = undefined

/** How a value is drawn: as a glyph or, with `step`, as a bar that is fuller for each further option. */
export interface Sign {
  glyph?: string
  step?: boolean
}
export interface Option extends Sign {
  value: string
  label: string
}

/** A value that a command sets, in the summary of a schedule. */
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
  /** the values of all commands that were sent with it */
  beside: Values
}
/** The line for a command in the log; empty if the line of another one covers it, or if there is nothing to tell. */
export type Story = (given: Given) => string | { text: string; glyph?: string }

interface Row {
  title: TextKey
  tip?: TextKey
  /**
   * The value that it begins with in shortcuts, in schedules and, once somebody adds it, in a command to many units.
   * With `UNSET` it is in none of them until somebody adds it, and then begins with its first value other than "0" or
   * in the middle of its scale.
   */
  usual: string | typeof LISTED
  /** its values are a scale: whoever adds it begins in the middle */
  scale?: boolean
  /** the right to give it, which shortcuts and schedules do not need */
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
  /** a lower limit: the scale is filled above the value, not below it */
  reverse?: boolean
  /** the command that chooses the mode for which it is set */
  mode?: string
  columns?: undefined
  words?: undefined
}
/** Tiles to choose from. */
interface Tiles<U> {
  look: 'options' | 'power'
  /** tiles in a row; by default as many as there are, up to five */
  columns?: number
  /** the app's own names for values; the others have the cloud's names, without the text in `spare` */
  words?: Readonly<Record<string, TextKey>>
  spare?: string
  sign(value: string, unit: U | undefined): Sign | undefined
  unit?: undefined
  mode?: undefined
  reverse?: undefined
}
/** A lock, with tiles where there are several ways to lock. */
type Lock<U> = { look: 'lock'; mode?: string } & Partial<Omit<Tiles<U>, 'look' | 'mode'>>

/** An ordinary command: schedules set only these. */
interface Usual {
  section: 'normal'
  /** what the summary of a schedule and the page of a shortcut show for a value */
  chip(value: string): Chip | undefined
}
interface Special {
  section: 'lock' | 'eco'
}

/** One command of a kind of equipment: how it is set, shown and logged. */
export type Command<U = unknown> = Row & (Figure | Tiles<U> | Lock<U>) & (Usual | Special)
/** By name, in the order in which they stand on the page and are sent. */
export type Commands<U = unknown> = Readonly<Record<string, Command<U>>>
export type Box = Command<never> & { name: string }

/** Those of the chosen units that can carry out a command. */
export interface Capable {
  /** "{xx} units can …" */
  count: TextKey
  title: TextKey
  units: readonly { nid?: string; name?: string }[]
}

/** The commands of a kind of equipment, and how they depend on each other. */
export interface CommandSpec<U> {
  load(where: { nid?: string; scene: Scene; units: readonly U[] }): Promise<ActionItem[]>
  /** other commands that the cloud lists are never sent */
  commands: Commands<U>
  /** the command that switches on and off; with "off" nothing else is sent */
  power: string
  /** the present values that many units have in common; without it none are shown */
  common?(units: readonly U[]): Values
  /** the present modes of many units: a temperature that is sent without a mode has to suit them all */
  modes?(units: readonly U[]): readonly string[]
  /** a mode is always sent with the temperature that depends on it */
  pairs?: boolean
  /** commands that are sent with every other one, since these units only seem to have the value that they show */
  renews?(units: readonly U[]): readonly string[]
  /**
   * Commands that cannot be given now, because of the values beside them or because none of these units would obey.
   * They stay on the page, but cannot be set. Take this, and not `hidden`, for what works in some modes only: look at
   * the mode in `values` and, while none is set, at those of the units. Nobody knows the modes in which a schedule
   * will meet its units.
   */
  barred?(values: Values, scene: Scene, units: readonly U[]): readonly string[]
  /** values that change along with this one: a lock takes its opposite away, a mode sets the fan speed */
  along?(name: string, value: string, items: Items): Readonly<Record<string, string>>
  /** commands that are not offered at all; `allowed` tells which values the others leave to one */
  hidden?(values: Values, scene: Scene, allowed: (name: string) => ReadonlySet<string> | undefined): readonly string[]
  /** a measured value beside a figure, such as the temperature of the room */
  reading?(name: string, unit: U): string | undefined
  /** whether none of these units can have this value */
  lacks?(name: string, value: string, units: readonly U[]): boolean
  /** a remark under a command for these units */
  note?(name: string, units: readonly U[], values: Values): string | undefined
  /** what a command changes besides, in words: somebody has to agree before many units are told */
  effects?(controls: readonly ControlItem[], units: readonly U[]): readonly string[]
  /** for commands that only some of many units can carry out */
  capable?(name: string, units: readonly U[]): Capable | undefined
  /** the range that a lock of the unit leaves */
  lockedRange?(name: string, values: Values, items: Items): { min?: number; max?: number } | undefined
}

export interface Item extends ActionItem {
  options: readonly Option[]
  /** the value that the unit had when it was loaded */
  origin: string
  /** the value that it begins with when it is added to a command */
  usual: string
}
export type Items = Readonly<Record<string, Item>>
