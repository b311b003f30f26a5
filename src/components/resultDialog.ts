import { t } from '@/locale'
import { listed } from '@/utils/words'

/** Which units a command went to: the first four by name, then how many there are. */
export function unitsInControl(names: readonly string[], count = names.length): string {
  const list = listed(names.slice(0, 4))
  const rest = names.length > 4 ? `...\n${count}` : ''
  return `${list}${rest} ${t('page.device.detail.inTheControl')}`
}
