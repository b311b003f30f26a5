/*
 * Turns the commands of a shortcut into entries of a glyph and a word. `detailsOf` first tries the
 * wordings for mode, speed and air direction, and falls back to the chips made from `rows`; what
 * has neither is dropped.
 */
import type { ControlItem } from '@/api/calls/control'
import { chipsOf, switchesOn } from '@/features/schedules/commands/words'
import { t, type TextKey } from '@/locale'
import { rows } from './rows'
import { modeText, speedText } from '@/features/shortcuts/words'

const LOOKS: Record<string, string> = { 1: 'wind', 2: 'cool', 3: 'heat', 6: 'dry', 7: 'auto' }

/**
 * An empty result, as for '6', is no failure: it sends `detailsOf` on to the chip.
 */
function swing(value: string): string {
  if (value === '0') return t('page.task.detail.close')
  if (value === '7') return t('page.task.detail.auto')
  return /^[1-5]$/.test(value) ? t(`page.task.detail.angle${value}` as TextKey) : ''
}

const chipOf = chipsOf(rows)
/** What it sets beside the power, as glyphs with words. Beside "off" nothing else has an effect. */
export const detailsOf = (items: readonly ControlItem[]): { glyph: string; text: string; look?: string }[] =>
  (switchesOn(items) ? items : []).flatMap(({ name, value }) => {
    // Stored values may be numbers, while the lookups compare strings.
    const set = String(value)
    const text =
      name === 'runMode'
        ? modeText(set)
        : name === 'fan7SpeedSetting'
          ? speedText(set)
          : name === 'swingUpDown' || name === 'swingLeftRight'
            ? swing(set)
            : ''
    if (text) return { glyph: `icon-${name}-${set}`, text, look: name === 'runMode' ? LOOKS[set] : undefined }
    // `flatMap` makes the empty lists vanish.
    return name === 'onOff' ? [] : (chipOf({ name, value }) ?? [])
  })
