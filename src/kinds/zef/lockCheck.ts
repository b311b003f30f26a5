import type { IndoorUnitDetail } from '@/api/calls/devices'
import type { Items, Values } from '@/features/control/spec'
import { t, type TextKey } from '@/locale'
import { join } from '@/utils/words'
import { degrees } from '@/utils/figures'
import { modesLeft } from './rows'

type Unit = Pick<IndoorUnitDetail, 'modelId' | 'indoorType' | 'vrfIndoorTypeName'>
type Words = Readonly<Record<string, TextKey>>

const MODES: Words = { 1: 'page.task.detail.wind', 2: 'page.task.detail.cool', 3: 'page.task.detail.heat' }
const GRADES: Words = {
  1: 'page.device.detail.lowSpeed',
  4: 'page.device.detail.middleSpeed',
  7: 'page.device.detail.highSpeed',
  14: 'page.task.detail.speedAuto',
}
const THREE: Words = {
  2: 'page.device.detail.lowSpeed',
  3: 'page.device.detail.middleSpeed',
  4: 'page.device.detail.highSpeed',
  14: 'page.task.detail.speedAuto',
}
const seven = (lock: string): TextKey =>
  lock === '14' ? 'page.task.detail.auto' : (`page.task.detail.speed${lock}` as TextKey)

/** The name of the speed that the fan is locked to, if another one is set. Units number their speeds in three ways. */
function lockedSpeed(lock: string, speed: string, unit: Unit, items: Items): TextKey | undefined {
  if (items.fan7SpeedSetting?.options.some(({ value }) => value === '6')) {
    const same = lock === speed || (lock === '14' && speed === '8')
    return same ? undefined : seven(lock)
  }
  if (unit.indoorType === '13' || unit.vrfIndoorTypeName === 'AHUkit')
    return (speed === '128' ? '14' : speed) === lock ? undefined : GRADES[lock]
  return (speed === '5' ? '4' : speed) === lock ? undefined : THREE[lock]
}

/**
 * Why the locks of a unit forbid what it is to be told, in words for the user; nothing if they allow it. They are compared
 * as the unit had them when it was loaded: a lock that was taken off here but not sent still holds.
 */
export function lockRefusal(unit: Unit, items: Items, values: Values, told: readonly string[]): string | undefined {
  const tells = (...names: string[]) => names.some((name) => told.includes(name))
  const lock = (name: string) => items[name]?.origin ?? ''
  const { onOff, runMode = '', tempSetting, fan7SpeedSetting = '' } = values
  const because = (...words: string[]) =>
    `${join(...words)}${t('common.comma')}${t('page.device.detail.concatManager')}`
  const locked = (...words: TextKey[]) => because(t('page.device.detail.locked'), ...words.map((word) => t(word)))

  if (tells('onOff') && lock('lockOn') === '1' && onOff === '0') return because(t('page.device.detail.lockedOn'))
  if (tells('onOff') && lock('lockOff') === '1' && onOff === '1') return because(t('page.device.detail.lockedOff'))
  if (onOff === '0') return undefined

  const left = modesLeft(lock('lockMode'), unit)
  if (tells('runMode') && left.length && !left.includes(runMode)) return locked(MODES[left[0]!]!)

  const [lowest, highest] = [lock('lockCoolingTempLowerLimit'), lock('lockHeatingTempUpperLimit')]
  const figure = tells('runMode', 'tempSetting') ? Number(tempSetting) : NaN
  if (lock('isLockCoolingTempLower') === '1' && runMode === '2' && figure < Number(lowest))
    return because(t('page.device.detail.lockedLowTemp'), degrees(lowest))
  if (lock('isLockHeatingTempUpper') === '1' && runMode === '3' && figure > Number(highest))
    return because(t('page.device.detail.lockedHightTemp'), degrees(highest))

  if (lock('lockFanSpeed') !== '1' || !tells('fan7SpeedSetting') || runMode === '6') return undefined
  const speedLock = lock('lockFan7Speed')
  if (!speedLock) return t('page.device.detail.conflictsTip')
  const speed = lockedSpeed(speedLock, fan7SpeedSetting, unit, items)
  return speed && locked('page.device.detail.windSpeed', speed)
}
