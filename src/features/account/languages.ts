import { dict } from '@/api/dictionaries'
import { languages, packs, shortLang } from '@/locale'

/**
 * Every language under its own name, so that whoever cannot read the current one finds the way back: those that the cloud
 * lists, and whatever the app has a pack for.
 */
export function offeredLanguages(): readonly { value: string; name: string }[] {
  const told = dict('language').list()
  const own = Object.entries(languages).flatMap(([code, { name }]) =>
    name && (packs.includes(code) || !told.length) ? [{ value: shortLang(code), name }] : [],
  )
  return [
    ...told.map(({ value, label }) => ({ value, name: label })),
    ...own.filter(({ value }) => !told.some((one) => one.value === value)),
  ]
}
