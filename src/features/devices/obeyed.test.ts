/*
 * Mounts a component that uses whenObeyed under a page whose shown flag the test switches, and
 * counts the looks on fake time. The order of command, hiding and waiting decides the count, since
 * hiding clears the timer and showing runs the check again.
 */
import { mount } from '@vue/test-utils'
import { defineComponent, h, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { newHooks, providePage } from '@/shell/page'
import { unitsChanged } from './handover'
import { whenObeyed } from './obeyed'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('after a command a list looks again when it is seen, and once more when the units have obeyed', async () => {
  const shown = ref(true)
  const look = vi.fn()
  const List = defineComponent(() => {
    whenObeyed(look)
    return () => null
  })
  const page = mount(
    defineComponent(() => {
      providePage({ route: '', query: {}, shown, onTop: shown, scroller: ref(), hooks: newHooks() })
      return () => h(List)
    }),
  )
  const turnTo = async (now: boolean) => {
    shown.value = now
    // The watcher on shown runs only with the next tick.
    await nextTick()
  }
  await turnTo(false)
  await turnTo(true)
  expect(look).toHaveBeenCalledTimes(0) // nothing was commanded

  unitsChanged.emit()
  await turnTo(false)
  await vi.advanceTimersByTimeAsync(1000)
  // Only 1000 of the 4000 ms have passed, so it looks at once and again 3000 ms later.
  await turnTo(true)
  expect(look).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(look).toHaveBeenCalledTimes(2)

  unitsChanged.emit()
  await turnTo(false)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(look).toHaveBeenCalledTimes(2) // nobody looks
  // The 4000 ms are long over, so this one look settles the command and no timer follows.
  await turnTo(true)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(look).toHaveBeenCalledTimes(3)
  page.unmount()
})
