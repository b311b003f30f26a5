/*
 * Drives a mounted wizard through its buttons and its back hook, and checks the title shown, the
 * events sent and the questions put to the gate. Every test builds its own through `wizard`, which
 * stands in for the page around it.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { computed, defineComponent, h, ref } from 'vue'
import { expect, test, vi } from 'vitest'
import { newHooks, providePage } from '@/shell/page'
import Wizard from './Wizard.vue'
import WizardStep from './WizardStep.vue'

type Gate = (index: number, forward: boolean) => boolean | Promise<boolean>

/**
 * Mounts a page with one step per title. `extra` puts another step behind the first one later, and
 * `hooks` collects what the wizard registers with the page.
 */
function wizard(
  titles: readonly string[],
  props: { gate?: Gate; back?: () => boolean; single?: boolean; ready?: boolean } = {},
) {
  const hooks = newHooks()
  const extra = ref(false)
  const yes = computed(() => true)
  const page = defineComponent(() => {
    providePage({
      route: '',
      query: {},
      onTop: yes,
      shown: yes,
      scroller: ref(undefined),
      hooks,
      close: () => undefined,
    })
    return () =>
      h(Wizard, props, () => [
        h(WizardStep, { title: titles[0], key: 0 }),
        extra.value ? h(WizardStep, { title: 'extra', key: 'x' }) : null,
        ...titles.slice(1).map((title) => h(WizardStep, { title, key: title })),
      ])
  })
  const view = mount(page, { attachTo: document.body })
  const frame = view.findComponent(Wizard)
  return {
    hooks,
    extra,
    title: () => view.find('h1').text(),
    buttons: () => view.findAll('.foot button').length,
    // Gives only the wizard's own events, each with the arguments of all its calls.
    said: () => Object.entries(frame.emitted()).filter(([name]) => ['change', 'confirm', 'quit'].includes(name)),
    async press(which: 'next' | 'previous') {
      const all = view.findAll('.foot button')
      // The last button leads on, the first one back. On the first step there is only one.
      await all[which === 'next' ? all.length - 1 : 0]!.trigger('click')
      await flushPromises()
    },
  }
}

// The gate gets the index of the step being left and the direction. Going back from 1 works
// although it answers false.
test('goes to the end and back; the gate is asked each time, its answer counts forward only', async () => {
  let open = true
  const gate = vi.fn<Gate>(async () => open)
  const { title, buttons, press, said } = wizard(['a', 'b'], { gate })
  await flushPromises()
  expect([title(), buttons()]).toEqual(['a', 1])
  await press('next')
  expect([title(), buttons()]).toEqual(['b', 2])
  open = false
  await press('next')
  // Still the one change to step 1: the closed gate let no `confirm` out.
  expect(said()).toEqual([['change', [[1]]]])
  await press('previous')
  expect(title()).toBe('a')
  await press('next')
  expect(title()).toBe('a')
  expect(gate.mock.calls).toEqual([
    [0, true],
    [1, true],
    [1, false],
    [0, true],
  ])
})

test('one step confirms at once; two taps ask once', async () => {
  // Replaced by the resolver when the gate is asked, so the test decides when the answer comes.
  let answer = (_: boolean) => {}
  const gate = vi.fn<Gate>(() => new Promise((resolve) => (answer = resolve)))
  const { press, said } = wizard(['a'], { gate })
  await flushPromises()
  await press('next')
  // The first question is still open, so this tap is lost.
  await press('next')
  expect(gate).toHaveBeenCalledOnce()
  answer(true)
  await flushPromises()
  expect(said()).toEqual([['confirm', [[]]]])
})

// "extra" is mounted after "b" but stands before it on the page, and that place counts.
test('a step that appears later takes its place in the order', async () => {
  const { extra, press, title } = wizard(['a', 'b'])
  await flushPromises()
  extra.value = true
  await flushPromises()
  await press('next')
  expect(title()).toBe('extra')
})

test('the back key is the page’s first; then it leads back step by step, and out of the first', async () => {
  let dealtWith = true
  const { hooks, press, title } = wizard(['a', 'b'], { back: () => dealtWith })
  const back = async () => {
    // Calls the hook as the page would. True means that the back key was used up here, false that
    // the page may be left.
    const stays = await (hooks.back[0] as () => unknown)()
    await flushPromises()
    return [stays, title()]
  }
  await flushPromises()
  await press('next')
  // The page's own handler took the key, so the step stays.
  expect(await back()).toEqual([true, 'b'])
  dealtWith = false
  expect(await back()).toEqual([true, 'a'])
  expect(await back()).toEqual([false, 'a'])
})

// Without `ready` the tap does not even reach the gate.
test('a single step continues only when it is ready', async () => {
  const gate = vi.fn<Gate>(() => true)
  const { press, said } = wizard(['a'], { gate, single: true, ready: false })
  await flushPromises()
  await press('next')
  expect([gate.mock.calls, said()]).toEqual([[], []])
})
