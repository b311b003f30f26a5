/*
 * Converts between a stored command and the four values that a simple page holds, and lists the
 * options for three of them. `simpleValues` fills gaps from `DEFAULTS`, whose order of keys is
 * also the order of the commands that `simpleCommand` returns.
 */
import type { ControlItem } from '@/api/calls/control'
import type { Option } from '@/features/control/spec'
import { t, type TextKey } from '@/locale'

/** A command of these four values, for pages that offer no others. */
const DEFAULTS = { onOff: '1', runMode: '2', tempSetting: '26', fan7SpeedSetting: '8' }
type Name = keyof typeof DEFAULTS
export type SimpleValues = Record<Name, string>

/** The values of a stored command. One that switches off has no others: they begin with their defaults. */
export function simpleValues(commands: readonly ControlItem[]): SimpleValues {
  // If a name occurs twice, the later command wins.
  const given = Object.fromEntries(commands.map(({ name, value }) => [name, String(value)]))
  if (given.onOff === '0') return { ...DEFAULTS, onOff: '0' }
  const names = Object.keys(DEFAULTS) as Name[]
  // With `||` an empty string takes the default too, while the string '0' is kept.
  return Object.fromEntries(names.map((name) => [name, given[name] || DEFAULTS[name]])) as SimpleValues
}

export function simpleCommand(values: SimpleValues): ControlItem[] {
  const { onOff, runMode } = values
  // Mode '1' goes without a temperature and mode '6' without a fan speed.
  const unused = runMode === '1' ? 'tempSetting' : runMode === '6' ? 'fan7SpeedSetting' : undefined
  // Unless `onOff` is '1', only the power itself passes the filter.
  return (Object.keys(DEFAULTS) as Name[])
    .filter((name) => name === 'onOff' || (onOff === '1' && name !== unused))
    .map((name) => ({ name, value: values[name] }))
}

/**
 * Pairs in lists keep the order for display: an object would sort such keys by number and put mode
 * '1' first.
 */
const WORDS: Record<'onOff' | 'runMode' | 'fan7SpeedSetting', readonly [value: string, word: TextKey][]> = {
  onOff: [
    ['1', 'page.task.detail.on'],
    ['0', 'page.task.detail.off'],
  ],
  runMode: [
    ['2', 'page.task.detail.cool'],
    ['3', 'page.task.detail.heat'],
    ['6', 'page.task.detail.dry'],
    ['1', 'page.task.detail.wind'],
  ],
  fan7SpeedSetting: [
    ...['1', '2', '3', '4', '5', '6', '7'].map(
      (value) => [value, `page.task.detail.speed${value}` as TextKey] as const,
    ),
    ['8', 'page.task.detail.auto'],
  ] as [string, TextKey][],
}
/**
 * Beginnings of glyph names; the value completes them, as in 'control-runMode2'.
 */
const GLYPHS = { onOff: 'batch-onOff', runMode: 'control-runMode', fan7SpeedSetting: 'control-fan7SpeedSetting' }

export const simpleOptions = (name: keyof typeof WORDS): Option[] =>
  WORDS[name].map(([value, word]) => ({ value, label: t(word), glyph: GLYPHS[name] + value }))
