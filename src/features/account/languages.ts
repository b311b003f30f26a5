import { dict } from '@/api/dictionaries'
import { languages, shortLang } from '@/locale'

/** Every language under its own name, so that whoever cannot read the current one finds the way back. */
export function offeredLanguages(): readonly { value: string; name: string }[] {
  const told = dict('language').list()
  if (told.length) return told.map(({ value, label }) => ({ value, name: label }))
  return Object.entries(languages).flatMap(([code, { name }]) => (name ? [{ value: shortLang(code), name }] : []))
}
