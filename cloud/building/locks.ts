import type { ControlItem } from '../../src/api/calls/control'
import { knows, type Refusal, type Settings, type Unit, type Words } from '../model/machines'
import { settingsBy } from './units'

interface Lock {
  name: string
  /** for each value of the lock the only value that it allows */
  lockSetMapping: Readonly<Record<string, string | undefined>>
}

/** A lock on cooling ("2") also allows to move ("1") and to dry ("6") the air. */
const COOLING: readonly string[] = ['2', '1', '6']

/** The only value of a setting that the locks of a unit allow; nothing if it is not locked. */
function heldAt(unit: Unit, name: string, settings: Settings): string | undefined {
  const { more, now } = unit.family.abilities[name]!
  const { lockConfig } = { ...more, ...now?.(settings) }
  if (!lockConfig || !knows(unit, name)) return undefined
  return (JSON.parse(lockConfig) as Lock[])
    .map((lock) => lock.lockSetMapping[settings[lock.name]!])
    .find((value) => value !== undefined)
}

/** The only allowed value, if the locks of a unit forbid this one. */
export function barredBy(unit: Unit, name: string, value: string, settings: Settings): string | undefined {
  const only = heldAt(unit, name, settings)
  const keeps = only === value || (name === 'runMode' && only === '2' && COOLING.includes(value))
  return keeps ? undefined : only
}

/** The temperatures that locks leave to a mode. */
export const lockedRange = (settings: Settings): readonly [min: number, max: number] => [
  settings.runMode === '2' && settings.isLockCoolingTempLower === '1'
    ? Number(settings.lockCoolingTempLowerLimit)
    : -Infinity,
  settings.runMode === '3' && settings.isLockHeatingTempUpper === '1'
    ? Number(settings.lockHeatingTempUpperLimit)
    : Infinity,
]

/** The locks that a command would break. Those that the command itself sets or lifts count as changed already. */
function* broken(unit: Unit, controls: readonly ControlItem[]): Generator<{ name: string; words: Words }> {
  const after = { ...unit.settings, ...settingsBy(unit, controls) }
  for (const { name, value } of controls) {
    const only = barredBy(unit, name, String(value), after)
    if (only !== undefined) {
      const { title, labels = [] } = unit.family.abilities[name]!
      const [, en, cn] = labels.find(([one]) => one === only) ?? [only, only, only]
      yield { name, words: [`${title[0]} is locked at ${en}`, `${title[1]}已锁定为${cn}`] }
    }
    if (name !== 'tempSetting') continue
    const [min, max] = lockedRange(after)
    if (Number(value) < min)
      yield { name, words: [`The lowest cooling temperature is locked at ${min}℃`, `制冷温度下限已锁定为${min}℃`] }
    if (Number(value) > max)
      yield { name, words: [`The highest heating temperature is locked at ${max}℃`, `制热温度上限已锁定为${max}℃`] }
  }
}
/** Why locks forbid a command, if they do. One on the power never yields: it means on or off, and nothing between. */
export function brokenLock(unit: Unit, controls: readonly ControlItem[]): Refusal | undefined {
  const all = [...broken(unit, controls)]
  const first = all.find(({ name }) => name === 'onOff') ?? all[0]
  return first && { because: 'state', words: first.words, yields: first.name !== 'onOff' }
}

/** What a lock forces a unit takes at once, and a mode brings the temperature into its range. */
export function keepToLocks(
  unit: Unit,
  names: readonly string[],
  ranges: Readonly<Record<string, readonly [min: number, max: number]>>,
) {
  const { settings, family } = unit
  for (const name of names) {
    const setting = family.abilities[name]!.sets ?? name
    settings[setting] = barredBy(unit, name, settings[setting]!, settings) ?? settings[setting]!
  }
  const [lowest, highest] = ranges[settings.runMode!] ?? [-Infinity, Infinity]
  const [min, max] = lockedRange(settings)
  settings.tempSetting = String(Math.min(highest, max, Math.max(lowest, min, Number(settings.tempSetting))))
}
