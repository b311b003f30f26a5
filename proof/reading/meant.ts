import type { ControlItem } from '@/api/calls/control'
import type { Asked } from '../moments'
import type { Chosen } from './ticks'

/** What a tap may command, by what the screen shows at that moment. */
export interface Meant {
  /** in words */
  text: string
  /** where it was tapped */
  page?: number
  fits(nids: readonly string[], controls: readonly ControlItem[]): boolean
  /** all settings that the screen shows, also those that are not sent: the units have them once they have obeyed */
  shown: readonly ControlItem[]
  /** others that the screen says will do the same */
  also?: readonly string[]
  /** what was asked before many machines get it */
  asked?: Asked
  /** it only switches them on, or off */
  on?: boolean
}

export const sorted = (controls: readonly ControlItem[]) =>
  controls
    .map(({ name, value }) => `${name}=${value}`)
    .sort()
    .join(' ')

export const inWords = (units: Chosen, controls: readonly ControlItem[]) =>
  `${sorted(controls)} to ${units.count}: ${units.surely.join(' ')}`

/** Just these commands to just these units. */
export const exactly = (units: Chosen, controls: readonly ControlItem[]): Meant => ({
  text: inWords(units, controls),
  fits: (nids, told) => sorted(told) === sorted(controls) && !units.wrong(nids),
  shown: controls,
})
