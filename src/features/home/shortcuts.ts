import type { ControlItem } from '@/api/calls/control'
import type { QuickControl } from '@/api/calls/home'
import { t, type TextKey } from '@/locale'

/** The icons that a shortcut can have; each is also the name of a glyph. */
export const shortcutIcons = [
  'icon-开关机',
  'icon-除湿',
  'icon-制冷',
  'icon-制热',
  'icon-节能',
  'icon-住宅',
  'icon-商店',
  'icon-工厂',
  'icon-办公室',
  'icon-酒店',
  'icon-卫生间',
  'icon-公共区域',
  'icon-咖啡厅',
  'icon-餐厅',
  'icon-活动室',
] as const

export const iconOf = ({ icon }: Pick<QuickControl, 'icon'>) =>
  shortcutIcons.find((one) => one === icon) ?? shortcutIcons[0]

/** The two shortcuts that the cloud provides in every project have names in the user's language. */
export function shortcutName({ name, origin, isAll }: Pick<QuickControl, 'name' | 'origin' | 'isAll'>): string {
  if (Number(origin) !== 1 || Number(isAll) !== 1) return name
  return t(name === '设备全开' ? 'page.shortcut.allOn' : 'page.shortcut.allOff')
}

const MODES: Record<string, TextKey> = {
  1: 'page.device.detail.blowing',
  2: 'page.task.detail.cool',
  3: 'page.strategic.activity.heating',
  6: 'page.task.detail.dry',
  7: 'page.task.detail.auto',
}

function wordOf({ name, value }: ControlItem): string {
  const set = String(value)
  switch (name) {
    case 'onOff':
      return t(set === '1' ? 'page.task.detail.on' : 'page.task.detail.off')
    case 'runMode':
      return set in MODES ? t(MODES[set]!) : ''
    case 'fan7SpeedSetting':
      if (set === '8' || set === '14') return t('page.task.detail.auto')
      return /^[1-7]$/.test(set) ? t(`page.task.detail.speed${set}` as TextKey) : ''
    case 'tempSetting':
      return `${t('page.schedule.detail.temperature')} ${set}℃`
    default:
      return ''
  }
}

function itemsOf(context: string | undefined): ControlItem[] {
  try {
    const items: unknown = JSON.parse(context ?? '')
    return Array.isArray(items) ? (items as ControlItem[]) : []
  } catch {
    return []
  }
}

/** What a shortcut does, in a line: "ON | Cool | Temperature 26℃ | Auto". */
export const shortcutCommand = ({ context, summary = '' }: Pick<QuickControl, 'context' | 'summary'>): string =>
  itemsOf(context).map(wordOf).filter(Boolean).join(' | ') || summary
