/*
 * Mounts the sheet, taps days in May 2024 by their labels and compares what is emitted on
 * confirming.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import DaysSheet from './DaysSheet.vue'

beforeEach(() => {
  // The sheet's content is looked up in this element, not in the wrapper.
  document.body.innerHTML = '<div id="overlays"></div>'
  Element.prototype.scrollIntoView = vi.fn()
})

// A second tap extends only towards later days; an earlier one starts over, as does a tap on a
// finished span. Without taps the given value comes back.
test.each([
  [[], [10], ['2024-05-10']],
  [[], [10, 20], ['2024-05-10', '2024-05-20']],
  [[], [10, 5], ['2024-05-05']],
  [[], [10, 10], ['2024-05-10']],
  [['2024-05-01', '2024-05-03'], [20], ['2024-05-20']],
  [['2024-05-01', '2024-05-03'], [], ['2024-05-01', '2024-05-03']],
])('of %j taps on %j make %j', async (value, taps, days) => {
  const sheet = mount(DaysSheet, {
    props: { open: true, title: '', value, start: '2024-05-01' },
    attachTo: document.body,
  })
  await flushPromises()
  const tap = async (selector: string) => {
    document.querySelector<HTMLElement>(`#overlays ${selector}`)!.click()
    await flushPromises()
  }
  for (const day of taps) await tap(`[aria-label="2024-05-${String(day).padStart(2, '0')}"]`)
  await tap('.ok')
  expect(sheet.emitted('ok')).toEqual([[days]])
})
