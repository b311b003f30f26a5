import { mount } from '@vue/test-utils'
import { defineComponent, h, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { newHooks, providePage } from '@/shell/page'
import { lookAtClock } from '@/utils/time'
import { newcomers, useChange } from './change'
import { api, CallError } from './client'
import { tellChange } from './fresh'
import { useLoad } from './load'

beforeEach(() => void vi.useFakeTimers({ now: Date.UTC(2026, 11, 31, 20) }))
afterEach(() => void vi.useRealTimers())

/** A component on a page that can be covered, as it stands there when its setup has run. */
function onPage<T>(setup: () => T, isOpen = () => true) {
  const shown = ref(true)
  const hooks = newHooks()
  let made!: T
  const Part = defineComponent(() => {
    made = setup()
    return () => null
  })
  const page = mount(
    defineComponent(() => {
      providePage({ route: '', query: {}, shown, onTop: shown, scroller: ref(), hooks, close: () => undefined, isOpen })
      return () => h(Part)
    }),
  )
  const turnTo = async (now: boolean) => {
    shown.value = now
    await nextTick()
    await vi.advanceTimersByTimeAsync(200)
  }
  return { made, turnTo, hooks, leave: () => page.unmount() }
}
const wait = (ms: number) => vi.advanceTimersByTimeAsync(ms)

test('what is shown is asked for again when it may be true no longer, and only then', async () => {
  const ask = vi.fn(async () => ({ data: { on: true } }))
  const { made, turnTo, leave } = onPage(() => useLoad(ask))
  await turnTo(false)
  await turnTo(true)
  expect(ask).toHaveBeenCalledTimes(0) // the page has not asked yet
  await made.run()
  const seen = made.data.value
  await wait(60_000)
  lookAtClock() // for the first time
  await wait(200)
  expect(ask).toHaveBeenCalledTimes(1)

  await turnTo(false)
  tellChange()
  await wait(60_000)
  expect(ask).toHaveBeenCalledTimes(1) // nobody looks
  await turnTo(true)
  expect(ask).toHaveBeenCalledTimes(2)
  expect(made.data.value).toBe(seen) // nothing is drawn anew for the same answer

  tellChange()
  await made.run() // the page asks by itself after its change
  await wait(1000)
  expect(ask).toHaveBeenCalledTimes(3)

  tellChange({ obeyed: true })
  await wait(1000)
  expect(ask).toHaveBeenCalledTimes(3) // machines take a moment
  ask.mockResolvedValue({ data: { on: false } })
  await wait(5000)
  expect([ask.mock.calls.length, made.data.value]).toEqual([4, { on: false }])
  ask.mockResolvedValue({ data: { on: true } }) // others take ten seconds
  await wait(60_000)
  expect(made.data.value).toEqual({ on: true })

  ask.mockClear()
  await wait(24 * 3_600_000) // past midnight, wherever the phone is
  lookAtClock()
  await wait(200)
  expect(ask).toHaveBeenCalledTimes(1)

  const beside = onPage(() => useChange(async () => ({ success: true })))
  await beside.made.run()
  await wait(200)
  expect(ask).toHaveBeenCalledTimes(2)
  leave()
})

test('old values stay until the line is back; what is there no longer goes', async () => {
  const ask = vi.fn(async () => ({ data: 1 }))
  const { made, turnTo, leave } = onPage(() => useLoad(ask))
  await made.run()
  ask.mockRejectedValueOnce(new CallError('no answer'))
  await turnTo(false)
  await turnTo(true)
  expect([made.data.value, made.failed.value]).toEqual([1, false])
  ask.mockResolvedValue({ data: 2 })
  await wait(6000)
  expect(made.data.value).toBe(2)
  ask.mockRejectedValue(new CallError('gone', { success: false, errorCode: 404 }))
  await turnTo(false)
  await turnTo(true)
  expect([made.data.value, made.failed.value]).toEqual([undefined, true])
  leave()
})

test.each([
  ['its answer is lost, but it was carried out', 'kept', { ending: 'done', data: 7 }, 1],
  ['it never arrived', 'lost', { ending: 'refused' }, 0],
  ['nobody can look', 'silent', { ending: 'unheard' }, 1],
] as const)('a change ends truly when %s', async (_, line, ending, records) => {
  const store: string[] = []
  let up = line !== 'silent'
  const save = vi.fn(async (name: string) => {
    if (line !== 'lost' || save.mock.calls.length > 1) store.push(name)
    if (save.mock.calls.length === 1) throw new CallError('no answer')
    return { data: 7 }
  })
  const found = async (name: string) => {
    if (!up) throw new CallError('no answer')
    return store.includes(name) ? { data: 7 } : undefined
  }
  const { made, hooks, leave } = onPage(() => useChange(save, { found }))
  const first = made.run('Night')
  expect(await made.run('Night')).toEqual({ ending: 'refused' }) // a second tap
  expect((hooks.hold[0] as () => boolean)()).toBe(true) // nobody leaves meanwhile
  await wait(10_000)
  expect(await first).toEqual(ending)
  expect(store).toHaveLength(records)
  up = true
  if (ending.ending !== 'done') expect(await made.run('Night')).toEqual({ ending: 'done', data: 7 })
  expect(store).toHaveLength(1) // never a second one
  leave()
})

test('nobody is held by a line that swallows answers, and what comes late leads nowhere', async () => {
  let open = true
  let answer!: (answer: object) => void
  const ask = () => new Promise<object>((resolve) => (answer = resolve))
  const { made, hooks, leave } = onPage(
    () => useChange(ask),
    () => open,
  )
  const ended = made.run()
  const held = () => (hooks.hold[0] as () => boolean)()
  await wait(3000)
  expect(held()).toBe(true)
  await wait(12_000)
  expect(held()).toBe(false)
  open = false
  answer({ success: true })
  expect(await ended).toEqual({ ending: 'refused' })
  leave()
})

test.each([
  ['is set, and the first answer was lost', 'kept', { ending: 'refused' }, 2],
  ['is set on something that is gone', 'gone', { ending: 'refused' }, 1],
  ['is set, and only the second try is refused', 'busy', { ending: 'unheard' }, 4],
] as const)('what can be sent twice ends truly when it %s', async (_, line, ending, calls) => {
  let there = line !== 'gone'
  const errorCode = line === 'busy' ? 400 : 404
  const call = vi.fn(async () => {
    if (!there) throw new CallError('refused', { success: false, errorCode, errorMsg: 'It cannot be' })
    there = false
    throw new CallError('no answer')
  })
  const { made, leave } = onPage(() => useChange(call, { again: true }))
  const run = made.run()
  await wait(10_000)
  expect(await run).toMatchObject(ending)
  expect(call).toHaveBeenCalledTimes(calls)
  leave()
})

test('switches that are tapped in a row are turned one after the other, a double tap once', async () => {
  const stored: string[] = []
  const call = async (name: string) => {
    await new Promise((done) => setTimeout(done, 1500))
    stored.push(name)
    return { success: true }
  }
  const { made, leave } = onPage(() => useChange(call, { again: true }))
  const ended = ['a', 'b', 'b', 'c'].map((name) => made.run(name))
  await wait(10_000)
  expect((await Promise.all(ended)).map(({ ending }) => ending)).toEqual(['done', 'done', 'refused', 'done'])
  expect(stored).toEqual(['a', 'b', 'c'])
  leave()
})

test.each([
  ['is told', false, { ending: 'done', data: 7 }],
  ['is refused', true, { ending: 'unheard' }],
])('a record is made where the list of the others %s', async (_, refuses, ending) => {
  const stored: { id: number; name: string }[] = [{ id: 1, name: 'Night' }]
  const others = newcomers(async () => {
    if (refuses) throw new CallError('refused', { success: false, errorCode: 404, errorMsg: 'Not for you' })
    return stored
  })
  let loses = true
  async function save(name: string) {
    await others.count()
    stored.push({ id: 6 + stored.length, name })
    if (loses) throw new CallError('no answer')
    return { data: 8 }
  }
  const found = async (name: string) =>
    (await others.since()).some((one) => one.name === name) ? { data: 7 } : undefined
  const { made, leave } = onPage(() => useChange(save, { found }))
  const first = made.run('Night')
  await wait(10_000)
  expect(await first).toEqual(ending)
  expect(stored).toHaveLength(2)
  loses = false // whoever was told that nobody knows can look, and try again
  expect((await made.run('Day')).ending).toBe('done')
  leave()
})

test('a dead line holds a page for two minutes at most', async () => {
  let held = 0
  vi.spyOn(AbortSignal, 'timeout').mockImplementation((ms) => {
    held += ms
    return AbortSignal.abort()
  })
  vi.stubGlobal('fetch', async (_: string, { signal }: { signal: AbortSignal }) => signal.throwIfAborted())
  const { made, leave } = onPage(() => useChange(api.deleteMember, { again: true }))
  const run = made.run({ id: '3' })
  await wait(10_000)
  expect(await run).toEqual({ ending: 'unheard' })
  expect(held).toBeLessThan(120_000)
  leave()
  vi.restoreAllMocks()
})
