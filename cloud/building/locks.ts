import type { ControlItem } from '../../src/api/calls/control'
import { has, type Words, type Settings, type Unit } from '../model/machines'
import { settingsBy } from './units'

interface Lock {
  name: string
  /** from the values of the lock to what it holds fast */
  lockSetMapping: Readonly<Record<string, string | undefined>>
}

/** Air that is only moved or dried keeps to a lock on cooling. */
const COOLING: readonly string[] = ['2', '1', '6']

/** The value to which the locks of a unit hold a command. */
function heldAt({ family, type }: Unit, name: string, settings: Settings): string | undefined {
  const ability = family.abilities[name]
  if (!ability?.more?.lockConfig || !has(ability, type.code)) return undefined
  return (JSON.parse(ability.more.lockConfig) as Lock[])
    .map((lock) => lock.lockSetMapping[settings[lock.name]!])
    .find((value) => value !== undefined)
}

/** The value that the locks of a unit ask for instead of this one. */
export function barredBy(unit: Unit, name: string, value: string, settings: Settings): string | undefined {
  const only = heldAt(unit, name, settings)
  const keeps = only === value || (name === 'runMode' && only === '2' && COOLING.includes(value))
  return keeps ? undefined : only
}

/** The speed of the fan is locked by two settings. Dry air chooses the speed itself. */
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

/** The lock that a command would break. What it locks or unlocks itself counts already. */
export function brokenLock(unit: Unit, controls: readonly ControlItem[]): Words | undefined {
  const after = { ...unit.settings, ...settingsBy(unit, controls) }
  for (const { name, value } of controls) {
    const other = name === 'fan7SpeedSetting' && otherSpeed(String(value), after)
    if (other || barredBy(unit, name, String(value), after) !== undefined) {
      const [en, cn] = unit.family.abilities[name]!.title
      return [`Locked on this unit: ${en}`, `${cn}已锁定`]
    }
    if (name !== 'tempSetting') continue
    const [min, max] = lockedRange(after)
    if (Number(value) < min)
      return [`The lowest cooling temperature is locked at ${min}℃`, `制冷温度下限已锁定为${min}℃`]
    if (Number(value) > max)
      return [`The highest heating temperature is locked at ${max}℃`, `制热温度上限已锁定为${max}℃`]
  }
  return undefined
}
