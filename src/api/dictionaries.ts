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
type Dictionaries = Readonly<Record<string, Dictionary>>

/** Each dictionary of the cloud, with the application that it is kept for. The texts of the app itself have no code. */
const APP = 'quon-vom-app'
const TOLD = {
  ...Object.fromEntries(['', 'language', ...Object.keys(ownWords)].map((code) => [code, APP])),
  deviceType: 'quon-vom',
}
const HOUR = 3_600_000
const DAY = 24 * HOUR

/** `at` is when all of them had come */
const kept = stored<{ at?: number; all: Dictionaries }>('stelvane-dicts')
const all = shallowRef<Dictionaries>(kept.get()?.all ?? {})

/** The cloud's word in the language of the texts, else the app's own, else the cloud's English one. */
export const wordOf = (texts?: Texts, own?: TextKey): string =>
  texts?.[cloudLang(textLang())] || (own ? t(own) : texts?.['en-US']) || ''
const textOf = (code: string, value: string) => wordOf(all.value[code]?.[value], ownWords[code]?.[value])

async function ask(code: string, appCode: string): Promise<Dictionary> {
  const query = new URLSearchParams({ appCode, ...(code && { code }) })
  const url = joined(build.DICT_URL, `kelt-basic-dict/v2/appDict/dictionary?${query}`)
  const response = await send(url, { signal: AbortSignal.timeout(HOUR / 60) })
  const { data } = (await response.json()) as { data: { value: string; i18nValue: Texts }[] }
  return Object.fromEntries(data.map(({ value, i18nValue }) => [value, i18nValue]))
}

function useTexts() {
  const texts = Object.entries(all.value[''] ?? {})
  const textsIn = (code: string) => Object.fromEntries(texts.map(([key, words]) => [key, words[cloudLang(code)] ?? '']))
  setServiceTexts(Object.fromEntries(packs.map((code) => [code, textsIn(code)])))
}

/** Asks for the dictionaries once a day. Those that do not come are asked for ever more rarely: the app has own words. */
export async function loadDictionaries(pause = HOUR / 60): Promise<void> {
  useTexts()
  const { at = 0 } = kept.get() ?? {}
  if (Math.abs(Date.now() - at) < DAY) return
  const asked = await Promise.allSettled(
    Object.entries(TOLD).map(async ([code, appCode]) => [code, await ask(code, appCode)] as const),
  )
  const came = asked.flatMap((one) => (one.status === 'fulfilled' ? [one.value] : []))
  const complete = came.length === asked.length
  all.value = { ...all.value, ...Object.fromEntries(came) }
  kept.set({ all: all.value, ...(complete && { at: Date.now() }) })
  useTexts()
  if (!complete) setTimeout(() => void loadDictionaries(pause * 3), pause)
}

/** One dictionary. `list` gives the entries whose key contains `prefix`, and leaves it out of their values. */
export const dict = (code: string) => ({
  text: (value: string | number | undefined): string => textOf(code, String(value)) || String(value ?? ''),
  list: (prefix = ''): { label: string; value: string }[] =>
    Object.keys(all.value[code] ?? ownWords[code] ?? {})
      .filter((key) => key.includes(prefix))
      .map((key) => ({ label: textOf(code, key), value: key.replace(prefix, '') })),
})
