/*
 * Checks the list of last names, then the sheet itself: what it does with an empty name, a new one
 * and an unchanged one. Its elements are looked up in the document, not through the wrapper.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { expect, it, vi } from 'vitest'
import { notices } from '@/shell/notices'
import { withName } from './nameSheet'
import NameSheet from './NameSheet.vue'

// G pushes out F, the seventh. C is cut to six while it still stands there twice, so five remain.
it.each([
  ['G', ['A', 'B', 'C', 'D', 'E', 'F'], ['G', 'A', 'B', 'C', 'D', 'E']],
  ['C', ['A', 'B', 'C', 'D', 'E', 'F'], ['C', 'A', 'B', 'D', 'E']],
])('%s comes first and stands there once', (name, names, result) => expect(withName(name, names)).toEqual(result))

it('refuses an empty name with the reason, and stays open', async () => {
  document.body.innerHTML = '<div id="overlays"></div>'
  const save = vi.fn(async () => true)
  const sheet = mount(NameSheet, { props: { open: true, hint: 'Name it', save }, attachTo: document.body })
  await flushPromises()
  const done = () => document.querySelector<HTMLElement>('.ok')!.click()
  done()
  await flushPromises()
  expect([notices.toast?.text, save.mock.calls.length, sheet.emitted('update:open')]).toEqual(['Name it', 0, undefined])
  const input = document.querySelector('input')!
  // Setting the value from a script fires no event, so the input event is sent by hand.
  input.value = ' Lab '
  input.dispatchEvent(new Event('input'))
  done()
  await flushPromises()
  // The blanks around the name are gone before it is saved.
  expect(save).toHaveBeenCalledWith('Lab')
  expect(sheet.emitted('update:open')).toEqual([[false]])
})

it('takes the old name as it is, whatever the rule of today says', async () => {
  document.body.innerHTML = '<div id="overlays"></div>'
  const save = vi.fn(async () => true)
  // This rule refuses whatever it is asked about, yet the unchanged name closes the sheet without
  // a save.
  const wrong = () => 'no blanks'
  const sheet = mount(NameSheet, { props: { open: true, name: 'Office 1.01', wrong, save }, attachTo: document.body })
  await flushPromises()
  document.querySelector<HTMLElement>('.ok')!.click()
  await flushPromises()
  expect([save.mock.calls.length, sheet.emitted('update:open')]).toEqual([0, [[false]]])
})
