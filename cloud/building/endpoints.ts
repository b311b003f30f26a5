import type { BatchCommand, ControlItem } from '../../src/api/calls/control'
import type { TaskCommand, TaskDetail, TaskListAsk, TaskRow } from '../../src/api/calls/tasks'
import { paged, refuse, serve, type Call } from '../core/serve'
import '../faults'
import '../groups'
import '../schedules'
import './details'
import { buildingFor, siteOf, sites } from '../projects'
import {
  abilities,
  command,
  reasonOf,
  statusOfTask,
  stepStatus,
  taskOf,
  tasksOf,
  timeText,
  type Task,
} from './commands'
import { counts, matching, modeCounts } from './filter'
import { familyFor, mayCommand, say, unitFor } from './find'
import { record } from './indoor'
import { brokenLock } from './locks'
import { buildingOf, partOf, tree, type Unit } from './units'

/** The lock of a unit that a command would break, in words. */
const conflict = (call: Call, unit: Unit, controls: readonly ControlItem[]) => {
  const broken = brokenLock(unit, controls)
  return broken && say(call, ...broken)
}

const words = (en: string, cn: string, call: Call) => ({ en, cn, i18n: call.language === 'cn' ? cn : en })

function taskRow(task: Task): TaskRow {
  const { groups } = buildingOf(siteById(task))
  const area = [...new Set(task.steps.map(({ unit }) => groups.get(unit.groupId)?.name ?? '-'))]
  return {
    id: task.id,
    status: statusOfTask(task),
    prjRunTime: timeText(task),
    area,
    scheduleTask: task.kind === 1 ? { scheduleName: task.of } : undefined,
    quickControl: task.kind === 2 ? { name: task.of } : undefined,
    deviceType: task.family.id,
  }
}
const siteById = (task: Task) => sites.get(task.siteId)!

/** A task or record that the caller names, of whatever sort of machine. */
export const found = (call: Call, id: unknown): Task => {
  const task = taskOf(String(id))
  if (!task) return refuse('There is no such task', 404)
  siteOf(call, task.siteId)
  return task
}

export function detailOf(task: Task, call: Call): TaskDetail {
  const { groups } = buildingOf(siteById(task))
  const byGroup = new Map<number, typeof task.steps>()
  for (const step of task.steps) byGroup.set(step.unit.groupId, [...(byGroup.get(step.unit.groupId) ?? []), step])
  const commands = task.controls.map(({ name, value }): TaskCommand => {
    const { title, more, labels } = task.family.abilities[name]!
    return {
      name,
      value: String(value),
      title: words(...title, call),
      unit: more?.unit,
      propertyEnums: labels?.map(([val, en, cn]) => ({ val, desc: words(en, cn, call) })),
    }
  })
  return {
    status: statusOfTask(task),
    prjRunTime: timeText(task),
    deviceNum: task.steps.length,
    successDeviceNum: task.steps.filter(({ done, outcome }) => done && outcome === 'SUCCESS').length,
    scheduleTask: task.kind === 1 ? { scheduleName: task.of, ...task.period } : undefined,
    quickControl: task.kind === 2 ? { name: task.of } : undefined,
    deviceType: task.family.id,
    devicePropertyList: commands,
    actionGroupRecordList: [...byGroup].map(([groupId, steps]) => ({
      groupId: String(groupId),
      groupName: groups.get(groupId)?.name ?? (call.language === 'cn' ? '未分组' : 'Ungrouped'),
      records: steps.map((step) => ({
        id: `${task.id}-${step.unit.nid}`,
        devName: step.unit.name,
        deviceNid: step.unit.nid,
        status: stepStatus(step),
        reason: reasonOf(step, call.language),
        deviceOssIcon: { url: `/static/device/${step.unit.type.picture}.png` },
      })),
    })),
  }
}

/** Gives one command to the units that are listed, or to all that are meant. */
export function tellMany({ isAll, nidList, controls, projectId }: BatchCommand, call: Call, all: () => Unit[]): string {
  const site = siteOf(call, projectId)
  const units = isAll === 1 ? all() : [...new Set(nidList)].map((nid) => unitFor(call, nid, site.id))
  if (!units.length) refuse(say(call, 'No unit is chosen', '没有选中设备'))
  mayCommand(call, controls, units)
  return command(site.id, 0, units, controls).id
}

/** The log of a project, the newest first. */
export function tasks(ask: TaskListAsk, call: Call): TaskRow[] {
  const rows = tasksOf(siteOf(call, ask.projectId).id).filter((task) => {
    const day = timeText(task).slice(0, 10)
    return (
      (ask.type === undefined || task.kind === Number(ask.type)) &&
      (!ask.status || statusOfTask(task) === Number(ask.status)) &&
      (!ask.startTime || day >= ask.startTime) &&
      (!ask.endTime || day <= ask.endTime)
    )
  })
  return paged(ask.orderDirection === 'ASC' ? rows.toReversed() : rows, ask, taskRow)
}
export function firstTaskTime({ projectId, type }: { projectId: string; type: number }, call: Call): string | null {
  const first = tasksOf(siteOf(call, projectId).id).findLast(({ kind }) => kind === Number(type))
  return first ? timeText(first) : null
}

serve({
  getDeviceList(ask, call) {
    const units = matching(buildingFor(call, ask.projectId), ask)
    return paged(units, ask, record)
  },
  postRealtimeContractStatistic(ask, call) {
    const units = matching(buildingFor(call, ask.projectId), ask)
    return { ...counts(units), runMode: modeCounts(units, call.language) }
  },
  devicePageV3: ({ name, projectId }, call) =>
    matching(buildingFor(call, projectId), { name })
      .slice(0, 20)
      .map((unit) => unit.name),
  getTreeWithDevice: ({ projectId, showUngroup }, call) =>
    tree(partOf(buildingFor(call, projectId)), !!showUngroup, say(call, 'Ungrouped', '未分组')),
  listVrfSelect: ({ projectId }, call) => buildingFor(call, projectId).systems,

  getListDeviceAction({ nid }, call) {
    const unit = unitFor(call, nid)
    return abilities(call.language, unit.family, unit)
  },
  getListDeviceActionByScene: ({ scene }, call) => abilities(call.language, familyFor(call, scene)),
  postSingleControlLockConflictCheck({ nid, controls }, call) {
    const conflictDesc = conflict(call, unitFor(call, nid), controls)
    return { isConflict: !!conflictDesc, conflictDesc }
  },
  deviceControl({ nid, projectId, controls }, call) {
    const unit = unitFor(call, nid, projectId)
    mayCommand(call, controls, [unit])
    const problem = conflict(call, unit, controls)
    if (problem) refuse(problem)
    return command(unit.siteId, 3, [unit], controls).id
  },
  getActionTaskRecord({ recordId }, call) {
    const [step] = found(call, recordId).steps
    return { status: stepStatus(step!), reason: reasonOf(step!, call.language) }
  },
  batchDeviceControl: (ask, call) =>
    tellMany(ask, call, () => matching(buildingFor(call, ask.projectId), { ...ask, deviceType: [ask.deviceType] })),

  getPageScheduleTask: tasks,
  getFirstTaskTime: firstTaskTime,
  postIsT9Project: ({ projectId }, call) => siteOf(call, projectId).origin === 4,
  getActionTaskDetail: ({ taskId }, call) => detailOf(found(call, taskId), call),
})
