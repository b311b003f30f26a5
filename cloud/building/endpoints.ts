/*
 * Answers the calls that list, count and command units, and loads the modules imported only for
 * their effect, such as `./details`, which registers its own handlers. A command passes from the
 * lookup of its units through `mayCommand` to `command`, which logs a task and returns before the
 * units have obeyed. The caller gets the task's id to ask for the outcome later. Only a command to
 * a single unit is refused here for a lock; among many, each held unit fails its own step.
 */
import type { BatchCommand, ControlItem } from '../../src/api/calls/control'
import { paged, refuse, say, serve, type Call } from '../core/serve'
import '../faults'
import '../groups'
import '../schedules'
import './details'
import './tasks'
import { buildingFor, rightsWith, siteOf } from '../projects'
import { abilities, command } from './commands'
import { counts, matching, modeCounts } from './filter'
import { familyFor, unitFor, unitsFor } from './find'
import { mayCommand } from './rights'
import { record } from './indoor'
import { brokenLock } from './locks'
import { partOf, tree } from './units'
import type { Unit } from '../model/machines'

/** The lock of a unit that a command would break, in words. */
const conflict = (call: Call, unit: Unit, controls: readonly ControlItem[]) => {
  // `words` holds the English and the Chinese text, in the order that `say` takes them.
  const broken = brokenLock(unit, controls)
  return broken && say(call, ...broken.words)
}

/** Gives one command to the listed units or, with `isAll`, to those that `all` finds. */
export function tellMany({ isAll, nidList, controls, projectId }: BatchCommand, call: Call, all: () => Unit[]): string {
  const site = siteOf(call, projectId)
  // `all` is a function so that the filter runs only when it is wanted; otherwise the listed units
  // are looked up within this project.
  const units = isAll === 1 ? all() : unitsFor(call, nidList, site.id)
  // `command` reads project and family from the first unit, so an empty list must not get that
  // far.
  if (!units.length) refuse(say(call, 'No unit is chosen', '没有选中设备'))
  mayCommand(call, controls, units)
  return command({ kind: 'many units', units, controls }).id
}

serve({
  getDeviceList(ask, call) {
    const units = matching(buildingFor(call, ask.projectId), ask)
    return paged(units, ask, (unit) => ({ ...record(unit), ...rightsWith(call, unit) }))
  },
  // Counts everything that the filter finds, not just one page of it.
  postRealtimeContractStatistic(ask, call) {
    const units = matching(buildingFor(call, ask.projectId), ask)
    return { ...counts(units), runMode: modeCounts(units, call.language) }
  },
  devicePageV3: ({ name, deviceType, projectId }, call) =>
    matching(buildingFor(call, projectId), { name, deviceType })
      .slice(0, 20)
      .map((unit) => unit.name),
  getTreeWithDevice: ({ projectId, showUngroup }, call) =>
    tree(partOf(buildingFor(call, projectId)), !!showUngroup, say(call, 'Ungrouped', '未分组')),
  listVrfSelect: ({ projectId }, call) => buildingFor(call, projectId).systems.map(({ nid, name }) => ({ nid, name })),

  getListDeviceAction({ nid }, call) {
    const unit = unitFor(call, nid)
    return abilities(call.language, unit.family, unit)
  },
  // Without a unit there are no present values, so each ability shows its default, if it has one,
  // and none is left out for its type.
  getListDeviceActionByScene: ({ scene }, call) => abilities(call.language, familyFor(call, scene)),
  postSingleControlLockConflictCheck({ nid, controls }, call) {
    const unit = unitFor(call, nid)
    // The right is checked first, so a caller who may not give the command learns nothing about
    // the locks.
    mayCommand(call, controls, [unit])
    const conflictDesc = conflict(call, unit, controls)
    return { isConflict: !!conflictDesc, conflictDesc }
  },
  deviceControl({ nid, projectId, controls }, call) {
    const unit = unitFor(call, nid, projectId)
    mayCommand(call, controls, [unit])
    // Checked again here, since a client need not have asked for the conflict check before.
    // Refusing comes ahead of `command`, so no task is logged.
    const problem = conflict(call, unit, controls)
    if (problem) refuse(problem)
    return command({ kind: 'one unit', units: [unit], controls }).id
  },
  // The filter takes a list of types while the ask names one, so `indoor` becomes a list of one.
  batchDeviceControl: (ask, call) =>
    tellMany(ask, call, () => matching(buildingFor(call, ask.projectId), { ...ask, deviceType: [ask.deviceType] })),

  postIsT9Project: ({ projectId }, call) => siteOf(call, projectId).origin === 4,
})
