import { addressOf } from '@/utils/address'

/** The address of a web page; undefined for scripts, files and what is no address. */
export function webAddress(text: string | undefined, base = location.href): URL | undefined {
  const url = addressOf(text, base)
  return url?.protocol === 'https:' || url?.protocol === 'http:' ? url : undefined
}
