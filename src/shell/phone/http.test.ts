/*
 * Checks `send` for calls to another origin on a phone, with the native plugins replaced by mocks.
 * Android passes pieces to a callback, an iPhone gives one whole answer, and both must come out as
 * an ordinary `Response`.
 */
import { Capacitor } from '@capacitor/core'
import { afterEach, expect, test, vi } from 'vitest'
import { send } from './http'

/**
 * Hoisted because `vi.mock` is moved above the imports, and its factory needs these objects.
 */
const android = vi.hoisted(() => ({
  send: vi.fn(async (_: object, _hear: (piece: object) => void) => ''),
  stop: vi.fn(),
}))
const iphone = vi.hoisted(() => ({ request: vi.fn() }))
vi.mock('@capacitor/core', () => ({
  Capacitor: { isNativePlatform: () => true, getPlatform: vi.fn() },
  registerPlugin: (name: string) => (name === 'Http' ? android : iphone),
}))
const phone = (name: string) => vi.mocked(Capacitor.getPlatform).mockReturnValue(name)
const { request } = iphone
// Forgets recorded calls, so that `lastCall` and the call counts belong to one test.
afterEach(() => vi.clearAllMocks())

const CLOUD = 'https://cloud.example/x'
const base64 = (text: string) => Buffer.from(text).toString('base64')
/**
 * `over` is false, so the stream stays open and the second read waits until the abort rejects it.
 */
const piece = (text: string) => ({ status: 200, type: 'text/event-stream', bytes: base64(text), over: false })

test('Android hands an answer on as it comes, and is told when nobody wants the rest', async () => {
  phone('android')
  const page = new AbortController()
  const asked = send(CLOUD, { method: 'POST', body: '{}', signal: page.signal })
  // `send` first loads the phone's part by a dynamic import, so the plugin is called a little
  // later.
  await vi.waitFor(() => expect(android.send).toHaveBeenCalled())
  android.send.mock.lastCall![1](piece('on'))
  const reader = (await asked).body!.getReader()
  expect(Buffer.from((await reader.read()).value!).toString()).toBe('on')
  page.abort()
  await expect(reader.read()).rejects.toThrow()
  expect(android.stop).toHaveBeenCalledOnce()
})

test.each([
  ['application/json; charset=utf-8', { name: 'ü' }, '{"name":"ü"}'],
  ['text/event-stream', base64('data: ü'), 'data: ü'],
])('an iPhone hands %s on as it was sent', async (type, data, text) => {
  phone('ios')
  request.mockResolvedValue({ status: 200, headers: { 'content-type': type }, data, url: CLOUD })
  expect(await (await send(CLOUD, { method: 'POST', body: 'né' })).text()).toBe(text)
  // The body travels as base64 of its UTF-8 bytes: "né" is 6e c3 a9, which gives "bsOp".
  expect(request.mock.lastCall![0]).toMatchObject({ data: base64('né'), dataType: 'file' })
})

test('a time limit ends a call on an iPhone that never answers', async () => {
  phone('ios')
  // Never settles, so only the signal can end the call.
  request.mockReturnValue(new Promise(() => {}))
  await expect(send(CLOUD, { signal: AbortSignal.timeout(20) })).rejects.toThrow(/time/i)
})
