import { shallowRef } from 'vue'
import { build } from '@/config/build'
import { cloudLang, packs, setServiceTexts, t, type TextKey, textLang } from '@/locale'
import { send } from '@/shell/phone/http'
import { stored } from '@/shell/storage'
import type { Texts } from './calls/account'

/** The words of the cloud's codes: what state "1" or run mode "2" is called. */
type Dictionary = Readonly<Record<string, Texts>>
type Dictionaries = Readonly<Record<string, Dictionary>>

const kept = stored<{ mark: string; all: Dictionaries }>('stelvane-dicts')
const all = shallowRef<Dictionaries>(kept.get()?.all ?? {})

/** Names of states and modes until the first dictionary is there. */
const builtIn: Readonly<Record<string, Readonly<Record<string, TextKey>>>> = {
  deviceStatus: {
    0: 'page.task.detail.outline',
    1: 'page.task.detail.on',
    2: 'page.device.edit.fault',
    3: 'page.task.detail.off',
    6: 'page.task.detail.off',
  },
  runMode: {
    1: 'page.task.detail.wind',
    2: 'page.task.detail.cool',
    3: 'page.task.detail.heat',
    6: 'page.task.detail.dry',
    7: 'page.task.detail.auto',
  },
}
const AGAIN = 5000

/** The cloud's word in the language of the texts, else the app's own, else the cloud's English one. */
export const wordOf = (texts?: Texts, own?: TextKey): string =>
  texts?.[cloudLang(textLang())] || (own ? t(own) : texts?.['en-US']) || ''
const textOf = (code: string, value: string) => wordOf(all.value[code]?.[value], builtIn[code]?.[value])

/** Fetches every dictionary in one request; an unchanged one costs a few bytes. */
export async function loadDictionaries(): Promise<void> {
  const known = kept.get()
  try {
    const response = await send(`${build.DICT_URL}/all`, { headers: known ? { 'If-None-Match': known.mark } : {} })
    if (response.status === 200) {
      all.value = (await response.json()) as Dictionaries
      kept.set({ mark: response.headers.get('ETag') ?? '', all: all.value })
    }
  } catch {
    // the stored dictionaries stay in use
  }
  if (!kept.get()) setTimeout(() => void loadDictionaries(), AGAIN)
  const texts = Object.entries(all.value.i18n ?? {})
  const told = (code: string) => Object.fromEntries(texts.map(([key, words]) => [key, words[cloudLang(code)] ?? '']))
  setServiceTexts(Object.fromEntries(packs.map((code) => [code, told(code)])))
}

/** One dictionary. `list` gives the entries whose key contains `prefix`, and leaves it out of their values. */
export const dict = (code: string) => ({
  text: (value: string | number | undefined): string => textOf(code, String(value)) || String(value ?? ''),
  list: (prefix = ''): { label: string; value: string }[] =>
    Object.keys(all.value[code] ?? {})
      .filter((key) => key.includes(prefix))
      .map((key) => ({ label: textOf(code, key), value: key.replace(prefix, '') })),
})
