/*
 * Checks number gaps, plurals and the choice of a language against the real packs. The module
 * keeps its current language from case to case: the first case relies on the initial English, and
 * its `allTexts` makes each later switch load the complete pack.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { allTexts, languages, pick, switchLang, t, textLang } from './index'

afterEach(() => vi.unstubAllGlobals())

it('says one thing in the singular, none or many in the plural, and thousands apart', async () => {
  await allTexts()
  expect([0, 1, '1', 2, 10000].map((n) => t('page.device.selectDevice', { n }))).toEqual([
    'Selected 0 devices',
    'Selected 1 device',
    'Selected 1 device',
    'Selected 2 devices',
    'Selected 10,000 devices',
  ])
})

it.each([
  ['zh-TW', 'zh-Hant', 'zh-Hans', '首頁', '确定'],
  ['zh-CN', 'zh-Hans', 'zh-Hans', '首页', '确定'],
  ['eo', 'en', 'en', 'Home', 'OK'],
])('a phone set to %s begins in one language', async (language, code, told, home, ok) => {
  localStorage.removeItem('LANG')
  vi.stubGlobal('navigator', { language })
  expect(await switchLang('', true)).toBe(code)
  // For zh-TW the title of the tab comes from the language's own `tabs`, while the other text
  // falls back to the Simplified pack.
  expect([textLang(), t('pages.json.home'), t('common.confirm')]).toEqual([told, home, ok])
  expect(pick({ cn: '楼', en: 'Tower' })).toBe(told === 'en' ? 'Tower' : '楼')
})

it.each([
  ['cn', 'zh-Hans', '确定'],
  ['xy', 'xy-ZZ', 'OK'], // without a pack, so in English
  ['nobody knows it', 'en', 'OK'],
])('"%s" stands for %s', async (asked, code, ok) => {
  // `packs` was computed at import, so a language added now has none.
  Object.assign(languages, { 'xy-ZZ': { short: 'xy' } })
  expect([await switchLang(asked), t('common.confirm')]).toEqual([code, ok])
})
