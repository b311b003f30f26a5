/*
 * Types into the temperature field and checks what is emitted: `change` carries the value to set,
 * `touch` the typed number when it lies outside 16 to 30. Unfinished input emits nothing until the
 * field is left.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import TempRow from './TempRow.vue'

/** `setValue` would also leave the field */
function type(text: string) {
  const row = mount(TempRow, { props: { value: '20', typed: true } })
  const field = row.get('input')
  field.element.value = text
  // Not awaited: the events are emitted while the input event is dispatched.
  void field.trigger('input')
  return { row, field }
}

it.each([
  ['25.5', ['25.5'], []],
  ['25,5', ['25.5'], []],
  ['5', ['16'], [5]], // can never become one of 16 to 30
  ['35', ['30'], [35]],
  ['2', [], []], // may become 25
  ['', [], []],
])('typing %j sets %j', (text, set, beyond) => {
  const { row } = type(text)
  expect(row.emitted('change')?.flat() ?? []).toEqual(set)
  expect(row.emitted('touch')?.flat() ?? []).toEqual(beyond)
})

it('what was only begun ends at the nearest limit', async () => {
  const { row, field } = type('2')
  // Leaving the field settles it: 2 is below 16, so 16 is set and shown with one decimal.
  await field.trigger('change')
  expect(row.emitted('change')).toEqual([['16']])
  expect(field.element.value).toBe('16.0')
})
