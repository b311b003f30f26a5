import type { Reading } from '@/api/calls/devices'
import type { TextKey } from '@/locale'

/** What a record of a heat pump's master unit means. */

export interface HeatPumpUnit {
  sysId: string
  nid: string
  name: string
  /** "0" offline, "1" running, "2" fault, "3" off */
  status: string
  onOff: string
  /** "2" switching off, "3" switching on */
  onOffDesc?: string
  runMode?: string | number
  errorCode?: string
  masterType?: string
  vipIndoor?: Reading
  deviceOssIcon?: { url?: string }
  masterOutdoorFaultCause?: Reading
  onePartitionName?: string
  twoPartitionName?: string
  /** names of the units that the master leads */
  unitNameList?: readonly string[]
}

/** With these codes a unit goes on working. */
const HARMLESS = ['E3', 'E6', '1E5', '2E5']

export const types: Readonly<Record<string, { text: TextKey; picture: string }>> = {
  heatingUnit: { text: 'page.heatpump.keepWarn', picture: '/static/device/heat-pump.png' },
  heatingWaterUnit: { text: 'page.heatpump.hotWater', picture: '/static/device/hot-water.png' },
  moduleUnit: { text: 'page.heatpump.moduleUnit', picture: '/static/device/module.png' },
}

const MODES: Record<string, { look: string; glyph: string }> = {
  2: { look: 'cool', glyph: 'icon-rebengkongzhi-zhileng' },
  3: { look: 'heat', glyph: 'icon-rebengkongzhi-zhire' },
  4: { look: 'heat', glyph: 'ti-droplet' },
}

export const isOffline = (unit: HeatPumpUnit) => unit.status === '0'
export const isWorking = (unit: HeatPumpUnit) => !unit.errorCode || HARMLESS.includes(unit.errorCode)
export const isOn = (unit: HeatPumpUnit) => unit.onOff !== '0'
export const canSwitch = (unit: HeatPumpUnit) =>
  ['1', '3'].includes(unit.status) || (!!unit.errorCode && isWorking(unit))

/** What the unit does, as its card says it; a unit stopped by a fault has its code alone. */
export function stateOf(
  unit: HeatPumpUnit,
): 'switchingOff' | 'switchingOn' | 'offline' | 'off' | 'running' | 'stopped' {
  if (unit.onOffDesc === '2') return 'switchingOff'
  if (unit.onOffDesc === '3') return 'switchingOn'
  if (isOffline(unit)) return 'offline'
  if (!isOn(unit)) return 'off'
  return isWorking(unit) ? 'running' : 'stopped'
}

export const modeOf = (unit: HeatPumpUnit) => (stateOf(unit) === 'running' ? MODES[String(unit.runMode)] : undefined)
