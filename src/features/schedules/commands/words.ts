import type { ControlItem } from '@/api/calls/control'
import { dict } from '@/api/dictionaries'
import type { Chip, Commands } from '@/features/control/spec'
import { t } from '@/locale'
import { decimal } from '@/utils/figures'

/** How a kind of equipment shows a value in the summary of a schedule; undefined: not at all. */
export type ChipOf = (item: ControlItem) => Chip | undefined
export const chipsOf =
  (commands: Commands): ChipOf =>
  ({ name, value }) => {
    const row = commands[name]
    return row?.section === 'normal' ? row.chip(String(value)) : undefined
  }

export const valueOf = (items: readonly ControlItem[], name: string) => items.find((item) => item.name === name)?.value

/** the time that a new command begins with */
export const FIRST_TIME = '00:00'

/** "2" switches on, and off again later */
export const switchesOn = (items: readonly ControlItem[]) => ['1', '2'].includes(String(valueOf(items, 'onOff')))
/** empty for a command that leaves the power as it is */
export const powerText = (items: readonly ControlItem[]) =>
  valueOf(items, 'onOff') === undefined ? '' : t(switchesOn(items) ? 'page.task.detail.on' : 'page.task.detail.off')

/** What a command does to the power, and how it locks it. */
export function stateText(items: readonly ControlItem[]): string {
  const lock = valueOf(items, 'lockOff')
  if (lock === undefined) return powerText(items)
  const word = t(String(lock) === '1' ? 'page.task.detail.inLockOff' : 'page.task.detail.unLockOff')
  return switchesOn(items) ? `${powerText(items)} · ${word}` : word
}

/** "08:05 | ON | Cool | 24℃": the name that is stored with a command, in the language of whoever saved it. */
export function orderName(runTime: string, items: readonly ControlItem[]): string {
  const words = [runTime, powerText(items)].filter(Boolean)
  const [mode, air, temp] = ['runMode', 'hrv_runMode', 'tempSetting'].map((name) => valueOf(items, name))
  if (switchesOn(items)) {
    if (mode) words.push(dict('runMode').text(mode))
    if (air) words.push(dict('hrv_runMode').text(air))
    if (temp) words.push(`${decimal(temp)}℃`)
  }
  return words.join(' | ')
}
