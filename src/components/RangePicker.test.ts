/*
 * Tests the rules for periods first as plain functions, then through the mounted panel. The panel
 * tests share a helper that mounts it closed, opens it and returns ways to press buttons and read
 * the two dates. Its buttons are looked up in the document under `#overlays`, so that element has
 * to exist before the panel is mounted.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { notices } from '@/shell/notices'
import { checkRange, parseRange, quickRange, type DateRange } from './RangePicker'
import RangePicker from './RangePicker.vue'

// Only whole months count: from 10 January, 9 August is still 6 months and some days, while 10
// August completes the 7th. Without a limit the length is not checked, and a single day is a valid
// period.
test.each([
  ['2024-01-10', '2024-07-10', 6, 'ok'],
  ['2024-01-10', '2024-08-09', 6, 'ok'],
  ['2024-01-10', '2024-08-10', 6, 'tooLong'],
  ['2024-01-10', '2030-08-10', undefined, 'ok'],
  ['2024-01-10', '2024-01-10', 6, 'ok'],
  ['2024-01-10', '2024-01-09', 6, 'order'],
])('from %s to %s with at most %s months: %s', (start, end, months, result) =>
  expect(checkRange({ start, end }, months)).toBe(result),
)

test('periods are read as written and counted back from today', () => {
  expect(parseRange('2024.01.01~2024.12.31')).toEqual({ start: '2024-01-01', end: '2024-12-31' })
  // One complete date is not a period: exactly two are needed.
  expect(parseRange('2024-1-1~')).toBeUndefined()
  expect(quickRange(3, new Date(2026, 4, 10))).toEqual({ start: '2026-02-11', end: '2026-05-10' })
  // A month before 31 March is cut to 28 February, and the added day makes it 1 March.
  expect(quickRange(1, new Date(2026, 2, 31))).toEqual({ start: '2026-03-01', end: '2026-03-31' })
})

describe('the panel', () => {
  beforeEach(() => {
    // Only `Date` is faked: `flushPromises` needs real timers to come to an end.
    vi.useFakeTimers({ now: new Date(2026, 4, 10), toFake: ['Date'] })
    document.body.innerHTML = '<div id="overlays"></div>'
  })
  afterEach(() => void vi.useRealTimers())

  const panel = async (value: DateRange) => {
    const wrapper = mount(RangePicker, {
      props: { open: false, value, quick: [1, 3], maxMonths: 6 },
      attachTo: document.body,
    })
    // The draft is filled on opening, so a change of `value` or of the clock shows after closing
    // and opening again.
    const reopen = async () => {
      await wrapper.setProps({ open: false })
      await wrapper.setProps({ open: true })
      await flushPromises()
    }
    await reopen()
    const press = async (text: string) => {
      // Takes the first button that contains the text; if there is none, the click throws and the
      // test fails.
      const button = [...document.querySelectorAll<HTMLElement>('#overlays button')].find((one) =>
        one.textContent.includes(text),
      )
      button!.click()
      await flushPromises()
    }
    const dates = () => [...document.querySelectorAll('.ends b')].map((one) => one.textContent)
    return { wrapper, press, dates, reopen }
  }

  test('refuses what is too long or the wrong way round and stays open', async () => {
    const { wrapper, press } = await panel({ start: '2025-01-01', end: '2026-01-01' })
    await press('common.confirm')
    // The first period was 12 months long against a limit of 6; this one ends before it starts. It
    // is handed over while the panel is closed, so the next opening picks it up.
    await wrapper.setProps({ value: { start: '2026-02-01', end: '2026-01-01' }, open: false })
    await wrapper.setProps({ open: true })
    await press('common.confirm')
    expect(notices.toast?.text).toBe('page.schedule.instruct.validDateRange')
    expect(wrapper.emitted('ok')).toBeUndefined()
    // Covers both attempts, since events add up over the life of the wrapper.
    expect(wrapper.emitted('update:open')).toBeUndefined()
  })

  test('free choice after a quick one begins today; a cancelled draft is gone at the next opening', async () => {
    const { press, dates, reopen } = await panel({ start: '2026-01-01', end: '2026-03-01' })
    await press('rencent3month')
    expect(dates()).toEqual(['2026-02-11', '2026-05-10'])
    await press('userDefine')
    // Both ends are today, neither the quick period nor the value that was handed in.
    expect(dates()).toEqual(['2026-05-10', '2026-05-10'])
    await reopen()
    expect(dates()).toEqual(['2026-01-01', '2026-03-01'])
  })

  test('quick periods are counted from the day of the opening', async () => {
    const { press, dates, reopen } = await panel({ start: '2026-01-01', end: '2026-03-01' })
    // Two days after the first opening: a period counted back then would still end on 10 May.
    vi.setSystemTime(new Date(2026, 4, 12))
    await reopen()
    await press('rencent1month')
    expect(dates()).toEqual(['2026-04-13', '2026-05-12'])
  })
})
