import { expect, test, vi } from 'vitest'
import { allTexts } from '@/locale'
import { dict, loadDictionaries } from './dictionaries'

test('states have names before the first dictionary comes, and it is asked for until it does', async () => {
  vi.useFakeTimers()
  await allTexts()
  const words = { deviceStatus: { 3: { 'en-US': 'Switched off' } } }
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
})
