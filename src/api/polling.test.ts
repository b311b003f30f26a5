/*
 * Polls from a component inside a made-up page whose `shown` the tests switch, and counts the
 * questions while fake timers run. Mounting already asks once. The cases cover overlapping,
 * hidden, late and failed questions, and how `quiet` changes from one to the next.
 */
import { mount } from '@vue/test-utils'
import { defineComponent, h, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { CallError } from './client'
import { newHooks, providePage } from '@/shell/page'
import { usePolling } from './polling'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

function page(ask: Parameters<typeof usePolling>[0]) {
  const shown = ref(true)
  let again = async () => {}
  // Polling sits in a child, since `inject` in Vue finds what a component above has provided, not
  // what the component provides itself.
  const Inner = defineComponent(() => {
    again = usePolling(ask)
    return () => null
  })
  const wrapper = mount(
    defineComponent(() => {
      providePage({
        route: '',
        query: {},
        shown,
        onTop: shown,
        scroller: ref(),
        hooks: newHooks(),
        close: () => undefined,
      })
      return () => h(Inner)
    }),
  )
  return { shown, again: () => again(), leave: () => wrapper.unmount() }
}

test('one chain of questions, however often one is asked in between, and none while the page is not in front', async () => {
  const ask = vi.fn(async () => {})
  const { shown, again, leave } = page(ask)
  void again()
  void again()
  // One question from mounting and two from `again`. Just the newest sets a timer, so the next
  // ones follow at about 2000 and 4000 ms, which makes five.
  expect(ask).toHaveBeenCalledTimes(3)
  await vi.advanceTimersByTimeAsync(4100)
  expect(ask).toHaveBeenCalledTimes(5)

  shown.value = false
  await nextTick()
  await again()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(ask).toHaveBeenCalledTimes(5)

  shown.value = true
  await nextTick()
  expect(ask).toHaveBeenCalledTimes(6)
  leave()
  await vi.advanceTimersByTimeAsync(10_000)
  expect(ask).toHaveBeenCalledTimes(6)
})

test('a slow answer is waited for, also one that comes after the page was left; a failed one ends nothing', async () => {
  let end = (_error?: Error) => {}
  const ask = vi.fn(
    () => new Promise<void>((resolve, reject) => (end = (error) => (error ? reject(error) : resolve()))),
  )
  const { shown } = page(ask)
  // The pause begins with the answer, so 9 seconds without one bring no second question.
  await vi.advanceTimersByTimeAsync(9000)
  expect(ask).toHaveBeenCalledTimes(1)
  end(new CallError('no answer'))
  await vi.advanceTimersByTimeAsync(2000)
  expect(ask).toHaveBeenCalledTimes(2)

  // `end` belongs to the question asked last. Hiding the page makes that question outdated, so its
  // answer starts no timer.
  const late = end
  shown.value = false
  await nextTick()
  late()
  await vi.advanceTimersByTimeAsync(9000)
  expect(ask).toHaveBeenCalledTimes(2)
})

test('that the cloud is out of reach is said once, and again only after it was there; false ends the asking', async () => {
  const answers = [false, false, false, true, false, true]
  const told: unknown[] = []
  const { again } = page(async ({ quiet }) => {
    const comes = answers.shift()
    if (!quiet && !comes) told.push(answers.length)
    if (!comes) throw new CallError('no answer')
    return answers.length > 0
  })
  await vi.advanceTimersByTimeAsync(60_000)
  // The first failure leaves five answers and is told; the next two are quiet. The success in
  // fourth place ends the quiet, so the fifth question is told with one left. The sixth gives
  // false; a seventh would have added 0.
  expect(told).toEqual([5, 1])
  expect(answers).toEqual([])
  answers.push(true)
  // Asking by hand still works after the chain has ended.
  await again()
  expect(answers).toEqual([])
})
