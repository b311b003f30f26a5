import type { ActionItem } from '../../src/api/calls/control'
import type { KindId } from '../../src/config/kinds'
import type { Building, Unit } from './units'
import type { FaultKind } from './wear'

/** The sorts of machine, as calls name them. */
export type FamilyId = 'indoor' | 'AC_FCU' | 'commercialHeatPump' | 'elevator' | 'chiller' | 'airCompressor'

export type Labelled = readonly (readonly [val: string, en: string, cn: string])[]

/** One thing that a machine can be told. */
export interface Ability {
  title: readonly [en: string, cn: string]
  /** the values that it takes; without them it is a figure within `more.limit` */
  labels?: Labelled
  more?: Partial<ActionItem>
  /** types of unit that lack it */
  not?: readonly string[]
  /** the only types that have it */
  only?: readonly string[]
  /** the setting that it changes, if that has another name */
  sets?: string
}

/** A sort of machine: everything in which it differs from the others. */
export interface Family {
  id: FamilyId
  /** in the order in which they are offered */
  abilities: Readonly<Record<string, Ability>>
  /** for which uses the abilities are asked */
  scenes: readonly string[]
  faults: readonly FaultKind[]
  /** what a unit takes while it runs, in kW */
  power(unit: Unit): number
  /** kWh that a unit takes on a usual day */
  usual: number
  /** the temperature that its room or its water goes to by itself */
  aim(unit: Unit): number
  /** puts so many of them into a new building */
  fill(building: Building, many: number): void
}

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
