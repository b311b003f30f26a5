import type { ControlItem } from '../../src/api/calls/control'
import type { TaskCommand, TaskRow } from '../../src/api/calls/tasks'
import { paged, refuse, serve, type Call } from '../core/serve'
import '../faults'
import '../groups'
import '../schedules'
import './details'
import { buildingFor, siteOf, sites } from '../projects'
import { abilities, command, statusOfTask, stepStatus, taskOf, tasksOf, timeText, type Task } from './commands'
import { counts, matching, modeCounts } from './filter'
import { familyFor, mayCommand, say, unitFor } from './find'
import { record } from './indoor'
import { buildingOf, partOf, tree, type Unit } from './units'

/** The lock of a unit that a command would break. */
function conflict({ settings }: Unit, controls: readonly ControlItem[], cn: boolean): string | undefined {
  for (const { name, value } of controls) {
    if (name === 'onOff' && ((settings.lockOn === '1' && value === '0') || (settings.lockOff === '1' && value === '1')))
      return cn ? '开关机已锁定' : 'The power of this unit is locked'
    if (
      name === 'runMode' &&
      settings.lockMode !== '0' &&
      { 1: '2', 2: '3', 3: '1' }[Number(settings.lockMode)] !== value
    )
      return cn ? '运行模式已锁定' : 'The mode of this unit is locked'
    if (name !== 'tempSetting') continue
    const mode = controls.find((one) => one.name === 'runMode')?.value ?? settings.runMode
    if (
      mode === '2' &&
      settings.isLockCoolingTempLower === '1' &&
      Number(value) < Number(settings.lockCoolingTempLowerLimit)
    )
      return cn
        ? '低于制冷温度下限'
        : `The lowest cooling temperature is locked at ${settings.lockCoolingTempLowerLimit}℃`
    if (
      mode === '3' &&
      settings.isLockHeatingTempUpper === '1' &&
      Number(value) > Number(settings.lockHeatingTempUpperLimit)
    )
      return cn
        ? '高于制热温度上限'
        : `The highest heating temperature is locked at ${settings.lockHeatingTempUpperLimit}℃`
  }
  return undefined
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

const found = (call: Call, id: unknown): Task => {
  const task = taskOf(String(id))
  if (!task) return refuse('There is no such task', 404)
  siteOf(call, task.siteId)
  return task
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
    const conflictDesc = conflict(unitFor(call, nid), controls, call.language === 'cn')
    return { isConflict: !!conflictDesc, conflictDesc }
  },
  deviceControl({ nid, projectId, controls }, call) {
    const unit = unitFor(call, nid, projectId)
    mayCommand(call, controls, [unit])
    const locks = controls.some(({ name }) => /lock/i.test(name))
    const problem = locks ? undefined : conflict(unit, controls, call.language === 'cn')
    if (problem) refuse(problem)
    return command(unit.siteId, 3, [unit], controls).id
  },
  getActionTaskRecord({ recordId }, call) {
    const [step] = found(call, recordId).steps
    return { status: stepStatus(step!), reason: step!.done ? step!.reason : undefined }
  },
  batchDeviceControl(ask, call) {
    const site = siteOf(call, ask.projectId)
    const units =
      ask.isAll === 1
        ? matching(buildingFor(call, site.id), { ...ask, deviceType: [ask.deviceType] })
        : [...new Set(ask.nidList)].map((nid) => unitFor(call, nid, site.id))
    if (!units.length) refuse(call.language === 'cn' ? '没有选中设备' : 'No unit is chosen')
    mayCommand(call, ask.controls, units)
    return command(site.id, 0, units, ask.controls).id
  },
  getTaskInfoByNid: () => null,

  getPageScheduleTask(ask, call) {
    const site = siteOf(call, ask.projectId)
    const rows = tasksOf(site.id).filter((task) => {
      const day = timeText(task).slice(0, 10)
      return (
        (ask.type === undefined || task.kind === Number(ask.type)) &&
        (!ask.status || statusOfTask(task) === Number(ask.status)) &&
        (!ask.startTime || day >= ask.startTime) &&
        (!ask.endTime || day <= ask.endTime)
      )
    })
    return paged(ask.orderDirection === 'ASC' ? rows.toReversed() : rows, ask, taskRow)
  },
  getFirstTaskTime({ projectId, type }, call) {
    const first = tasksOf(siteOf(call, projectId).id).findLast(({ kind }) => kind === Number(type))
    return first ? timeText(first) : null
  },
  postIsT9Project: ({ projectId }, call) => siteOf(call, projectId).origin === 4,
  getActionTaskDetail({ taskId }, call) {
    const task = found(call, taskId)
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
          reason: step.done ? step.reason : undefined,
          deviceOssIcon: { url: `/static/device/${step.unit.type.picture}.png` },
        })),
      })),
    }
  },
})
