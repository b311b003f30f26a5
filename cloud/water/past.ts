import type { Machine } from '../building/chiller'
import { abilities, command, markDone, whenDue } from '../building/commands'
import { HELPER, ordersOf, sendOrder } from '../building/repairs'
import { change } from '../building/units'
import type { Building } from '../model/machines'
import { now } from '../core/clock'
import { DAY, dayNumber, dayStart, firstDay, HOUR, weekOf } from './course'
import { isMachine } from './find'
import { isOpen, warningsOf } from './warnings'

const WEEKS = 9

/** Operators switched their chillers off on Friday evenings and on again on Monday mornings. */
function operated({ site }: Building, machines: readonly Machine[]) {
  const told = machines.filter((one) => one.role !== '2' && abilities('en', one.family, one).length)
  const monday = dayStart(firstDay(weekOf(dayNumber(now(), site.zone))), site.zone)
  const times = Array.from({ length: WEEKS }, (_, i) => monday - (WEEKS - 1 - i) * 7 * DAY).flatMap((week) => [
    ['i_start', week + 6 * HOUR] as const,
    ['i_stop', week + 4 * DAY + 19 * HOUR] as const,
  ])
  for (const [name, time] of times)
    for (const [i, machine] of told.entries()) {
      const at = time + i * 40_000
      if (at > now() - HOUR) return
      const task = command({ kind: 'one unit', units: [machine], controls: [{ name, value: '1' }], at })
      markDone(task)
      for (const { unit, outcome, endsAt } of task.steps) if (outcome === 'SUCCESS') change(unit, task.controls, endsAt)
    }
}

/** The after-sales helper had ordered repairs for warnings that are older than two weeks. */
function repaired(building: Building, machines: readonly Machine[]) {
  for (const machine of machines)
    for (;;) {
      // one after another: a repaired machine has other warnings
      const warning = warningsOf(machine).findLast((one) => isOpen(one) && one.at < now() - 14 * DAY)
      if (!warning) break
      sendOrder(building, [warning.id], { by: HELPER }, warning.at + 2 * DAY)
    }
  ordersOf(building).sort((a, b) => a.at - b.at)
}

const known = new WeakSet<Building>()
/** Makes up the past of a building, once. */
whenDue((building) => {
  if (known.has(building)) return
  known.add(building)
  const machines = [...building.units.values()].filter(isMachine)
  operated(building, machines)
  repaired(building, machines)
})
