/*
 * Runs `useSchedule` against stubbed kinds to check which units end up chosen. One case switches
 * the type of a new schedule, answering the dialogs by hand; the other loads a stored schedule for
 * editing.
 */
import { flushPromises } from '@vue/test-utils'
import { effectScope } from 'vue'
import { expect, it } from 'vitest'
import { openDialogs } from '@/shell/dialogs'
import { session } from '@/store/session'
import { useSchedule } from './editing'
import type { ScheduleKind, Unit } from '../kind'

const unit = (nid: string, type: string): Unit => ({ nid, type, name: nid, sn: '' })
/**
 * Only Roof has a unit of type "heats", while both groups have "water".
 */
const groups = [
  { id: 1, name: 'Roof', groups: [], units: [unit('h1', 'heats'), unit('w1', 'water')] },
  { id: 2, name: 'Cellar', groups: [], units: [unit('w2', 'water')] },
]

it('is for units of one type, and another type takes neither their commands nor their place', async () => {
  session.setProject({ id: '1' } as never)
  const kind = { oneType: true, trees: [{ types: ['heats', 'water'], load: async () => groups }] }
  const schedule = effectScope().run(() => useSchedule(kind as unknown as ScheduleKind, { mode: 'add' }))!
  await flushPromises()
  const { ticks } = schedule.units.trees[0]!
  const chosen = () => schedule.units.chosen.value.map(({ nid }) => nid).join()
  // Until a type is chosen, no group is offered.
  expect(ticks.level()).toEqual([])

  // Nothing is chosen yet, so no question is asked and the type has changed before the next line
  // runs.
  void schedule.changeType('water')
  ticks.toggleShown()
  expect(chosen()).toBe('w1,w2')
  schedule.change({ commands: [{ key: 1, type: 'water', runTime: '08:00', orderName: '', items: [] }] })
  // The same type again returns early and must not empty the commands.
  void schedule.changeType('water')
  expect(schedule.draft.value.commands).toHaveLength(1)

  void schedule.changeType('heats')
  // The question is already open, as nothing is awaited before it. Cancelling leaves type, units
  // and commands alone.
  openDialogs.at(-1)!.answer('cancel')
  await flushPromises()
  expect([schedule.draft.value.masterType, chosen()]).toEqual(['water', 'w1,w2'])
  void schedule.changeType('heats')
  openDialogs.at(-1)!.answer('confirm')
  await flushPromises()
  expect([schedule.draft.value.commands, chosen()]).toEqual([[], ''])
  expect(ticks.level().map(({ name }) => name)).toEqual(['Roof'])
})

it('commands just the units that a stored schedule names, also if that says that they are all', async () => {
  const command = { deviceType: 'water', deviceNids: ['w1'], runTime: '08:00', propertyList: [] }
  // `isAll` is 1 although the command names only w1 and the tree also holds w2. Ticking by that
  // flag would command w2 on the next save.
  const record = {
    ...{ id: '7', name: 'Hall', startTime: '2026-01-01', endTime: '2099-01-01', deviceType: 'water', isAll: 1 },
    scheduleTaskDtos: [{ id: 1, status: 'ENABLE', context: JSON.stringify(command) }],
  }
  const kind = {
    trees: [{ types: ['water'], load: async () => groups }],
    types: { water: {} },
    calls: { read: async () => ({ data: record }) },
  }
  const schedule = effectScope().run(() => useSchedule(kind as unknown as ScheduleKind, { mode: 'edit', id: '7' }))!
  await flushPromises()
  expect(schedule.units.chosen.value.map(({ nid }) => nid)).toEqual(['w1'])
})
