import { expect, test, vi } from 'vitest'
import { allTexts, switchLang } from '@/locale'
import { dict, loadDictionaries } from './dictionaries'

test('states have names before the first dictionary comes, and it is asked for until it does', async () => {
  vi.useFakeTimers()
  await allTexts()
  const words = {
    deviceStatus: {
      1: { 'en-US': 'Works', 'zh-CN': '工作' },
      3: { 'en-US': 'Switched off' },
      9: { 'en-US': 'Asleep' },
    },
  }
  vi.stubGlobal(
    'fetch',
    vi
      .fn()
      .mockRejectedValueOnce(new TypeError('no line'))
      .mockImplementation(async () => Response.json(words)),
  )
  await loadDictionaries()
  expect(dict('deviceStatus').text(3)).toBe('OFF')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(dict('deviceStatus').text(3)).toBe('Switched off')
  expect(fetch).toHaveBeenCalledTimes(2)

  await switchLang('cn') // the cloud's Chinese word, the app's own, the cloud's English one
  expect([1, 3, 9].map((state) => dict('deviceStatus').text(state))).toEqual(['工作', '关机', 'Asleep'])
  expect(dict('deviceStatus').list()[1]).toEqual({ label: '关机', value: '3' })
})
