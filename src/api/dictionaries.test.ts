/*
 * Runs the dictionary loader through a failing cloud, a recovered one, a restart and a language
 * switch, on one faked clock and one stubbed `fetch`; each step needs the state left by the last.
 */
import { expect, test, vi } from 'vitest'
import { allTexts, switchLang } from '@/locale'
import { dict, loadDictionaries } from './dictionaries'

test('codes have names without any dictionary; those that do not come are asked for ever more rarely', async () => {
  vi.useFakeTimers()
  await allTexts()
  const texts = (texts: object) => Response.json({ success: true, data: texts })
  const states = [
    { value: '1', i18nValue: { 'en-US': 'Works', 'zh-CN': '工作' } },
    { value: '3', i18nValue: { 'en-US': 'Switched off' } },
    { value: '9', i18nValue: { 'en-US': 'Asleep' } },
  ]
  // The loader never looks at the status: HTML makes `json()` reject, and that counts as lost.
  const asked = vi.fn(async (_: string) => new Response('<h1>Not found</h1>', { status: 404 }))
  vi.stubGlobal('fetch', asked)
  await loadDictionaries()
  expect(dict('deviceStatus').text(3)).toBe('Off')
  expect(dict('allEnumList').list('heatpump-masterType-')).toContainEqual({ label: 'Heat pump', value: 'heatingUnit' })
  const atOnce = asked.mock.calls.length
  // Pauses triple from one minute, so retries fall at minutes 1, 4, 13 and 40: five rounds in the
  // hour, below six.
  await vi.advanceTimersByTimeAsync(3_600_000)
  expect(asked.mock.calls.length / atOnce).toBeLessThan(6)

  asked.mockImplementation(async (url) => texts(url.includes('code=deviceStatus') ? states : []))
  // The next retry, at minute 121, falls in this span.
  await vi.advanceTimersByTimeAsync(2 * 3_600_000)
  expect(dict('deviceStatus').text(3)).toBe('Switched off')
  const untilNow = asked.mock.calls.length
  await loadDictionaries() // the next start, on the same day
  expect(asked).toHaveBeenCalledTimes(untilNow)

  await switchLang('cn') // the cloud's Chinese word, the app's own, the cloud's English one
  expect([1, 3, 9].map((state) => dict('deviceStatus').text(state))).toEqual(['工作', '关机', 'Asleep'])
  // Whole-number keys come in ascending order, so index 1 is "3".
  expect(dict('deviceStatus').list()[1]).toEqual({ label: '关机', value: '3' })
})
