/*
 * Sends one call with secrets in its address, body and answer, and reads what the log kept of it.
 */
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { forgetHandovers } from '@/shell/events'
import { send } from '@/shell/phone/http'
import { debugging } from './debugging'
import { logLines } from './pageLog'

test('the log shows calls without what would let others in', async () => {
  vi.stubGlobal('fetch', async () => Response.json({ success: true, data: 'new-session' }))
  debugging.value = true
  // The watcher that starts the log runs only after this tick.
  await nextTick()
  const body = JSON.stringify({ userName: 'marta', password: 'sealed', verificationCode: '123456' })
  const answer = await send('https://cloud.example/login?token=abc&type=1', { method: 'POST', body })
  expect(await answer.json()).toHaveProperty('data', 'new-session')
  // The entry is written after both bodies have been read, so later than the answer.
  await vi.waitFor(() => expect(logLines).toHaveLength(1))
  // The `s` flag lets the pattern run across the line breaks in an entry.
  expect(logLines[0]).toMatch(/POST \/login\?token=\*\*\*&type=1 200 .*marta.*"success":true/s)
  expect(logLines[0]).not.toMatch(/sealed|123456|new-session|abc/)
  forgetHandovers() // whoever signs in next
  expect(logLines).toEqual([])
})
