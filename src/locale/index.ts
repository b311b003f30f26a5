import { shallowRef } from 'vue'
import { build } from '@/config/build'
import table from '@/config/languages.json'
import { stored } from '@/shell/storage'
import type { TextKey } from './keys'

export type { TextKey }
type Pack = Readonly<Record<string, string>>

interface Language {
  /** In the language itself. Without a pack it is offered only until the cloud's own list has come. */
  name?: string
  /** what the cloud calls it in its list of languages and in the texts of its records, if not by its code */
  short?: string
  /** its name in calls to the cloud, if not its code */
  cloud?: string
  rightToLeft?: true
  /** titles of the tabs, for languages without a pack */
  tabs?: Pack
}
export const languages: Readonly<Record<string, Language>> = table as Record<string, Language>

/** The full code for a code or a short one. One that is not in the table gives the language of the build. */
const fullCode = (asked: string): string =>
  asked in languages
    ? asked
    : (Object.keys(languages).find((code) => languages[code]!.short === asked) ?? fullCode(build.LANG))
/**
 * Each `.json` beside this file is the pack of one language. The build splits it: the texts of the first page come with
 * the app, the rest is loaded by `allTexts`.
 */
const firstTexts = import.meta.glob<Pack>('./*.json', { query: '?first', import: 'default', eager: true })
const otherTexts = import.meta.glob<Pack>('./*.json', { query: '?rest', import: 'default' })
const fileOf = (code: string) => `./${code}.json`
/** The languages that have a pack. */
export const packs = Object.keys(languages).filter((code) => fileOf(code) in firstTexts)
/** The pack for a language: its own, else English; Simplified Chinese for Traditional Chinese. */
const packFor = (code: string) => (packs.includes(code) ? code : code === 'zh-Hant' ? 'zh-Hans' : 'en')
let wantsAll = false

const chosen = stored<string>('LANG', (value) => typeof value === 'string')
const current = shallowRef<{ code: string; own: Pack; first: Pack; rest?: Pack }>({ code: 'en', own: {}, first: {} })
const fromService = shallowRef<Record<string, Pack>>({})

/** The language in use, as a full code such as "zh-Hans". */
export const lang = () => current.value.code
export const shortLang = (code = lang()) => languages[code]?.short ?? code
export const cloudLang = (code = lang()) => languages[code]?.cloud ?? code
/** The language of the texts on the screen; without a pack the chosen one is only that of the tabs. */
export const textLang = () => packFor(lang())
export const inChinese = () => textLang() === 'zh-Hans'

/** An amount with the marks of the language: "1,234.5" in English, "1.234,5" in German, "1234.5" in Chinese. */
export const written = (value: number) =>
  inChinese() || isPlain(value) ? String(value) : value.toLocaleString(numberLang())
/** It looks the same everywhere. Slow phones take up to 0.1 s to write the first figure that has marks. */
const isPlain = (value: number) => value >= 0 && value < 1000 && Number.isInteger(value)
/** For `toLocaleString`: the digits are 0 to 9 in every language, as those of times and codes are. */
export const numberLang = () => `${textLang()}-u-nu-latn`

/** `{n}` is replaced by a value, `{n:unit|units}` by the first word if that value is 1 and else by the second. */
const GAP = /\{(\w+)(?::([^|}]*)\|([^}]*))?\}/g
/** The text of a key in the current language, its gaps filled from `values`. */
export function t(key: TextKey, values?: Record<string, string | number>): string {
  const { code, own, first, rest } = current.value
  const text =
    fromService.value[code]?.[key] ||
    own[key] ||
    fromService.value[packFor(code)]?.[key] ||
    first[key] ||
    rest?.[key] ||
    key
  if (!values) return text
  return text.replace(GAP, (all, name: string, one?: string, many?: string) => {
    if (many !== undefined) return Number(values[name]) === 1 ? one! : many
    const value = values[name] ?? all
    return typeof value === 'number' ? written(value) : value
  })
}

/** Stores the language again after a sign-out, which empties the storage. */
export const rememberLang = (code: string) => chosen.set(code)

/** Texts that the dictionary service has for the app, by language; they win over the built-in ones. */
export function setServiceTexts(texts: Record<string, Pack>) {
  fromService.value = texts
}

/** The language of a first start: the phone's own if it has a pack or is Traditional Chinese, else English. */
function phoneLanguage(): string | undefined {
  const code = typeof navigator === 'undefined' ? '' : navigator.language
  if (/^zh/i.test(code)) return /tw|hk|mo|hant/i.test(code) ? 'zh-Hant' : 'zh-Hans'
  return code && (packs.find((pack) => pack.slice(0, 2) === code.slice(0, 2)) ?? 'en')
}

/**
 * Changes the language and, without `keepStored`, remembers the choice. Before `allTexts` was called, the first texts
 * are in place as soon as this returns: the start of the app does not await it.
 */
export async function switchLang(wanted?: string, keepStored = false): Promise<string> {
  const asked = wanted || chosen.get() || phoneLanguage() || build.LANG
  const code = fullCode(asked)
  const { tabs: own = {}, rightToLeft } = languages[code] ?? {}
  const file = fileOf(packFor(code))
  current.value = { code, own, first: firstTexts[file]!, rest: wantsAll ? await otherTexts[file]!() : undefined }
  if (!keepStored) chosen.set(code)
  document.documentElement.lang = code
  document.documentElement.dir = rightToLeft ? 'rtl' : 'ltr'
  return code
}

let rest: Promise<unknown> | undefined
/** Loads the texts that the first page does not need. Every other page waits for them. */
export function allTexts(): Promise<unknown> {
  wantsAll = true
  return (rest ??= switchLang(lang(), true).catch((error: unknown) => {
    rest = undefined // the next page asks again
    throw error
  }))
}

/** Loads a part that begins to work only now. The build leaves its texts out of those that come with the app. */
export const withTexts = async <T>(load: () => Promise<T>): Promise<T> => (await Promise.all([load(), allTexts()]))[0]

/** A text that a record brings in several languages: `{ cn, en, i18n }`. */
export function pick(texts: Readonly<Record<string, string | undefined>> | undefined): string {
  return texts?.[shortLang()] || (inChinese() && texts?.cn) || texts?.i18n || texts?.en || ''
}
