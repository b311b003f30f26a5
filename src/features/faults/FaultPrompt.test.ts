/*
 * Plays one prompt through a sequence of answers, dismissals and returns to the page, on fake
 * time. The steps build on each other: each expectation depends on what was put away before it.
 */
import { mount } from '@vue/test-utils'
import { nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { tellChange } from '@/api/fresh'
import { newHooks, pageKey } from '@/shell/page'
import type { Project } from '@/store/keys'
import { session } from '@/store/session'
import FaultPrompt from './FaultPrompt.vue'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

test('who has put the faults away is left in peace until there is another one, or they come back', async () => {
  session.setProject({ id: 'a' } as Project)
  let faults = ['1']
  // Reads `faults` at each call, so assigning a new list changes the next answer.
  const ask = async () => ({
    data: faults.map((faultId) => ({ faultId, nid: faultId, deviceName: `Room ${faultId}` })),
  })
  // One ref serves as both `shown` and `onTop`, so leaving the page changes the two together.
  const shown = ref(true)
  const page = { route: '', query: {}, shown, onTop: shown, scroller: ref(undefined), hooks: newHooks() }
  const prompt = mount(FaultPrompt, { props: { ask }, global: { provide: { [pageKey as symbol]: page } } })
  const says = async () => {
    // Lets a second of timers and the promises between them run before looking; the result is
    // false without a prompt.
    await vi.advanceTimersByTimeAsync(1000)
    return prompt.find('aside').exists() && prompt.find('p').text()
  }
  const comeBack = async () => {
    shown.value = false
    // Without this wait, watchers would find `shown` unchanged and miss the absence.
    await nextTick()
    shown.value = true
  }
  const putAway = () => prompt.find('.icon-btn').trigger('click')

  expect(await says()).toBe('Room 1')
  await putAway()
  tellChange()
  expect(await says()).toBe(false)
  await comeBack()
  expect(await says()).toBe('Room 1')
  await putAway()
  faults = ['2']
  tellChange()
  expect(await says()).toBe('Room 2')
  faults = []
  await comeBack()
  expect(await says()).toBe(false)
})
