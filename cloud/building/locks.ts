import type { ControlItem } from '../../src/api/calls/control'
import { has, type Refusal, type Settings, type Unit } from '../model/machines'
import { settingsBy } from './units'

interface Lock {
  name: string
  /** for each value of the lock the only value that it allows */
  lockSetMapping: Readonly<Record<string, string | undefined>>
}

/** A lock on cooling ("2") also allows to move ("1") and to dry ("6") the air. */
const COOLING: readonly string[] = ['2', '1', '6']

/** The only value of a setting that the locks of a unit allow; nothing if it is not locked. */
function heldAt({ family, type }: Unit, name: string, settings: Settings): string | undefined {
  const ability = family.abilities[name]
  if (!ability?.more?.lockConfig || !has(ability, type.code)) return undefined
  return (JSON.parse(ability.more.lockConfig) as Lock[])
    .map((lock) => lock.lockSetMapping[settings[lock.name]!])
    .find((value) => value !== undefined)
}

/** The only allowed value, if the locks of a unit forbid this one. */
export function barredBy(unit: Unit, name: string, value: string, settings: Settings): string | undefined {
  const only = heldAt(unit, name, settings)
  const keeps = only === value || (name === 'runMode' && only === '2' && COOLING.includes(value))
  return keeps ? undefined : only
}

/** Two settings lock the fan: whether it is locked, and to which speed. While drying it has no speed to choose. */
const otherSpeed = (value: string, { lockFanSpeed, lockFan7Speed, runMode }: Settings) =>
  lockFanSpeed === '1' && lockFan7Speed !== value && runMode !== '6'

/** The temperatures that locks leave to a mode. */
export const lockedRange = (settings: Settings): readonly [min: number, max: number] => [
  settings.runMode === '2' && settings.isLockCoolingTempLower === '1'
    ? Number(settings.lockCoolingTempLowerLimit)
    : -Infinity,
  settings.runMode === '3' && settings.isLockHeatingTempUpper === '1'
    ? Number(settings.lockHeatingTempUpperLimit)
    : Infinity,
]

const locked = (...words: Refusal['words']): Refusal => ({ because: 'state', words })

/** The lock that a command would break. Locks that the command itself sets or lifts count as changed already. */
export function brokenLock(unit: Unit, controls: readonly ControlItem[]): Refusal | undefined {
  const after = { ...unit.settings, ...settingsBy(unit, controls) }
  for (const { name, value } of controls) {
    const other = name === 'fan7SpeedSetting' && otherSpeed(String(value), after)
    if (other || barredBy(unit, name, String(value), after) !== undefined) {
      const [en, cn] = unit.family.abilities[name]!.title
      return locked(`Locked on this unit: ${en}`, `${cn}已锁定`)
    }
    if (name !== 'tempSetting') continue
    const [min, max] = lockedRange(after)
    if (Number(value) < min)
      return locked(`The lowest cooling temperature is locked at ${min}℃`, `制冷温度下限已锁定为${min}℃`)
    if (Number(value) > max)
      return locked(`The highest heating temperature is locked at ${max}℃`, `制热温度上限已锁定为${max}℃`)
  }
  return undefined
}
