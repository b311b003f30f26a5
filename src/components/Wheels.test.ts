/*
 * Turns the wheels by keyboard and checks that the position follows the owner's `value`, not the
 * key press.
 */
import { mount } from '@vue/test-utils'
import { nextTick } from 'vue'
import { expect, test } from 'vitest'
import Wheels from './Wheels.vue'

const rows = (...values: number[]) => values.map((value) => ({ value, text: `${value}` }))
/**
 * The row a wheel stands on, counted from 0, as text.
 */
const at = (wheel: Element) => (wheel as HTMLElement).style.getPropertyValue('--at')

test('a turn gives what all wheels show, stops at the ends and is undone if the owner does not take it', async () => {
  // 9 is not on offer in the second wheel: it shows 5
  const wrapper = mount(Wheels<number>, {
    props: { columns: [rows(1, 2, 3), rows(5, 6)], value: [2, 9] },
    attachTo: document.body,
  })
  const [first, second] = wrapper.findAll('[role="spinbutton"]')
  expect(second!.attributes('aria-valuetext')).toBe('5')
  await first!.trigger('keydown', { key: 'PageUp' })
  // The second wheel reports the 5 it shows, not the 9 it was given; the 0 is the wheel that was
  // turned.
  expect(wrapper.emitted('turn')).toEqual([[[3, 5], 0]])
  await nextTick()
  expect(at(first!.element)).toBe('1')

  await wrapper.setProps({ value: [3, 5] })
  expect(at(first!.element)).toBe('2')
  // 3 is the last row, so there is nothing to turn to and no second event.
  await first!.trigger('keydown', { key: 'ArrowUp' })
  expect(wrapper.emitted('turn')).toHaveLength(1)
})
