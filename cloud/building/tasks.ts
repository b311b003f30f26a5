import type { TaskCommand, TaskDetail, TaskListAsk, TaskRow } from '../../src/api/calls/tasks'
import { groupedBy } from '../core/keep'
import { paged, refuse, say, serve, type Call } from '../core/serve'
import { siteOf, sites, visible } from '../projects'
import type { Site } from '../model/machines'
import { isHeatPump } from './heatPump'
import { reasonOf, statusOfTask, stepStatus, taskOf, tasksOf, timeText, type Step, type Task } from './commands'
import { buildingOf, placeName } from './units'

/** Names the group of a unit or, where such machines have no groups, the building. */
function namePlaces({ siteId, family }: Task, call: Call) {
  const { site, groups } = buildingOf(sites.get(siteId)!)
  const grouped = [...groups.values()].some((group) => group.family === family.id)
  return (groupId: number) => placeName(groups, groupId) ?? (grouped ? say(call, 'Ungrouped', '未分组') : site.name)
}

/** A task with only the units that somebody reaches; an empty list if they reach none. */
function seen(task: Task, { only }: Site): Task[] {
  if (!only) return [task]
  const steps = task.steps.filter(({ unit }) => only.has(unit.nid))
  return steps.length ? [{ ...task, steps }] : []
}

/** A task or record that the caller names, of whatever sort of machine. */
export function taskFor(call: Call, id: unknown): Task {
  const task = taskOf(String(id))
  const site = task && visible(call).find((one) => one.id === task.siteId)
  return (site && seen(task, site)[0]) ?? refuse(say(call, 'There is no such task', '任务不存在'), 404)
}

/** The log of a project as the caller sees it, the newest first. */
export function logFor(call: Call, projectId: unknown): Task[] {
  const site = siteOf(call, projectId)
  return tasksOf(site.id).flatMap((task) => seen(task, site))
}

type Narrowed = Partial<Pick<TaskListAsk, 'projectId' | 'status' | 'startTime' | 'endTime' | 'orderDirection'>>
/** The tasks of some days and of one state, in the order that was asked for. */
export function tasksIn(call: Call, ask: Narrowed, wanted: (task: Task) => boolean): Task[] {
  const rows = logFor(call, ask.projectId).filter((task) => {
    const day = timeText(task).slice(0, 10)
    return (
      wanted(task) &&
      (!ask.status || statusOfTask(task) === Number(ask.status)) &&
      (!ask.startTime || day >= ask.startTime) &&
      (!ask.endTime || day <= ask.endTime)
    )
  })
  return ask.orderDirection === 'ASC' ? rows.reverse() : rows
}

/** The numbers by which the app asks for a part of the log. */
const numbers = { 'many units': 0, schedule: 1, shortcut: 2, 'one unit': 3 } as const
/** Runs of schedules that a controller in the building keeps are asked for by this number. */
const T9 = 4
export const tabOf = ({ kind, origin }: Task) => (origin === T9 ? T9 : numbers[kind])
const nameOf = (task: Task) => (task.kind === 'shortcut' || tabOf(task) === T9 ? { name: task.of } : undefined)

/** Heat pumps for rooms and for water are told apart. */
function typeOf({ family, steps }: Task): string {
  const types = new Set(steps.map(({ unit }) => (isHeatPump(unit) ? unit.type.master : family.id)))
  return types.size === 1 ? [...types][0]! : family.id
}

function row(task: Task, call: Call): TaskRow {
  const nameOfPlace = namePlaces(task, call)
  return {
    id: task.id,
    status: statusOfTask(task),
    prjRunTime: timeText(task),
    runTime: timeText(task),
    area: [...new Set(task.steps.map(({ unit }) => nameOfPlace(unit.groupId)))],
    scheduleTask: task.kind === 'schedule' ? { scheduleName: task.of } : undefined,
    quickControl: nameOf(task),
    deviceType: typeOf(task),
    origin: task.origin,
    deviceNum: task.steps.length,
    devicePropertyList: commandsOf(task, call),
  }
}

const words = (en: string, cn: string, call: Call) => ({ en, cn, i18n: say(call, en, cn) })

const commandsOf = ({ controls, family }: Task, call: Call) =>
  controls.map(({ name, value }): TaskCommand => {
    const { title, more, labels } = family.abilities[name]!
    return {
      name,
      value: String(value),
      title: words(...title, call),
      unit: more?.unit,
      propertyEnums: labels?.map(([val, en, cn]) => ({ val, desc: words(en, cn, call) })),
    }
  })

/** The machine of a step and, behind a heat pump, the pumps that do as it does. */
const doers = ({ unit }: Step) => [unit, ...(isHeatPump(unit) ? unit.slaves : [])]

export function detailOf(task: Task, call: Call): TaskDetail {
  const nameOfPlace = namePlaces(task, call)
  return {
    status: statusOfTask(task),
    prjRunTime: timeText(task),
    deviceNum: task.steps.length,
    successDeviceNum: task.steps.filter(({ done, outcome }) => done && outcome === 'SUCCESS').length,
    scheduleTask: task.kind === 'schedule' ? { scheduleName: task.of, ...task.period } : undefined,
    quickControl: nameOf(task),
    deviceType: typeOf(task),
    devicePropertyList: commandsOf(task, call),
    actionGroupRecordList: [...groupedBy(task.steps, ({ unit }) => unit.groupId)].map(([groupId, steps]) => ({
      groupId: String(groupId),
      groupName: nameOfPlace(groupId),
      records: steps.flatMap((step) =>
        doers(step).map(({ nid, name }) => ({
          id: `${task.id}-${nid}`,
          devName: name,
          deviceNid: nid,
          status: stepStatus(step),
          reason: reasonOf(step, call.language),
          deviceOssIcon: { url: `/static/device/${step.unit.type.picture}.png` },
        })),
      ),
    })),
  }
}

export const tasks = (ask: TaskListAsk, call: Call): TaskRow[] =>
  paged(
    tasksIn(call, ask, (task) => ask.type === undefined || tabOf(task) === Number(ask.type)),
    ask,
    (task) => row(task, call),
  )
export function firstTaskTime({ projectId, type }: { projectId: string; type: number }, call: Call): string | null {
  const first = logFor(call, projectId).findLast((task) => tabOf(task) === Number(type))
  return first ? timeText(first) : null
}

serve({
  getPageScheduleTask: tasks,
  getFirstTaskTime: firstTaskTime,
  getActionTaskDetail: ({ taskId }, call) => detailOf(taskFor(call, taskId), call),
  getActionTaskRecord({ recordId }, call) {
    const [step] = taskFor(call, recordId).steps
    return { status: stepStatus(step!), reason: reasonOf(step!, call.language) }
  },
})
