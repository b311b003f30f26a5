import type { ControlItem } from '@/api/calls/control'
import type { Project } from '@/api/calls/project'
import type { QuickControl } from '@/api/calls/shortcuts'
import { dict } from '@/api/dictionaries'
import { t, type TextKey } from '@/locale'
import { decimal, degrees } from '@/utils/figures'
import { ofFan } from '@/utils/words'
import { commandsOf, unitsText } from './shortcut'

/** The command of a shortcut in words, which each place writes in its own way. Values without a word are left out. */

const MODES: Record<string, TextKey> = {
  1: 'page.task.detail.wind',
  2: 'page.task.detail.cool',
  3: 'page.task.detail.heat',
  6: 'page.task.detail.dry',
  7: 'page.task.detail.auto',
}
/** the question before a shortcut runs has other words for some modes */
const ASKED_MODES: Record<string, TextKey> = {
  ...MODES,
  1: 'page.device.detail.blowing',
  3: 'page.strategic.activity.heating',
}

const word = (key: TextKey | undefined) => (key ? t(key) : '')
export const modeText = (value: string) => word(MODES[value])

export function speedText(value: string): string {
  if (value === '0') return t('page.task.detail.close')
  if (value === '8' || value === '14') return t('page.task.detail.auto')
  return /^[1-7]$/.test(value) ? t(`page.task.detail.speed${value}` as TextKey) : ''
}

const power = (value: string) => t(value === '1' ? 'page.task.detail.on' : 'page.task.detail.off')
const valueOf = (items: readonly ControlItem[], name: string) => {
  const value = items.find((item) => item.name === name)?.value
  return value === undefined ? undefined : String(value)
}
const isOff = (items: readonly ControlItem[]) => valueOf(items, 'onOff') === '0'
const line = (words: readonly (string | false | undefined)[]) => words.filter(Boolean).join(' | ')

/** In the question before it runs: "ON | Cool | Temperature 26.0℃ | Auto". */
export const askedText = (items: readonly ControlItem[]): string =>
  line(
    items.map(({ name, value }) => {
      const set = String(value)
      if (name === 'onOff') return power(set)
      if (name === 'runMode') return word(ASKED_MODES[set])
      if (name === 'fan7SpeedSetting') return set !== '0' && ofFan(speedText(set))
      return name === 'tempSetting' && `${t('page.schedule.detail.temperature')} ${degrees(set)}`
    }),
  )

/** What it does and whom it commands, for the question before it runs. `project` is that of the shortcut. */
export const askedLines = (shortcut: QuickControl, project?: Project): string[] => [
  unitsText(shortcut, project),
  `${t('page.shortcut.controlCommand')}: ${askedText(commandsOf(shortcut)) || (shortcut.summary ?? '')}`,
]

/** Kept with the shortcut: "ON | Cool | Set temperature 26℃ | Set fan speed Auto". */
export function summaryOf(items: readonly ControlItem[]): string {
  if (isOff(items)) return t('page.task.detail.off')
  const mode = valueOf(items, 'runMode')
  return line(
    items.map(({ name, value }) => {
      const set = String(value)
      if (name === 'onOff') return power(set)
      if (name === 'runMode') return modeText(set)
      if (name === 'tempSetting') return mode !== '1' && `${t('page.shortcuts.makeTemp')} ${decimal(set)}℃`
      return (
        name === 'fan7SpeedSetting' &&
        mode !== '6' &&
        speedText(set) &&
        `${t('page.shortcuts.makefan7Speed')} ${speedText(set)}`
      )
    }),
  )
}

/** Kept with the shortcut, the command in short: "ON | Cool | 26℃". */
export function orderName(items: readonly ControlItem[]): string {
  const onOff = valueOf(items, 'onOff')
  if (onOff === '0') return power(onOff)
  const [mode, air, temperature] = ['runMode', 'hrv_runMode', 'tempSetting'].map((name) => valueOf(items, name))
  return line([
    onOff && power(onOff),
    mode && dict('runMode').text(mode),
    air && dict('hrv_runMode').text(air),
    temperature && `${decimal(temperature)}℃`,
  ])
}

/** In a list: what it does, and the temperature apart. */
export function briefOf(items: readonly ControlItem[]): { text: string; temperature?: string } {
  if (isOff(items)) return { text: t('page.task.detail.off') }
  const words = items.map(({ name, value }) =>
    name === 'runMode' ? modeText(String(value)) : name === 'fan7SpeedSetting' ? speedText(String(value)) : '',
  )
  const temperature = valueOf(items, 'tempSetting')
  const told = words.filter(Boolean).join(t('page.device.detail.separator'))
  return {
    // one that only switches on says so, as one that switches off does
    text: told || temperature ? told : valueOf(items, 'onOff') === '1' ? power('1') : '',
    temperature: temperature && degrees(temperature),
  }
}
