/*
 * Mounts the sheet with small owners that hold its state in refs, and operates it through the
 * document as a user would. One test follows a draft from opening to Cancel or OK: the owner's
 * value changes only in `onOk`. The other tries three ways of closing, each while the sheet is
 * busy and while it is not.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { defineComponent, h, ref } from 'vue'
import { goBack } from '@/shell/layers'
import { newHooks, onHold, providePage } from '@/shell/page'
import Choices from './Choices.vue'
import Sheet from './Sheet.vue'

// The sheet's buttons are looked up in this element. A new one for each test also clears away what
// the last test left there.
beforeEach(() => void (document.body.innerHTML = '<div id="overlays"></div>'))

test('ticks belong to the opening: Cancel drops them, OK hands them over', async () => {
  const open = ref(false)
  const kept = ref([2])
  const rows = [1, 2, 3].map((value) => ({ value, name: `n${value}` }))
  mount(
    defineComponent(
      () => () =>
        h(
          Sheet<number[]>,
          {
            open: open.value,
            'onUpdate:open': (now: boolean) => void (open.value = now),
            value: kept.value,
            onOk: (now: number[]) => void (kept.value = now),
          },
          {
            // The list reads and writes the draft only, so a tick does not reach `kept` before OK.
            default: ({ draft, set }: { draft: number[]; set: (now: number[]) => void }) =>
              h(Choices<number>, { rows, picked: draft, multiple: true, 'onUpdate:picked': set }),
          },
        ),
    ),
    { attachTo: document.body },
  )
  const press = async (text: string) => {
    ;[...document.querySelectorAll<HTMLElement>('#overlays button')]
      .find((one) => one.textContent.includes(text))!
      .click()
    await flushPromises()
  }
  const ticked = () => [...document.querySelectorAll('[aria-checked="true"]')].map((one) => one.textContent)

  open.value = true
  await flushPromises()
  await press('n3')
  expect(ticked()).toEqual(['n2', 'n3'])
  await press('common.cancel')
  // The tick on n3 was visible a moment ago, yet the owner still has [2].
  expect([open.value, kept.value]).toEqual([false, [2]])

  open.value = true
  await flushPromises()
  expect(ticked()).toEqual(['n2'])
  // From the draft [2], this adds 1 and the next press takes 2 away, which leaves [1] for OK.
  await press('n1')
  await press('n2')
  await press('common.confirm')
  expect(kept.value).toEqual([1])
})

test('what was begun with OK cannot seem to be called off: until it has ended, the sheet stays', async () => {
  const [open, busy] = [ref(true), ref(true)]
  const form = defineComponent(() => {
    // Tells the page about the running work as well, apart from the `busy` prop that the sheet
    // gets.
    onHold(() => busy.value)
    return () =>
      h(
        Sheet,
        { open: open.value, busy: busy.value, 'onUpdate:open': (now: boolean) => void (open.value = now) },
        { default: () => 'a name' },
      )
  })
  const page = defineComponent(() => {
    const shown = ref(true)
    providePage({ route: '', query: {}, shown, onTop: shown, scroller: ref(), hooks: newHooks(), close: vi.fn() })
    // The form is a child, so its setup with `onHold` runs after `providePage` was called.
    return () => h(form)
  })
  mount(page, { attachTo: document.body })
  await flushPromises()
  const ways = {
    'the button': () => document.querySelector<HTMLElement>('.sheet-head button')!.click(),
    'the back key': () => void goBack(),
    // The event does not bubble by default, so it is sent to the overlay itself.
    Escape: () => document.querySelector('.overlay')!.dispatchEvent(new KeyboardEvent('keydown', { key: 'Escape' })),
  }
  for (const [name, close] of Object.entries(ways)) {
    // Busy comes first and must leave the sheet open; idle must close it. So `now` is also the
    // expected value of `open`.
    for (const now of [true, false]) {
      open.value = true
      busy.value = now
      await flushPromises()
      close()
      await flushPromises()
      // The name is compared along with the state so that a failure tells which way of closing it
      // was.
      expect([name, open.value]).toEqual([name, now])
    }
  }
})
