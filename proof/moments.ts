import type { ControlItem } from '@/api/calls/control'
import type { Task } from '../cloud/building/commands'
import type { Building, Unit } from '../cloud/model/machines'
import type { Dice } from './dice'
import type { Change } from './picture'
import type { Meant } from './reading/meanings'

/** One sequence: where it happens, and what decides. */
export interface World {
  building: Building
  dice: Dice
  /** a line of the story that is told if something is wrong */
  tell(line: string): void
}

/** Somebody, or something, that acts when its turn comes. */
export interface Actor {
  act(): void | Promise<void>
}

/** What the cloud was told. */
export interface Command {
  nids: readonly string[]
  controls: readonly ControlItem[]
  /** the tap that it comes from */
  meant?: Meant
  /** what the cloud makes of it */
  task?: Task
}

/** The moments of a sequence at which something can turn out to be wrong. A judge takes those that it needs. */
export interface Judge {
  /** a tap may command this */
  tapped?(meant: Meant): void
  /** nothing that was tapped is on its way any more */
  quiet?(): void
  /** the cloud hears a command; gives what is wrong with it */
  heard?(command: Command): string | undefined
  /** the cloud has taken a command: it has a task now */
  taken?(command: Command): void
  /** a machine has been set anew; gives what is wrong with it */
  changed?(unit: Unit): string | undefined
  /** others have changed machines */
  meddled?(changes: readonly Change[]): void
  /** all is over and every machine has answered; gives what is wrong then */
  over?(): string | undefined
}
