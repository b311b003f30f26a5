import { shallowRef } from 'vue'
import { build } from '@/config/build'
import { stored } from '@/shell/storage'
import type { TextKey } from './keys'
import firstEnglish from './en.json?first'
import tabs from './tabs.json'
import firstChinese from './zh-Hans.json?first'

export type { TextKey }
type Pack = Readonly<Record<string, string>>

const ALIASES: Record<string, string> = { cn: 'zh-Hans', eu: 'en' }
const RIGHT_TO_LEFT = ['ar-SA', 'he-IL']
/** what the first page says, and everything else */
const packs: Record<string, readonly [first: Pack, rest: () => Promise<{ default: Pack }>]> = {
  en: [firstEnglish, () => import('./en.json?rest')],
  'zh-Hans': [firstChinese, () => import('./zh-Hans.json?rest')],
}
/**
 * The short packs hold the tab titles only: the rest is told in English, for Traditional Chinese in Simplified. A code
 * without a pack reads Chinese.
 */
const toldIn = (code: string) => (code in packs ? code : code in tabs && code !== 'zh-Hant' ? 'en' : 'zh-Hans')
let whole = false

const chosen = stored<string>('LANG', (value) => typeof value === 'string')
const current = shallowRef<{ code: string; own: Pack; first: Pack; rest?: Pack }>({ code: 'en', own: {}, first: {} })
const fromService = shallowRef<Record<string, Pack>>({})

/** The language in use, as a full code such as "zh-Hans"; the short form says "cn" for it. */
export const lang = () => current.value.code
export const shortLang = () => (lang() === 'zh-Hans' ? 'cn' : lang())
/** The language of most texts on the screen, for names of months beside them. */
export const textLang = () => toldIn(lang())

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
    return String(values[name] ?? all)
  })
}

/** Keeps the language through a sign-out, which empties the storage. */
export const rememberLang = (code: string) => chosen.set(code)

/** Texts that the dictionary service has for the app, by language; they win over the built-in ones. */
export function setServiceTexts(texts: Record<string, Pack>) {
  fromService.value = texts
}

/** What a first start speaks. Only who asks for it gets a language of which the app has no more than the tab titles. */
function phoneLanguage(): string | undefined {
  const code = typeof navigator === 'undefined' ? '' : navigator.language
  if (/^zh/i.test(code)) return /tw|hk|mo|hant/i.test(code) ? 'zh-Hant' : 'zh-Hans'
  return code && 'en'
}

/**
 * Changes the language and remembers the choice; at the start of the app nothing is remembered, and the first texts are
 * there at once.
 */
export async function switchLang(wanted?: string, keepStored = false): Promise<string> {
  const asked = wanted || chosen.get() || phoneLanguage() || build.LANG
  const code = ALIASES[asked] ?? asked
  const own: Pack = (tabs as Record<string, Pack>)[code] ?? {}
  const [first, rest] = packs[toldIn(code)]!
  current.value = { code, own, first, rest: whole ? (await rest()).default : undefined }
  if (!keepStored) chosen.set(code)
  document.documentElement.lang = code
  document.documentElement.dir = RIGHT_TO_LEFT.includes(code) ? 'rtl' : 'ltr'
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
  return texts?.[shortLang()] || (textLang() === 'zh-Hans' && texts?.cn) || texts?.i18n || texts?.en || ''
}
