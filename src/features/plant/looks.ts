import type { ChillerFault } from '@/api/calls/chiller'
import type { ShownFault } from '@/features/faults/shown'
import type { TextKey } from '@/locale'

/** What a machine is in its system, by the cloud's code. */
export const roles: Readonly<Record<string, TextKey>> = { 1: 'page.water.Master', 2: 'page.water.Slave' }

/** How bad a fault is. */
export const levels: Readonly<
  Record<ChillerFault['faultLevel'], { text: TextKey; tag: ShownFault['look']; colour: string }>
> = {
  1: { text: 'pages.water.detail.serious', tag: 'fault', colour: 'var(--newTheme_red1)' },
  2: { text: 'pages.water.detail.generally', tag: 'warn', colour: 'var(--newTheme_orange1)' },
  3: { text: 'pages.water.detail.slight', tag: '', colour: 'var(--newTheme_gray1)' },
}

/** Whether it is over. */
export const faultStates: Readonly<
  Record<ChillerFault['status'], { text: TextKey; look: 'bad' | 'ok'; glyph: string }>
> = {
  1: { text: 'pages.water.detail.isFault', look: 'bad', glyph: 'icon-guzhang' },
  0: { text: 'pages.water.detail.hasHandle', look: 'ok', glyph: 'icon-yixiufu' },
}
