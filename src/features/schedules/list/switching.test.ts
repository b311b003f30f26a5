/*
 * Drives `turn` of `useSwitches` with a stubbed kind to see when it asks before units stay on over
 * the weekend. The weekday record runs through the re-read, the conflict check and the nights
 * question; cancelling that question must keep the switching call from being sent.
 */
import { expect, it, vi } from 'vitest'
import type { ScheduleRecord } from '@/api/calls/schedules'
import { openDialogs } from '@/shell/dialogs'
import type { SwitchedKind } from '../kind'
import { useSwitches } from './switching'

/** On weekdays 08:00 ON, 12:00 OFF, 13:00 ON, 19:00 OFF; those of `off` are switched off. */
const record = (status: string, off: readonly string[]) =>
  ({
    id: '7',
    name: 'Offices',
    status,
    startTime: '2024-01-01 00:00:00',
    endTime: '2024-12-31 00:00:00',
    alwaysEnable: true,
    scheduleRule: '0 0 0 ? * 1,2,3,4,5',
    repeatMode: 0,
    scheduleTaskDtos: ['08:00', '12:00', '13:00', '19:00'].map((runTime, i) => ({
      id: runTime,
      status: off.includes(runTime) ? 'DISABLE' : 'ENABLE',
      context: JSON.stringify({
        runTime,
        deviceNids: ['a'],
        propertyList: [{ name: 'onOff', value: i % 2 ? '0' : '1' }],
      }),
    })),
  }) as unknown as ScheduleRecord

it.each<[deed: string, on: boolean, command: string | undefined, off: string[], asks: boolean, status?: string]>([
  ['the last OFF of the day off', false, '19:00', [], true],
  ['that of a schedule that is off itself', false, '19:00', [], false, 'DISABLE'],
  ['an ON off', false, '13:00', [], false],
  ['an OFF that another one follows', false, '12:00', [], false],
  ['the last ON on, which nothing ends', true, '13:00', ['13:00', '19:00'], true],
  ['an OFF on', true, '12:00', ['12:00', '19:00'], false],
  ['the whole schedule on', true, undefined, ['19:00'], true, 'DISABLE'],
  ['the whole schedule off', false, undefined, ['19:00'], false],
])('switching %s asks if units then stay on over the weekend', async (_, on, command, off, asks, status = 'ENABLE') => {
  const now = record(status, off)
  const done = vi.fn(async () => ({ success: true }))
  const kind = {
    types: {},
    calls: {
      // Gives back the very record on screen, so the re-read finds the schedule and command
      // unchanged.
      read: async () => ({ data: now }),
      conflicts: async () => ({ data: [] }),
      enable: done,
      enableCommand: done,
    },
  } as unknown as SwitchedKind
  // Not awaited yet: where a question comes up, `turn` stays pending until the dialog below is
  // answered.
  const turned = useSwitches(
    kind,
    () => now,
    async () => undefined,
  ).turn(on, { command })
  if (asks) {
    await vi.waitFor(() => expect(openDialogs).toHaveLength(1))
    expect(openDialogs[0]!.title).toBe('schedule.staysOn')
    // Cancelling makes `sureOfRest` false, so `send` returns before it reaches `done`.
    openDialogs[0]!.answer('cancel')
  }
  // In a row that should not ask, an unexpected dialog would leave this pending and time the test
  // out.
  await turned
  expect(done).toHaveBeenCalledTimes(asks ? 0 : 1)
})
