import { addressOf } from '@/utils/address'

/** The address of a web page, if it is one: scripts, files and half addresses are not shown. */
export function webAddress(text: string | undefined, base = location.href): URL | undefined {
  const url = addressOf(text, base)
  return url?.protocol === 'https:' || url?.protocol === 'http:' ? url : undefined
}
