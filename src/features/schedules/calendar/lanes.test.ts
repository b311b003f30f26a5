/*
 * Follows a few schedules through eight days to check which lane `lanesOf` gives each of them.
 */
import { expect, it } from 'vitest'
import type { CalendarTask } from '@/api/calls/schedules'
import { lanesOf } from './lanes'

const times: Record<string, string> = { A: '08:00', B: '07:00', C: '06:00', D: '05:00', E: '09:00' }
const day = (names: string, i: number) => ({
  day: String(i + 1),
  normal: true,
  special: false,
  tasks: [...names].map((name) => ({ scheduleId: name, runTime: times[name] }) as CalendarTask),
})

it('keeps each schedule in its lane for as long as it runs', () => {
  const days = ['A', 'A', 'AB', 'ABC', 'ACDE', 'CE', '', 'E'].map(day)
  const shown = [...lanesOf(days).values()].map((lanes) =>
    lanes.map((bar) => (bar ? bar.task.scheduleId + (bar.begins ? '*' : '') : '-')).join(' '),
  )
  // On the fifth day D, earlier than E, takes the lane that B left; E finds none free and begins a
  // day later, in A's old lane.
  expect(shown).toEqual(['A* - -', 'A - -', 'A B* -', 'A B C*', 'A D* C', 'E* - C', '- - -', 'E* - -'])
})
