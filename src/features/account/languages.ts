import { dict } from '@/api/dictionaries'
import { lang, languages, packs, shortLang } from '@/locale'

/**
 * The languages to choose from: those that the cloud lists, those that the app has a pack for, and the one in use.
 * Each is named in its own language, for whoever cannot read the current one.
 */
export function offeredLanguages(): readonly { value: string; name: string }[] {
  const offered = dict('language').list()
  const own = Object.entries(languages).flatMap(([code, { name }]) =>
    name && (packs.includes(code) || !offered.length || code === lang()) ? [{ value: shortLang(code), name }] : [],
  )
  return [
    ...offered.map(({ value, label }) => ({ value, name: label })),
    ...own.filter(({ value }) => !offered.some((one) => one.value === value)),
  ]
}
