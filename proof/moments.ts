import type { ControlItem } from '@/api/calls/control'
import type { Task } from '../cloud/building/commands'
import type { Building, Unit } from '../cloud/model/machines'
import type { Dice } from './dice'
import type { Change } from './picture'
import type { Meant } from './reading/meant'

/** What all actors of one sequence share. */
export interface World {
  building: Building
  dice: Dice
  /** adds a line to the story, which is printed if something is wrong */
  tell(line: string): void
}

/** Somebody, or something, that acts when its turn comes. */
export interface Actor {
  act(): void | Promise<void>
}

/** An actor who makes one schedule or shortcut, and then is done. */
export interface Maker extends Actor {
  isDone(): boolean
}

/** A command that has reached the cloud. */
export interface Command {
  nids: readonly string[]
  controls: readonly ControlItem[]
  /** the tap that it comes from */
  meant?: Meant
  /** the task that the cloud has made of it */
  task?: Task
}

/** What a schedule or a shortcut will do, as the screen showed it to whoever saved it. */
export interface Plan {
  name: string
  /** it is run at once, and that call may get lost */
  byHand?: boolean
  commands: readonly { nids: readonly string[]; shown: readonly ControlItem[] }[]
}

/** What a tap has changed on the page of one unit or of several, by the names of commands. */
export interface Touch {
  name: string
  /** the unit, if it is one */
  nid?: string
  before: ReadonlyMap<string, string>
  after: ReadonlyMap<string, string>
}

/** What was asked before something happens to units, and which of them the list beneath it has. */
export interface Asked {
  text: string
  here: ReadonlySet<string>
}

/** What is asked before chosen machines are switched, and what their cards say. */
export interface Question {
  text: string
  on: boolean
  /** how many of them are on standby */
  waiting: number
  /** the names of machines that do as these do */
  followers: readonly string[]
}

/** The moments of a sequence at which something can turn out to be wrong. A judge takes those that it needs. */
export interface Judge {
  /** a tap may command this */
  tapped?(meant: Meant): void
  /** a value was tapped; gives what is wrong with the values beside it */
  set?(touch: Touch): string | undefined
  /** nothing that was tapped is on its way any more */
  quiet?(): void
  /** the cloud hears a command; gives what is wrong with it */
  heard?(command: Command): string | undefined
  /** units are to get other names or another place; gives what is wrong with it */
  ordered?(order: { nids: readonly string[]; wrong: string | undefined; asked: Asked }): string | undefined
  /** the cloud has taken a command: it has a task now */
  taken?(command: Command): void
  /** the settings of a machine have changed; gives what is wrong with it */
  changed?(unit: Unit): string | undefined
  /** a schedule or a shortcut was saved */
  planned?(plan: Plan): void
  /** a tick in a tree of groups: how many units it has taken or let go, and how many it names; gives what is wrong */
  picked?(tick: { units: number; named: number }): string | undefined
  /** chosen units have dropped out by themselves, and the page says so or not; gives what is wrong */
  dropped?(drop: { units: number; said: boolean }): string | undefined
  /** a question has come before many machines are switched; gives what it does not say */
  questioned?(question: Question): string | undefined
  /** something has happened to a machine, and has changed these settings */
  meddled?(changes: readonly Change[], nid: string): void
  /** all is over and every machine has answered; gives what is wrong then */
  over?(): string | undefined
}
