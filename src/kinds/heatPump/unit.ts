import type { HeatPumpUnit } from '@/api/calls/heatPump'
import { dict } from '@/api/dictionaries'
import { t, type TextKey } from '@/locale'
import { besideUnit } from '@/utils/figures'

/** What a record of a heat pump means: its state, its look, its figures. */

export const types: Readonly<Record<string, { text: TextKey; picture: string }>> = {
  heatingUnit: { text: 'page.heatpump.keepWarn', picture: '/static/device/heat-pump.png' },
  heatingWaterUnit: { text: 'page.heatpump.hotWater', picture: '/static/device/hot-water.png' },
  moduleUnit: { text: 'page.heatpump.moduleUnit', picture: '/static/device/module.png' },
}

export const pictureOf = ({ iconId, masterType }: Pick<HeatPumpUnit, 'iconId' | 'masterType'>) =>
  iconId || types[masterType]?.picture || '/static/device/unknown.png'

export const [COOL, HEAT, HOT_WATER] = ['2', '3', '4'] as const
const NOTHING = '0'

const MODES: Readonly<Record<string, { look: 'cool' | 'heat'; glyph: string }>> = {
  [COOL]: { look: 'cool', glyph: 'icon-rebengkongzhi-zhileng' },
  [HEAT]: { look: 'heat', glyph: 'icon-rebengkongzhi-zhire' },
  [HOT_WATER]: { look: 'heat', glyph: 'icon-zhireshuo' },
}
/** The look of a mode and its name. */
export const modeLook = (mode: string | number | undefined) =>
  MODES[String(mode)] && { ...MODES[String(mode)]!, text: dict('heatpump-runMode').text(mode) }

const [OFFLINE, FAULT, OFF] = [0, 2, 3]
/** With these codes a unit goes on working. */
const HARMLESS = ['E3', 'E6', '1E5', '2E5']

export const isOffline = ({ status }: Pick<HeatPumpUnit, 'status'>) => status === OFFLINE
/** A command to it would only fail. */
export const isBlocked = ({ status, errorCode }: Pick<HeatPumpUnit, 'status' | 'errorCode'>) =>
  status === OFFLINE || (status === FAULT && !HARMLESS.includes(errorCode))
/** Why a unit takes no commands from here although it could; somebody may be working on it. */
export function heldBack({ isStopRunning, isMasterControl }: HeatPumpUnit): TextKey | undefined {
  if (isStopRunning) return 'page.heatpump.outOfService'
  return isMasterControl ? undefined : 'page.heatpump.runOnSite'
}
/** May be commanded, alone or with others. */
export const isSelectable = (unit: HeatPumpUnit) => !isBlocked(unit) && !heldBack(unit)

/** Off, and ready to start by itself. */
export const isStandby = ({ status, standby, runMode }: Pick<HeatPumpUnit, 'status' | 'standby' | 'runMode'>) =>
  status === OFF && standby && runMode !== NOTHING
/** A unit on standby counts as on: it may start at any moment, and only "off" keeps it from that. */
export const isOn = (unit: HeatPumpUnit) => unit.onOff === '1' || isStandby(unit)
export const isVip = ({ vipIndoor }: HeatPumpUnit) => String(vipIndoor?.value) === '1'

/** neither running nor on standby */
const isAtRest = (unit: HeatPumpUnit) => isOffline(unit) || unit.isStopRunning || !isOn(unit)

export const modeOf = (unit: HeatPumpUnit) =>
  isAtRest(unit) || isBlocked(unit) ? undefined : modeLook(unit.modeSetting)

/** Models whose pumps make hot water together; they have no water level. */
const JOINED = ['b07c5e2d41f84a6c9d3e6a815f2c7041', '4e1fa96c83d24b57a0c86b3d9e75f112']
export const isJoined = ({ modelId }: HeatPumpUnit) => JOINED.includes(modelId)

export interface Figure {
  name: keyof HeatPumpUnit
  label: TextKey
  /** a shorter label for cards */
  brief?: TextKey
  unit: string
}
const WATER: readonly Figure[] = [
  { name: 'tempSetting', label: 'page.heatpump.waterTempSetting', unit: '℃' },
  { name: 't5', label: 'page.heatpump.curWaterTemp', unit: '℃' },
]
const LEVEL: readonly Figure[] = [
  { name: 'waterLevelSetting', label: 'page.heatpump.waterSetting', unit: '%' },
  { name: 'waterLevel', label: 'page.heatpump.curWater', unit: '%' },
]
const SUPPLY: readonly Figure[] = [
  { name: 'tempSetting', label: 'page.heatpump.tempSetting', brief: 'page.heatpump.card.tempSetting', unit: '℃' },
  { name: 'twoTemp', label: 'page.heatpump.twoTemp', brief: 'page.heatpump.card.twoTemp', unit: '℃' },
]
const RETURN: Figure = { name: 'twiTemp', label: 'page.heatpump.circleTemp', unit: '℃' }
const AMBIENT: Figure = {
  name: 't4Temp',
  label: 'page.heatpump.t4Temp',
  brief: 'page.heatpump.card.t4Temp',
  unit: '℃',
}

export const readingOf = (value: unknown, { unit }: Pick<Figure, 'unit'>) => besideUnit(String(value), unit)

/** It makes hot water, whatever type it counts as. */
const makesHotWater = ({ controlEnable }: HeatPumpUnit) => controlEnable === 9

/**
 * The figures of a card. The first one is the temperature that is set. `choosing`: where units are chosen, one with a
 * fault has no values.
 */
export function figuresOf(unit: HeatPumpUnit, choosing = false) {
  const water = isJoined(unit) ? WATER : [...WATER, ...LEVEL]
  const isWater = choosing ? makesHotWater(unit) : unit.masterType === 'heatingWaterUnit'
  const rows = isWater ? water : [...SUPPLY, AMBIENT]
  const known = !(choosing && isBlocked(unit)) && !isAtRest(unit) && !!Number(unit.tempSetting)
  return rows.map((row) => ({ ...row, value: known ? readingOf(unit[row.name] ?? '--', row) : '--' }))
}

/** The figures of one pump of a system: "-" for what it does not measure. An offline one has those that it last told. */
export function pumpFigures(unit: HeatPumpUnit) {
  const rows = makesHotWater(unit) ? [...WATER, ...LEVEL] : [...SUPPLY, RETURN, AMBIENT]
  return rows.map((row) => ({ ...row, value: readingOf(unit[row.name] || '-', row) }))
}

/** Which figures the page of one unit shows. */
export function detailFigures({ masterType, modelId }: HeatPumpUnit): readonly Figure[] {
  if (masterType === 'moduleUnit' && modelId === JOINED[1]) return WATER
  return masterType === 'heatingUnit' ? [...SUPPLY, RETURN, AMBIENT] : [...WATER, ...LEVEL]
}

/** The tag at the top of a card: that and why a unit is offline, its fault, or a warning. */
export function tagOf(
  unit: HeatPumpUnit,
): { look: 'gone' | 'fault' | 'warn'; text: TextKey; code?: string } | undefined {
  const code = unit.errorCode || undefined
  if (isOffline(unit)) {
    const known = unit.masterOutdoorFaultCause?.value
    return { look: 'gone', text: known ? 'page.device.offline.reason2' : 'page.device.offline.reason1' }
  }
  if (unit.status === FAULT) return { look: 'fault', text: 'page.device.edit.fault', code }
  return unit.errorCodeLevel === '4' ? { look: 'warn', text: 'common.prompt', code } : undefined
}

export const placeOf = ({ onePartitionName, twoPartitionName }: HeatPumpUnit) =>
  twoPartitionName || onePartitionName || t('page.device.edit.noGroup')
