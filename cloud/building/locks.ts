import type { ControlItem } from '../../src/api/calls/control'
import { has, type Words } from './family'
import { settingsBy, type Settings, type Unit } from './units'

interface Lock {
  name: string
  /** from the values of the lock to what it holds fast */
  lockSetMapping: Readonly<Record<string, string | undefined>>
}

/** The only value that the locks of a unit leave to a command. */
export function heldAt({ family, type }: Unit, name: string, settings: Settings): string | undefined {
  const ability = family.abilities[name]
  if (!ability?.more?.lockConfig || !has(ability, type.code)) return undefined
  return (JSON.parse(ability.more.lockConfig) as Lock[])
    .map((lock) => lock.lockSetMapping[settings[lock.name]!])
    .find((value) => value !== undefined)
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

/** The lock that a command would break. What it locks or unlocks itself counts already. */
export function brokenLock(unit: Unit, controls: readonly ControlItem[]): Words | undefined {
  const after = { ...unit.settings, ...settingsBy(unit, controls) }
  for (const { name, value } of controls) {
    const only = heldAt(unit, name, after)
    if (only !== undefined && only !== String(value)) {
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
