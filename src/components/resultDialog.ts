import { lang, t } from '@/locale'

/** Which units a command went to: the first four by name, then how many there are. */
export function unitsInControl(names: readonly string[], count = names.length): string {
  const list = names.slice(0, 4).join(lang() === 'zh-Hans' ? '、' : ', ')
  const rest = names.length > 4 ? `...\n${count}` : ''
  return `${list}${rest} ${t('page.device.detail.inTheControl')}`
}
