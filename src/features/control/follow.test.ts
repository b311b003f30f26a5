/*
 * Runs `sendAndFollow` on a fake clock, with commands whose record stays unreadable for a chosen
 * time. The tests check the outcome, the toast, how long the key stays under way and when
 * `unitSettled` fires.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { CallError } from '@/api/client'
import { unitSettled } from '@/store/units'
import { t } from '@/locale'
import { notices } from '@/shell/notices'
import { isUnderWay, sendAndFollow, type Command } from './follow'

beforeEach(() => {
  vi.useFakeTimers()
  // Shared by all tests: a toast left by an earlier one would break the check that none was shown.
  notices.toast = undefined
})
afterEach(() => void vi.useRealTimers())

/** a command whose record cannot be read for `silence` milliseconds, and then says that it was done */
function command(silence: number) {
  // Counted from the fake clock at creation, so call this inside a test, just before the command
  // is sent.
  const back = Date.now() + silence
  const send = vi.fn(async () => 'r1')
  const read: Command['read'] = async () => {
    if (Date.now() < back) throw new CallError('no answer')
    return { status: 'SUCCESS' }
  }
  return { key: 'n1', send, read }
}

test('a line that is gone for some seconds hides no outcome, and lets nobody command twice meanwhile', async () => {
  const first = command(20_000)
  const outcome = sendAndFollow(first)
  await vi.advanceTimersByTimeAsync(19_000)
  expect(isUnderWay('n1')).toBe(true)
  // The key is still held, so this returns at once without calling `send`.
  expect(await sendAndFollow(first)).toBeUndefined()
  expect(notices.toast).toBeUndefined()
  await vi.advanceTimersByTimeAsync(3000)
  expect(await outcome).toBe('done')
  expect(first.send).toHaveBeenCalledOnce()
  expect(isUnderWay('n1')).toBe(false)
})

test('whoever shows a unit looks again at the end of its command, once what was sent is settled', async () => {
  const heard: string[] = []
  unitSettled.on(({ nid }) => heard.push(`${nid} looks, ${isUnderWay(nid)}`))
  const outcome = sendAndFollow({ ...command(0), done: () => heard.push('done') })
  // `done` runs before the event, and the key is released only after it, hence "true".
  await vi.runAllTimersAsync()
  expect([await outcome, heard]).toEqual(['done', ['done', 'n1 looks, true']])
})

test('what cannot be followed any more is not called done or failed', async () => {
  const outcome = sendAndFollow(command(600_000))
  // Reads fail every second from 0; at 30,000 the silence is not yet above the limit, at 31,000 it
  // is.
  await vi.advanceTimersByTimeAsync(31_500)
  expect(await outcome).toBe('lost')
  expect(notices.toast?.text).toBeTruthy()
})

test('a command that was refused, or not answered, says that things are not as they seemed: whoever shows the unit hears of it', async () => {
  const seen: string[] = []
  unitSettled.on(({ nid }) => seen.push(nid))
  const { read } = command(0)
  const fails = (answer?: object) => async () => {
    throw new CallError('no', answer)
  }
  expect(await sendAndFollow({ key: 'refused', send: fails({ success: false }), read })).toBeUndefined()
  const unheard = sendAndFollow({ key: 'unheard', send: fails(), read })
  // Without an answer the event waits for `LOOKS[0]`, which must therefore exceed this second; a
  // refusal is told immediately.
  await vi.advanceTimersByTimeAsync(1000)
  expect([notices.toast?.text, isUnderWay('unheard'), seen], 'it may be obeying right now').toEqual([
    t('common.unheard'),
    true,
    ['refused'],
  ])
  await vi.runAllTimersAsync()
  expect([await unheard, seen]).toEqual([undefined, ['refused', 'unheard']])
})
