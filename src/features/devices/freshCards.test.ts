/*
 * Runs useFreshCards outside a component: unitSettled announces the end of a command, and the test
 * resolves each question about the unit by hand. Open questions are kept in the order asked, so an
 * early one can be answered while a later one waits. The checks look at what reaches list.replace
 * and when the card is outdated.
 */
import { createApp, effectScope, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { newHooks, pageKey } from '@/shell/page'
import { unitSettled } from '@/store/units'
import { useFreshCards } from './freshCards'

function cards(turns?: (unit: { on: boolean }) => boolean) {
  const answers: ((unit: { nid: string; on: boolean }) => void)[] = []
  const list = { rows: [{ nid: 'n1', on: false }], replace: vi.fn(), count: async () => {} }
  const app = createApp({})
  app.provide(pageKey, {
    route: '',
    query: {},
    shown: ref(true),
    onTop: ref(true),
    scroller: ref(),
    hooks: newHooks(),
    close() {},
  })
  const ask = () => new Promise<(typeof list.rows)[0]>((resolve) => answers.push(resolve))
  const isOutdated = effectScope().run(() => app.runWithContext(() => useFreshCards(list, ask, turns)))!
  return { answers, list, isOutdated }
}

test('a card that is commanded twice shows what the second command made of it, and takes no tap before', async () => {
  const { answers, list, isOutdated } = cards()
  unitSettled.emit({ nid: 'n1' })
  unitSettled.emit({ nid: 'n1' })
  // The second emit has put a new mark in the map, so this answer belongs to a replaced one and is
  // dropped.
  answers[0]!({ nid: 'n1', on: true }) // how it was after the first one
  await Promise.resolve()
  expect([list.replace.mock.calls, isOutdated('n1')]).toEqual([[], true])

  answers[1]!({ nid: 'n1', on: false })
  await vi.waitFor(() => expect(isOutdated('n1')).toBe(false))
  expect(list.replace.mock.calls).toEqual([[{ nid: 'n1', on: false }]])
})

test('a unit that takes its time to start can be tapped meanwhile, and is followed until it runs', async () => {
  vi.useFakeTimers()
  const { answers, list, isOutdated } = cards(({ on }) => !on)
  unitSettled.emit({ nid: 'n1' })
  answers[0]!({ nid: 'n1', on: false })
  // Still off, the unit stays in the map as known: it is not outdated, yet it is asked about a
  // second time.
  await vi.advanceTimersByTimeAsync(2500)
  expect([isOutdated('n1'), answers.length]).toEqual([false, 2])
  answers[1]!({ nid: 'n1', on: true })
  // Once it is on it leaves the map, so ten more seconds bring no third question.
  await vi.advanceTimersByTimeAsync(10_000)
  expect([list.replace.mock.lastCall, answers.length]).toEqual([[{ nid: 'n1', on: true }], 2])
  vi.useRealTimers()
})
