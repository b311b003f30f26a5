/*
 * Checks that usage events of an Android phone reach the network only once the stored permission
 * is "1".
 */
import { expect, test, vi } from 'vitest'

test('an Android phone sends nothing of its user until that is allowed', async () => {
  vi.stubGlobal('navigator', { ...navigator, userAgent: 'Mozilla/5.0 (Linux; Android 14)', language: 'en' })
  const sent = vi.fn(async () => Response.json({}))
  vi.stubGlobal('fetch', sent)
  vi.useFakeTimers()
  // Imported after the stubs, because the module tests the user agent once, while it loads.
  const { mayCollect, usage } = await import('./usage')
  usage.record('predefine_pageview')
  mayCollect.set('2')
  usage.record('page_load_end')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(sent).not.toHaveBeenCalled()
  mayCollect.set('1')
  usage.record('page_load_end')
  await vi.advanceTimersByTimeAsync(60_000)
  expect(sent).toHaveBeenCalledOnce()
})
