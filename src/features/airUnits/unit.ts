import type { IndoorUnit, Reading } from '@/api/calls/devices'
import type { TextKey } from '@/locale'
import { decimal } from '@/utils/figures'

/** What a record of an indoor unit means: its state, its look, its figures. */

const FRESH_AIR = '13'
const DX = '26'
const FAN_MODE = '1'

const text = (reading?: Reading) => (reading?.value === undefined ? '' : String(reading.value))

/** the look of a mode; fresh-air units have other numbers for their modes */
const MODES: Record<'fresh' | 'other', Record<string, { look: string; glyph: string; text: TextKey }>> = {
  fresh: {
    1: { look: 'cool', glyph: 'icon-rebengkongzhi-zhileng', text: 'page.task.detail.freeCool' },
    2: { look: 'cool', glyph: 'icon-rebengkongzhi-rejiaohuan', text: 'page.task.detail.heatSwap' },
    3: { look: 'cool', glyph: 'icon-rebengkongzhi-pangtong', text: 'page.task.detail.pangTong' },
    7: { look: 'auto', glyph: 'icon-rebengkongzhi-zidong', text: 'page.task.detail.auto' },
  },
  other: {
    1: { look: 'wind', glyph: 'icon-rebengkongzhi-songfeng', text: 'page.task.detail.wind' },
    2: { look: 'cool', glyph: 'icon-rebengkongzhi-zhileng', text: 'page.task.detail.cool' },
    3: { look: 'heat', glyph: 'icon-rebengkongzhi-zhire', text: 'page.task.detail.heat' },
    6: { look: 'dry', glyph: 'icon-rebengkongzhi-chushi', text: 'page.task.detail.dry' },
    7: { look: 'auto', glyph: 'icon-rebengkongzhi-zidong', text: 'page.task.detail.auto' },
  },
}

export const isOffline = (unit: IndoorUnit) => unit.status === '0'
const isAtRest = (unit: IndoorUnit) => unit.status === '0' || unit.status === '3' || !unit.controllable

export const modeOf = (unit: IndoorUnit) =>
  isAtRest(unit) ? undefined : MODES[unit.indoorType === FRESH_AIR ? 'fresh' : 'other'][text(unit.runMode)]

/** how a unit looks in the mode that is set for it, sent or not */
export const lookAs = (unit: IndoorUnit, { runMode, hrv_runMode }: Readonly<Record<string, string | undefined>>) =>
  modeOf({ ...unit, status: '1', runMode: { value: hrv_runMode ?? runMode ?? text(unit.runMode) } })?.look

/** Whether a unit takes commands. A faulty one does, since it may still run. */
export const isSwitchable = (unit: IndoorUnit) => !isOffline(unit) && unit.controllable && !unit.isSlaveSystemDxIndoor

/** a unit that does not report its switch counts as on while it runs */
export const isOn = (unit: IndoorUnit) => (text(unit.onOff) || unit.status) === '1'
/** the lock that keeps a unit on or off */
export function heldByLock(unit: IndoorUnit): TextKey | undefined {
  const lock = isOn(unit) ? unit.lockOn : unit.lockOff
  if (text(lock) !== '1') return undefined
  return isOn(unit) ? 'page.device.detail.lockedOn' : 'page.device.detail.lockedOff'
}
export const isLocked = (unit: IndoorUnit) => text(unit.lock) === '1'
export const isVip = (unit: IndoorUnit) => text(unit.vipIndoor) === '1'
export const isSaving = (unit: IndoorUnit) =>
  !isAtRest(unit) && (unit.enableEconomic === 1 || [1, 2].includes(Number(unit.humanSensorSetting)))

const NONE = '--'
const figure = (reading: Reading | undefined, digits: number, min = -Infinity, max = Infinity) => {
  const value = Number(text(reading) || NaN)
  return Number.isNaN(value) || value <= min || value >= max ? NONE : decimal(value, digits)
}

export interface Figures {
  unit: string
  set: string
  /** nothing while the unit is offline */
  room?: string
}

/** The set value and the measured one, of the temperature and, for DX units, of the humidity too. */
export function figuresOf(unit: IndoorUnit): Figures[] {
  const idle = isOffline(unit) || !isOn(unit) || text(unit.runMode) === FAN_MODE
  const dx = unit.indoorType === DX
  const room = (value: string) => (isOffline(unit) ? undefined : value)
  const temperature = {
    unit: '℃',
    set: idle || unit.indoorType === FRESH_AIR ? NONE : figure(unit.tempSetting, 1),
    room: room(figure(dx ? unit.t1Temp : unit.roomTemp, 1, -100, 100)),
  }
  if (!dx) return [temperature]
  const humidity = {
    unit: '%',
    set: idle ? NONE : figure(unit.dehumiditySetting, 0),
    room: room(figure(unit.humidity, 1, -0.001, 100.001)),
  }
  return [temperature, humidity]
}

export interface UnitTag {
  look: 'gone' | 'fault' | 'warn'
  code: string
  /** hours for which it goes on in spite of its fault */
  standby?: number | string
}

/** The tag at the top of a card: that and why a unit is offline, its fault, or a warning. */
export function tagOf(unit: IndoorUnit): UnitTag | undefined {
  const code = text(unit.errorCode)
  if (isOffline(unit)) return { look: 'gone', code: text(unit.masterOutdoorFaultCause) }
  if (unit.status === '2') return { look: 'fault', code, ...(unit.backupLeftTime && { standby: unit.backupLeftTime }) }
  if (unit.errorCodeLevel === '4') return { look: 'warn', code }
  return undefined
}
