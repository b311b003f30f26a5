import type { Lift, LiftMove, LiftStatus } from '@/api/calls/lift'
import type { Power } from '@/features/control/send'
import type { TextKey } from '@/locale'
import { decimal } from '@/utils/figures'

/** What a record of a lift means. Of a lift only the air conditioner in its car is commanded like other units. */

/** In the order in which they are shown. */
export const states = [
  { code: 'normal', look: 'st-blue', glyph: 'ti-circle-filled', text: 'page.lift.deviceStatus.normalTotal' },
  { code: 'maintenance', look: 'st-pale', glyph: 'ti-tool', text: 'page.lift.deviceStatus.maintenanceTotal' },
  { code: 'offline', look: 'st-grey', glyph: 'ti-ban', text: 'page.lift.deviceStatus.offlineTotal' },
  { code: 'fault', look: 'st-red', glyph: 'ti-alert-triangle-filled', text: 'page.lift.deviceStatus.faultTotal' },
] as const satisfies readonly { code: LiftStatus; look: string; glyph: string; text: TextKey }[]

const COOL = '3'
const HEAT = '1'
export const FAN = '7'

/** the look of a mode, and its glyph on a tile and on a card */
export const modes: Record<string, { look: string; tile: string; glyph: string }> = {
  [COOL]: { look: 'cool', tile: 'control-runMode2', glyph: 'icon-rebengkongzhi-zhileng' },
  [HEAT]: { look: 'heat', tile: 'control-runMode3', glyph: 'icon-rebengkongzhi-zhire' },
  [FAN]: { look: 'wind', tile: 'control-runMode1', glyph: 'icon-rebengkongzhi-songfeng' },
}

export const isAirOn = (lift: Lift) => String(lift.acStatus) !== '0'
/** how the air conditioner is switched, in one car and in many */
export const power: Power<Lift> = {
  deviceType: 'elevator',
  name: 'acStatus',
  isOn: isAirOn,
  questions: {
    on: { ask: 'lift.airOn', turns: 'lift.airTurnsOn', already: 'lift.airOnAlready' },
    off: { ask: 'lift.airOff', turns: 'lift.airTurnsOff', already: 'lift.airOffAlready' },
  },
}
export const modeOf = (lift: Lift) => (String(lift.acStatus) === '1' ? modes[String(lift.acMode)] : undefined)

/** Its air conditioner can be chosen for a command, which would only fail if the lift is offline or faulty. */
export const isSelectable = ({ acConnected, status }: Lift) => acConnected && status !== 'offline' && status !== 'fault'

export const doorText = (openCmd: string | number | undefined): TextKey =>
  String(openCmd) === '1' ? 'page.lift.status.on' : 'page.lift.status.off'

/** The directions: a list tells them as words, a single lift as codes. */
export const ways = [
  { code: '1', word: 'up', glyph: 'ti-arrow-up', text: 'page.lift.run.up' },
  { code: '2', word: 'down', glyph: 'ti-arrow-down', text: 'page.lift.run.down' },
] as const

const NONE = '--'
const figure = (value: string | number | undefined) => {
  const number = Number(value) || 0
  return number && Math.abs(number) < 100 ? decimal(number, 1) : NONE
}

/** The temperature that is set, and the one inside the car. */
export function temperatures(lift: Lift) {
  const idle = lift.status === 'offline' || lift.status === 'fault' || !isAirOn(lift) || String(lift.acMode) === FAN
  return {
    set: idle ? NONE : figure(lift.acTempSetting),
    inside: lift.status === 'offline' ? undefined : figure(lift.acCurTemp),
  }
}

/** In place of a move: nothing was heard of the lift for some seconds, so that nobody knows where it is. */
export const SILENT: LiftMove = { outCode: '' }
/** Where the car is now: `move`, which is asked for every two seconds, is newer than the record of the lift. */
export const whereabouts = (lift: Lift, move?: LiftMove) =>
  move === SILENT
    ? { floor: NONE }
    : {
        floor: move?.curFloor ?? lift.curFloor ?? NONE,
        door: doorText(move?.openCmd ?? lift.openCmd),
        way: lift.status === 'offline' ? undefined : ways.find(({ word }) => word === move?.direction),
      }

/** The tag beside the name of a lift that is out of service: why it is. */
export const tagOf = ({ status, liftFaultCode }: Pick<Lift, 'status' | 'liftFaultCode'>) =>
  status === 'offline'
    ? { look: 'gone', text: 'page.device.offline.reason2' as const, code: '' }
    : status === 'fault'
      ? { look: 'fault', text: 'page.device.edit.fault' as const, code: `: ${liftFaultCode || NONE}` }
      : status === 'maintenance'
        ? { look: '', text: 'page.lift.deviceStatus.maintenanceTotal' as const, code: '' }
        : undefined
