/*
 * Groups conflicts by schedule, in the order in which each first appears, and turns every group
 * into names, times and a reason to show.
 */
import type { ScheduleConflict } from '@/api/calls/schedules'
import { namesOf } from '@/features/control/send'
import { t } from '@/locale'
import { session } from '@/store/session'
import { getTZLabel } from '@/utils/time'

/** Conflicts in words, with one entry for each of the other schedules. */
export function othersIn(conflicts: readonly ScheduleConflict[]) {
  // One unit can clash at several times: w1 at 08:00 and 09:00 counts as one unit with two times.
  const found = new Map<string, { first: ScheduleConflict; units: Map<string, string>; times: Set<string> }>()
  for (const one of conflicts) {
    const other = found.get(one.scheduleId) ?? { first: one, units: new Map(), times: new Set() }
    other.units.set(one.nid, one.devName)
    other.times.add(one.runTime)
    found.set(one.scheduleId, other)
  }
  return [...found.values()].map(({ first, units, times }) => {
    // Without a name to show, a general text stands in.
    const name = first.scheduleDto?.name
    return {
      first,
      names: namesOf(
        Array.from(units, ([nid, one]) => ({ nid, name: one })),
        3,
      ),
      times: getTZLabel(session.project.value, [...times].sort().join(', ')),
      why: name
        ? t(units.size > 1 ? 'schedule.takenMany' : 'schedule.taken', { name })
        : t('page.zef.schedule.detail.conflictLabel'),
    }
  })
}
