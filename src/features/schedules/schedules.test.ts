/*
 * Checks how stored schedules become drafts and then the forms that are sent, and how calendar
 * days become list rows. Most cases call plain functions with hand-built records and dates, so no
 * cloud is needed. The two cases about the list as a whole run `useSchedules` in an effect scope
 * with a stubbed `period` call, and wait for its promise before they look at the result. The rest
 * pins down the date arithmetic behind left-out days, yearly periods and month sheets.
 */
import { flushPromises } from '@vue/test-utils'
import { effectScope } from 'vue'
import { describe, expect, it } from 'vitest'
import type { CalendarTask, ScheduleRecord } from '@/api/calls/schedules'
import { differs, draftOf, formOf, newDraft } from './wizard/draft'
import { termParts } from './wizard/merging'
import { withDay, rangeMarks } from './rule/except'
import type { ScheduleKind } from './kind'
import { rowsOf, standingTabs, useSchedules } from './list/list'
import { dateText } from '@/utils/dates'
import { addDays, monthsBetween, monthWeeks } from '@/utils/days'
import { comingPeriod, daysToLeaveOut } from './rule/terms'

/**
 * Each tuple becomes one stored command. The context has to be a JSON string because `draftOf`
 * parses it, and the null `excludeDate` shows that a draft turns it into an empty string.
 */
const record = (...commands: [id: string, runTime: string, type: string, nids: string[]][]) =>
  ({
    id: '7',
    name: 'Offices',
    startTime: '2024-05-01 00:00:00',
    endTime: '2024-06-30 00:00:00',
    scheduleRule: '0 0 0 ? * 1,2',
    repeatMode: 0,
    excludeDate: null as unknown as string,
    scheduleTaskDtos: commands.map(([id, runTime, deviceType, deviceNids]) => ({
      id,
      status: 'DISABLE',
      context: JSON.stringify({ runTime, deviceType, deviceNids, propertyList: [{ name: 'onOff', value: '0' }] }),
    })),
  }) as ScheduleRecord

/**
 * What is chosen now differs on purpose from what the records below store: "c" instead of "b", and
 * "h" instead of "x".
 */
const units = { indoor: ['a', 'c'], heatingUnit: ['h'] }
const unitsOf = (type: string) =>
  (units[type as 'indoor'] ?? []).map((nid) => ({ nid, sn: `sn-${nid}`, name: nid, type }))
const more = { projectId: '1', deviceType: 'indoor', isAll: 0 as const }

describe('a schedule that is saved', () => {
  it('sends every command with the days and the units of now, each type with its own', () => {
    const draft = draftOf(record(['1', '08:05', 'indoor', ['a', 'b']], ['2', '08:05', 'heatingUnit', ['x']]), false)
    // Only the draft's days are changed here. `formOf` works out the rule of every command again,
    // so 08:05 on days 6,7 gives "0 5 8 ? * 6,7", and the stored days 1,2 are gone.
    const form = formOf({ ...draft, scheduleRule: '0 0 0 ? * 6,7' }, more, unitsOf)
    expect(form).toMatchObject({ id: '7', startDate: '2024-05-01', excludeDate: '' })
    expect(form.taskInstructList).toMatchObject([
      {
        id: '1',
        status: 'DISABLE',
        scheduleRule: '0 5 8 ? * 6,7',
        deviceNids: ['a', 'c'],
        deviceSns: ['sn-a', 'sn-c'],
      },
      { id: '2', deviceNids: ['h'] },
    ])
  })

  it('is a new one when it was copied, and its commands stay switched off', () => {
    // With `copied` the draft loses its own id and those of its commands, while the status of each
    // command is carried over.
    const form = formOf(draftOf(record(['1', '08:05', 'indoor', ['a']]), true), more, unitsOf)
    expect(form).not.toHaveProperty('id')
    expect(form.taskInstructList[0]).not.toHaveProperty('id')
    expect(form.taskInstructList[0]).toMatchObject({ status: 'DISABLE' })
  })

  it('keeps a query for units until others are chosen', () => {
    const stored = record(['1', '08:05', 'heatingUnit', ['h']])
    const [task] = stored.scheduleTaskDtos!
    const query = { isQuery: true, hpControlDeviceQry: { masterType: 'heatingUnit' } }
    // The query sits inside the context string, so it has to be parsed, extended and written back.
    task!.context = JSON.stringify({ ...JSON.parse(task!.context), ...query })
    const sent = (...nids: string[]) =>
      formOf(draftOf(stored, false), more, () => nids.map((nid) => ({ nid, sn: '', name: nid, type: 'heatingUnit' })))
    expect(sent('h').taskInstructList[0]).toMatchObject(query)
    // `queryOf` compares the sorted units with those stored beside the query: "h" still matches,
    // while "h,i" does not and is sent as a plain list of units.
    expect(sent('h', 'i').taskInstructList[0]).not.toHaveProperty('isQuery')
  })

  it('notices commands that went to different units', () => {
    const of = (...nids: string[][]) =>
      differs(draftOf(record(...nids.map((one, i) => [`${i}`, `0${i}:00`, 'indoor', one] as never)), false).commands)
    // Units are sorted before they are compared, so a,b and b,a count as the same.
    expect([of(['a', 'b'], ['b', 'a']), of(['a'], ['a', 'b'])]).toEqual([false, true])
  })
})

it('lists each schedule of a period once, those that run again first', () => {
  // Shared by all calls of `task`, so the order of the days below matters: "now" names its units
  // on 30 April only, before the period starts, and its row must still count 2.
  const told = new Set<string>()
  const task = (scheduleId: string, ...dateRange: string[]) => {
    const deviceNids = told.has(scheduleId) ? [] : ['a', 'b'] // the cloud names the units of a schedule only once
    told.add(scheduleId)
    return {
      scheduleId,
      dateRange,
      runTime: scheduleId === 'over' ? '08:00' : '18:00',
      taskInstruct: { deviceNids },
    } as unknown as CalendarTask
  }
  const days = [
    { day: '2024-04-30', tasks: [task('now', '2024-04-30')] },
    { day: '2024-05-01', tasks: [task('old', '2024-05-01'), task('now', '2024-05-01', '2024-05-10')] },
    {
      day: '2024-05-02',
      tasks: [task('now', '2024-05-02', '2024-05-10'), task('today', '2024-05-09'), task('over', '2024-05-09')],
    },
    { day: '2024-06-01', tasks: [task('later', '2024-06-01')] },
  ].map((one) => ({ ...one, normal: true, special: false }))
  // The period is May, so "later" on 1 June gets no row. Today is given without a time: "over"
  // still counts as active on 9 May, just like "today", although it runs at 08:00.
  const rows = rowsOf(days, { start: '2024-05-01', end: '2024-05-31' }, '2024-05-09')
  expect(rows.map((row) => `${row.scheduleId} ${row.isActive} ${row.units}`)).toEqual([
    'now true 2',
    'today true 2',
    'over true 2',
    'old false 2',
  ])
})

it('picks days and spans that are left out', () => {
  const taps = ['2024-05-20', '2024-05-15', '2024-05-25', '2024-05-25']
  const entries: string[] = []
  // Each tap works on the entry that the previous one left. A second, earlier day still gives a
  // span in order, a tap after a finished span starts anew, and the same day twice makes a span of
  // one day.
  for (const day of taps) entries.push(withDay(entries.at(-1) ?? '', day))
  expect(entries).toEqual(['2024-05-20', '2024-05-15~2024-05-20', '2024-05-25', '2024-05-25~2024-05-25'])
  // Only the span from 15 to 20 May is passed on, so the 14th lies outside it and gets no marks.
  expect(
    ['2024-05-14', '2024-05-15', '2024-05-17', '2024-05-20'].map((day) => rangeMarks(entries.slice(1, 2), day)),
  ).toEqual([[], ['from', 'picked'], ['between'], ['to', 'picked']])
})

// The last two columns are the period that is running or comes next, and the days that can be left
// out. On 2026-12-23 a summer period has moved on to 2027, while one from November to March is
// still running across the new year. Days can be left out from today, or from the start if that is
// later, until the end of the period after it.
it.each([
  ['2024-06-01', '2024-08-31', '2026-07-01', '2026-06-01 2026-08-31', '2026-07-01 2027-08-31'],
  ['2024-06-01', '2024-08-31', '2026-12-23', '2027-06-01 2027-08-31', '2027-06-01 2028-08-31'],
  ['2024-11-01', '2025-03-31', '2026-12-23', '2026-11-01 2027-03-31', '2026-12-23 2028-03-31'],
])('every year from %s to %s is, on %s, %s, and %s can be left out', (startDate, endDate, today, coming, toCome) => {
  const yearly = { alwaysEnable: true, startDate, endDate }
  expect(Object.values(comingPeriod(yearly, today)).join(' ')).toBe(coming)
  expect(Object.values(daysToLeaveOut(yearly, today)).join(' ')).toBe(toCome)
  // Without `alwaysEnable` the dates stay as they are, even when they are long past.
  expect(comingPeriod({ startDate, endDate }, today)).toEqual({ start: startDate, end: endDate })
})

it('draws months in weeks from Sunday', () => {
  // February 2026 starts on a Sunday and fills exactly 4 weeks. May 2024 has 3 days before it, 34
  // in all, so 5 weeks; August 2026 has 6 before it, 37 in all, so 6.
  expect(['2026-02', '2024-05-15', '2026-08'].map((month) => monthWeeks(month).length)).toEqual([4, 5, 6])
  expect(monthWeeks('2024-05')[0]![0]).toMatchObject({ date: '2024-04-28', inMonth: false, weekend: true })
  expect(monthsBetween('2024-11-30', '2025-01-01')).toEqual(['2024-11', '2024-12', '2025-01'])
})

it('knows that nothing runs on days that the cloud leaves out', async () => {
  const kind = { calls: { period: async () => ({ data: [] }) } } as unknown as ScheduleKind
  const { known, rows } = effectScope().run(() => useSchedules(kind, false))!
  // Before the answer arrives, an empty list must not pass for a schedule without runs.
  expect(known.value).toBe(false)
  await flushPromises()
  expect([known.value, rows.value]).toEqual([true, []])
})

it('leads from an empty day to the last one of a schedule that has ended', async () => {
  // Counted from the real today, because `useSchedules` is given no date of its own.
  const [before, last, next] = [-4, -3, 5].map((many) => addDays(dateText('day'), many)) as [string, string, string]
  const task = (scheduleId: string, day: string) => ({ scheduleId, dateRange: [day], taskInstruct: { deviceNids: [] } })
  const days = [before, last].map((day) => ({ day, tasks: [task('over', day)] }))
  const period = async () => ({ data: [...days, { day: next, tasks: [task('later', next)] }] })
  const { nearest } = effectScope().run(() => useSchedules({ calls: { period } } as unknown as ScheduleKind, false))!
  await flushPromises()
  // Without a condition the day 3 days back wins over the one 5 days ahead. The first tab's
  // condition passes over the ended schedule and leads to the later one.
  expect([...standingTabs.map(({ has }) => nearest(has)), nearest()]).toEqual([next, last, last, last])
})

it('asks about every field of a schedule that two people have changed at once', () => {
  const asked = ['commands', ...termParts.flatMap(({ of }) => of)]
  // A field added to `newDraft` but to no part of `termParts` shows up here by name. Optional
  // fields that `newDraft` leaves out are not covered.
  expect(Object.keys(newDraft()).filter((field) => !asked.includes(field))).toEqual([])
})
