/*
 * Mounts the panel with a parent's role played by the test: each update it emits is kept in
 * `filter` and handed back as its prop. The taps of a case therefore build on each other, as they
 * would on a real page.
 */
import { mount } from '@vue/test-utils'
import { expect, it } from 'vitest'
import { emptyFilter, type Filter } from './airUnits'
import StateFilter from './StateFilter.vue'

const kind = { locks: [] }

// texts are not loaded here, so that rows are found by their position: 4 states, then 8 modes
it.each([
  ['modes of running units', { status: '', runMode: [] }, [0, 4, 6], { status: '1', runMode: ['cool', 'heat'] }],
  ['another state drops them', { status: '1', runMode: ['cool'] }, [2], { status: '2', runMode: [] }],
  ['so does the same state', { status: '1', runMode: ['cool'] }, [0], { status: '', runMode: [] }],
  ['the last mode leaves the state', { status: '1', runMode: ['cool'] }, [4], { status: '1', runMode: [] }],
])('%s', async (_, given, taps, left) => {
  // The lock is part of the start and of every expected result, so a tap that resets more than
  // state and modes fails.
  let filter: Filter = { ...emptyFilter, ...given, locks: ['lockOn'] }
  const panel = mount(StateFilter, {
    props: {
      kind,
      modelValue: filter,
      'onUpdate:modelValue': (next: Filter) => void panel.setProps({ modelValue: (filter = next) }),
    },
  })
  // Rows 0 to 3 are states, so 4 is the first mode, "cool", and 6 the third, "heat". They are
  // looked up anew for each tap because the one before may have rendered them again.
  for (const row of taps) await panel.findAll('.row')[row]!.trigger('click')
  expect(filter).toEqual({ ...emptyFilter, ...left, locks: ['lockOn'] })
})

it('lets no mode be chosen for units that are off', () => {
  const panel = mount(StateFilter, { props: { kind, modelValue: { ...emptyFilter, status: '3' } } })
  expect(panel.find('.modes').attributes('inert')).toBeDefined()
})
