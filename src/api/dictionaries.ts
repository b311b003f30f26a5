import { shallowRef } from 'vue'
import { build } from '@/config/build'
import { cloudLang, packs, setServiceTexts, t, type TextKey, textLang } from '@/locale'
import { send } from '@/shell/phone/http'
import { stored } from '@/shell/storage'
import type { Texts } from './calls/account'
import { joined } from './client'
import { ownWords } from './words'

/** The words of the cloud's codes: what state "1" or run mode "2" is called. */
type Dictionary = Readonly<Record<string, Texts>>

/** The application that a dictionary is kept for. The texts of the app itself are one without a code. */
const APP = 'quon-vom-app'
const APPS: Readonly<Record<string, string>> = { deviceType: 'quon-vom' }
/** what only the settings show */
const SETTINGS = ['language', 'theme-mode']
const USUAL = ['', ...Object.keys(ownWords).filter((code) => !SETTINGS.includes(code))]
const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

/** `at` is when it came */
const kept = stored<Readonly<Record<string, { at: number; words: Dictionary }>>>('stelvane-dicts')
const all = shallowRef(kept.get() ?? {})
const wordsOf = (code: string): Dictionary | undefined => all.value[code]?.words

/** The cloud's word in the language of the texts, else the app's own, else the cloud's English one. */
export const wordOf = (texts?: Texts, own?: TextKey): string =>
  texts?.[cloudLang(textLang())] || (own ? t(own) : texts?.['en-US']) || ''
const textOf = (code: string, value: string) => wordOf(wordsOf(code)?.[value], ownWords[code]?.[value])

async function ask(code: string): Promise<Dictionary> {
  const query = new URLSearchParams({ appCode: APPS[code] ?? APP, ...(code && { code }) })
  const url = joined(build.DICT_URL, `kelt-basic-dict/v2/appDict/dictionary?${query}`)
  const response = await send(url, { signal: AbortSignal.timeout(MINUTE) })
  const { data } = (await response.json()) as { data: { value: string; i18nValue: Texts }[] }
  return Object.fromEntries(data.map(({ value, i18nValue }) => [value, i18nValue]))
}

function useTexts() {
  const texts = Object.entries(wordsOf('') ?? {})
  const textsIn = (code: string) => Object.fromEntries(texts.map(([key, words]) => [key, words[cloudLang(code)] ?? '']))
  setServiceTexts(Object.fromEntries(packs.map((code) => [code, textsIn(code)])))
}

useTexts()

/** Asks for dictionaries once a day. Those that do not come are asked for ever more rarely: the app has own words. */
export async function loadDictionaries(codes = USUAL, pause = MINUTE): Promise<void> {
  const due = codes.filter((code) => Math.abs(Date.now() - (all.value[code]?.at ?? 0)) >= DAY)
  const lost: string[] = []
  const came: Record<string, { at: number; words: Dictionary }> = {}
  await Promise.all(
    due.map((code) =>
      ask(code).then(
        (words) => void (came[code] = { at: Date.now(), words }),
        () => lost.push(code),
      ),
    ),
  )
  if (lost.length < due.length) {
    all.value = { ...all.value, ...came }
    kept.set(all.value)
    useTexts()
  }
  if (lost.length) setTimeout(() => void loadDictionaries(lost, pause * 3), pause)
}
export const loadSettingsWords = () => loadDictionaries(SETTINGS)

/** One dictionary. `list` gives the entries whose key contains `prefix`, and leaves it out of their values. */
export const dict = (code: string) => ({
  text: (value: string | number | undefined): string => textOf(code, String(value)) || String(value ?? ''),
  list: (prefix = ''): { label: string; value: string }[] =>
    Object.keys(wordsOf(code) ?? ownWords[code] ?? {})
      .filter((key) => key.includes(prefix))
      .map((key) => ({ label: textOf(code, key), value: key.replace(prefix, '') })),
})
