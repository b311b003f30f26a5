import type { Machine } from '../building/chiller'
import type { Labelled, Words } from '../model/machines'
import type { State } from './course'

export type Values = Partial<Record<string, number | string>>

export interface Gauge {
  key: string
  /** its English title, which names it in all calls */
  en: string
  cn: string
  unit?: string
  groups: readonly string[]
  /** words for the values; without them it is a figure */
  labels?: Labelled
  digits?: number
}

/** What a sort of machine measures. */
export interface Panel {
  gauges: readonly Gauge[]
  /** those that a card shows with words, and those that the detail shows as tiles */
  up: readonly string[]
  down: readonly string[]
  /** the gauge that shows how much it gives for its power */
  efficiency: string
  /** names of the part that gives off the heat, and of the one that cools or dries */
  parts: readonly [Words, Words]
  read(machine: Machine, state: State): Values
}

/** Groups of gauges in their order. "101" marks lamps, which only tell whether something is at fault. */
export const GROUPS: Readonly<Record<string, readonly [...Words, val?: string]>> = {
  unit: ['Unit', '机组'],
  water: ['Water', '水路'],
  air: ['Compressed air', '压缩空气'],
  evaporator: ['Evaporator', '蒸发器'],
  condenser: ['Condenser', '冷凝器'],
  compressor: ['Compressor', '压缩机'],
  alarm: ['Alarms', '报警状态', '101'],
}

type Row = readonly [
  key: string,
  cn: string,
  unit: string,
  groups: string,
  more?: Partial<Pick<Gauge, 'labels' | 'digits' | 'en'>>,
]
export const gauges = (rows: readonly Row[]): Gauge[] =>
  rows.map(([key, cn, unit, groups, more]) => ({
    key,
    en: key,
    cn,
    unit: unit || undefined,
    groups: groups.split(' '),
    ...more,
  }))

const FINE: Labelled = [
  ['0', 'Normal', '正常'],
  ['1', 'Fault', '故障'],
]
const alarmKey = (name: string) => name.toLowerCase().replaceAll(' ', '_')
/** One lamp for each fault that a machine can have. */
export const lamps = ({ faults }: Machine['family']): Gauge[] =>
  faults.map(({ name, cn }) => ({ key: alarmKey(name), en: name, cn, groups: ['alarm'], labels: FINE }))
export const litLamps = ({ family }: Machine, { fault }: State): Values =>
  Object.fromEntries(family.faults.map(({ name, code }) => [alarmKey(name), code === fault?.code ? 1 : 0]))

export const rounded = (value: number, digits = 1) => Math.round(value * 10 ** digits) / 10 ** digits
