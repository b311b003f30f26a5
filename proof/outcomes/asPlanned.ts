import type { ControlItem } from '@/api/calls/control'
import { tasksOf } from '../../cloud/building/commands'
import type { Building, Unit } from '../../cloud/model/machines'
import type { Judge, Plan } from '../moments'
import { sorted } from '../reading/meant'

/** A schedule or shortcut that has run has given exactly the ticked machines the commands that the screen showed. */
export function asPlanned(building: Building): Judge {
  const plans: Plan[] = []
  return {
    planned: (plan) => void plans.push(plan),
    over() {
      for (const { name, byHand, commands } of plans) {
        const tasks = tasksOf(building.site.id).filter((task) => task.of === name)
        if (byHand && !tasks.length) continue
        const ran = tasks.map(({ steps, controls }) =>
          textOf(
            steps.map(({ unit }) => unit),
            controls,
          ),
        )
        const meant = commands.map(({ nids, shown }) =>
          textOf(
            nids.map((nid) => building.units.get(nid)!),
            shown,
          ),
        )
        if (ran.toSorted().join() !== meant.toSorted().join())
          return `"${name}" told\n  ${ran.join('\n  ')}\nbut the screen showed\n  ${meant.join('\n  ')}`
      }
      return undefined
    },
  }
}

/** Whether a machine knows several values of a setting. If it knows one only, the screen need not show it. */
const isOpen = ({ family, type }: Unit, name: string) =>
  family.abilities[name]?.labels?.filter(([, , , only]) => !only || only.includes(type.code)).length !== 1
function textOf(units: readonly Unit[], controls: readonly ControlItem[]): string {
  const told = controls.filter(({ name }) => units.some((unit) => isOpen(unit, name)))
  const nids = units.map(({ nid }) => nid)
  return `${sorted(told)} to ${nids.length}: ${nids.sort().join(' ')}`
}
