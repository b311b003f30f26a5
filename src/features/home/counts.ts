import type { ModeCount } from './StatusCard.vue'
import { t, type TextKey } from '@/locale'

/** The states of units, in the order and with the shapes that all homes of this family use. */
export const unitStates = [
  { code: '1', look: 'st-blue', glyph: 'ti-circle-filled' },
  { code: '3', look: 'st-pale', glyph: 'ti-circle' },
  { code: '2', look: 'st-grey', glyph: 'ti-alert-triangle-filled' },
  { code: '0', look: 'st-red', glyph: 'ti-ban' },
] as const

const MODES: Record<string, [label: TextKey, look: string, filter: string]> = {
  Cool: ['page.strategic.activity.refrigeration', 'cool', 'cool'],
  Fan: ['page.task.detail.wind', 'wind', 'fan'],
  Heat: ['page.task.detail.heat', 'heat', 'heat'],
  Dry: ['page.strategic.activity.dehumidification', 'dry', 'dry'],
  'heat exchange': ['page.task.detail.heatSwap', 'cool', 'heatexchange'],
  'free cooling': ['page.task.detail.freeCool', 'cool', 'freeRefrigeration'],
  bypass: ['page.task.detail.pangTong', 'cool', 'bypass'],
  Auto: ['page.task.detail.auto', 'cool', 'automatic'],
}
const plain = (name: string) => name.toLowerCase().replace(/\s/g, '')

/**
 * How a mode is shown. If its name differs from that in `MODES` by capitals or spaces, it keeps the cloud's name, but
 * can be filtered by.
 */
export function modeOf({ en = '', cn, i18n }: ModeCount) {
  const known = MODES[en]
  const filter = Object.entries(MODES).find(([name]) => plain(name) === plain(en))?.[1][2]
  return { label: known ? t(known[0]) : i18n || cn || en, look: known?.[1] ?? 'cool', filter }
}
