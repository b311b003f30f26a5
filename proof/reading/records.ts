/*
 * Flattens a building's schedules, shortcuts, groups and units into one map of strings, so that
 * two snapshots can be compared without walking objects. `recordsOf` takes a snapshot, and
 * `between` lists the keys whose text differs, including those found on one side only. The other
 * helpers rely on the key format, with sort and id as the first two words, and on values being
 * JSON.
 */
import type { QuickControl } from '@/api/calls/shortcuts'
import { asked } from '../../cloud/asked'
import type { Building } from '../../cloud/model/machines'
import type { Person } from '../../cloud/people'
import { timetableOf } from '../../cloud/schedules/timetable'

/** All that people keep in a building, fact by fact: "schedule 1001000001 name" is "Working hours". */
export type Records = ReadonlyMap<string, string>

export async function recordsOf(building: Building, who: Person): Promise<Records> {
  const facts = new Map<string, string>()
  // Lists are sorted in a copy, so a mere change of order is no difference; null and undefined
  // become "", the same as an empty text.
  const note = (record: string, told: object) => {
    for (const [name, value] of Object.entries(told))
      facts.set(`${record} ${name}`, JSON.stringify((Array.isArray(value) ? value.toSorted() : value) ?? ''))
  }
  for (const { id, commands, name, on, startDate, endDate, ...when } of timetableOf(building).list) {
    const { alwaysEnable, repeatMode, scheduleRule, excludeDate, ignoreHoliday } = when
    const days = { startDate, endDate, alwaysEnable, repeatMode, scheduleRule, excludeDate, ignoreHoliday }
    note(`schedule ${id}`, { name, on, ...days })
    // The schedule's id stays second in the key, so `idsIn` counts "schedule 7 command 3 on" under
    // schedule 7.
    for (const { id: own, on, runTime, propertyList, deviceType, nids, query } of commands)
      note(`schedule ${id} command ${own}`, { on, runTime, propertyList, deviceType, nids, query })
  }
  const { data } = await asked('postQuickControlList', { projectId: building.site.id }, who)
  // An answer without data counts as no shortcuts.
  for (const { id, name, onOff, icon, remark, deviceNids, context } of (data ?? []) as QuickControl[])
    note(`shortcut ${id}`, { name, onOff, icon, remark, deviceNids, context })
  for (const { id, name, parentId } of building.groups.values()) note(`group ${id}`, { name, parentId })
  // Elevators keep their power under another setting, but the fact is called `power` for every
  // unit.
  for (const { nid, name, groupId, settings } of building.units.values())
    note(`unit ${nid}`, { name, groupId, power: settings[building.main === 'elevator' ? 'acStatus' : 'onOff'] })
  return facts
}

/** the ids of all records of one sort */
export const idsIn = (records: Records, sort: string) => [
  ...new Set([...records.keys()].flatMap((fact) => (fact.startsWith(`${sort} `) ? fact.split(' ')[1]! : []))),
]

/** The facts that differ. */
export const between = (before: Records, now: Records): string[] =>
  [...new Set([...before.keys(), ...now.keys()])].filter((fact) => before.get(fact) !== now.get(fact))

/** `record` is its sort and id: "group 10011" */
export const nameOf = (records: Records, record: string) => JSON.parse(records.get(`${record} name`)!) as string
