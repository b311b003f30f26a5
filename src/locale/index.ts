import { shallowRef } from 'vue'
import { build } from '@/config/build'
import table from '@/config/languages.json'
import { stored } from '@/shell/storage'
import type { TextKey } from './keys'

export type { TextKey }
type Pack = Readonly<Record<string, string>>

interface Language {
  /** as its speakers call it; without one it is not offered */
  name?: string
  /** what lists of languages and records of the cloud call it, where that is not its code */
  short?: string
  /** what requests call it, where that is not its code */
  cloud?: string
  rightToLeft?: true
  /** the titles of the tabs, which languages without a pack have too */
  tabs?: Pack
}
export const languages: Readonly<Record<string, Language>> = table as Record<string, Language>

const ALIASES: Record<string, string> = { cn: 'zh-Hans', eu: 'en' }
/** Each `.json` beside this file is a pack of all texts: what the first page says comes with the app, the rest later. */
const firstTexts = import.meta.glob<Pack>('./*.json', { query: '?first', import: 'default', eager: true })
const otherTexts = import.meta.glob<Pack>('./*.json', { query: '?rest', import: 'default' })
const fileOf = (code: string) => `./${code}.json`
/** The languages that the whole app is told in. */
export const packs = Object.keys(languages).filter((code) => fileOf(code) in firstTexts)
/** Without a pack the texts are English, for Traditional Chinese and codes that nobody knows Simplified Chinese. */
const toldIn = (code: string) =>
  packs.includes(code) ? code : languages[code] && code !== 'zh-Hant' ? 'en' : 'zh-Hans'
let whole = false

const chosen = stored<string>('LANG', (value) => typeof value === 'string')
const current = shallowRef<{ code: string; own: Pack; first: Pack; rest?: Pack }>({ code: 'en', own: {}, first: {} })
const fromService = shallowRef<Record<string, Pack>>({})

/** The language in use, as a full code such as "zh-Hans". */
export const lang = () => current.value.code
export const shortLang = (code = lang()) => languages[code]?.short ?? code
export const cloudLang = (code = lang()) => languages[code]?.cloud ?? code
/** The language of most texts on the screen, for names of months beside them. */
export const textLang = () => toldIn(lang())
export const inChinese = () => textLang() === 'zh-Hans'

/** `{name}` is a value; `{name:unit|units}` is the first word for one and the second for any other number. */
const GAP = /\{(\w+)(?::([^|}]*)\|([^}]*))?\}/g
/** The text of a key in the current language, its gaps filled from `values`. */
export function t(key: TextKey, values?: Record<string, string | number>): string {
  const { code, own, first, rest } = current.value
  const text =
    fromService.value[code]?.[key] ||
    own[key] ||
    fromService.value[toldIn(code)]?.[key] ||
    first[key] ||
    rest?.[key] ||
    key
  if (!values) return text
  return text.replace(GAP, (all, name: string, one?: string, many?: string) => {
    if (many !== undefined) return Number(values[name]) === 1 ? one! : many
    const value = values[name] ?? all
    return typeof value === 'number' && !inChinese() ? value.toLocaleString('en') : String(value)
  })
}

/** Keeps the language through a sign-out, which empties the storage. */
export const rememberLang = (code: string) => chosen.set(code)

/** Texts that the dictionary service has for the app, by language; they win over the built-in ones. */
export function setServiceTexts(texts: Record<string, Pack>) {
  fromService.value = texts
}

/** What a first start speaks. Only who asks for it gets a language without a pack. */
function phoneLanguage(): string | undefined {
  const code = typeof navigator === 'undefined' ? '' : navigator.language
  if (/^zh/i.test(code)) return /tw|hk|mo|hant/i.test(code) ? 'zh-Hant' : 'zh-Hans'
  return code && (packs.find((pack) => pack.slice(0, 2) === code.slice(0, 2)) ?? 'en')
}

/**
 * Changes the language and remembers the choice; at the start of the app nothing is remembered, and the first texts are
 * there at once.
 */
export async function switchLang(wanted?: string, keepStored = false): Promise<string> {
  const asked = wanted || chosen.get() || phoneLanguage() || build.LANG
  const code = ALIASES[asked] ?? asked
  const { tabs: own = {}, rightToLeft } = languages[code] ?? {}
  const file = fileOf(toldIn(code))
  current.value = { code, own, first: firstTexts[file]!, rest: whole ? await otherTexts[file]!() : undefined }
  if (!keepStored) chosen.set(code)
  document.documentElement.lang = code
  document.documentElement.dir = rightToLeft ? 'rtl' : 'ltr'
  return code
}

let rest: Promise<unknown> | undefined
/** Loads what the first page did without. Every other page waits for it. */
export function allTexts(): Promise<unknown> {
  whole = true
  return (rest ??= switchLang(lang(), true).catch((error: unknown) => {
    rest = undefined // the next page asks again
    throw error
  }))
}

/** A text that a record brings in several languages: `{ cn, en, i18n }`. */
export function pick(texts: Readonly<Record<string, string | undefined>> | undefined): string {
  return texts?.[shortLang()] || (inChinese() && texts?.cn) || texts?.i18n || texts?.en || ''
}
