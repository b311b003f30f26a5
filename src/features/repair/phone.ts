import { isDomestic } from '@/config/build'
import type { TextKey } from '@/locale'

/** A number with a dash or a mainland mobile number; overseas also one that begins with its country. */
export function phoneFault(text: string, domestic = isDomestic): TextKey | undefined {
  const good = /^1[3-9]\d{9}$|^(?=.*-)(?=.*\d)[\d-]+$/.test(text) || (!domestic && /^\+?\d[\d -]{4,}$/.test(text))
  return good ? undefined : 'page.login.validCorrectPhone'
}
