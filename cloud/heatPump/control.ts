/*
 * Offers the commands that heat pumps take, sends them to one unit or many, tries failed ones
 * again and reports the tasks that come of it. A command passes the checks for rights and known
 * names, then becomes a task whose id goes back to the caller; its outcome is read later through
 * the task list or the task detail. A task holds one step per unit, and a second try hangs on its
 * step as again, from which the retry states are worked out.
 */
import type { ControlItem } from '../../src/api/calls/control'
import type { HeatPumpAction, HeatPumpTask, HeatPumpTaskListAsk } from '../../src/api/calls/heatPump'
import {
  abilities,
  command,
  retry,
  retryable,
  statusOfTask,
  timeText,
  type Step,
  type Task,
} from '../building/commands'
import { knows } from '../model/machines'
import { unitFor } from '../building/find'
import { mayCommand } from '../building/rights'
import { heatPump, JOINED, RANGES, SETS, type HeatPump } from '../building/heatPump'
import { detailOf, logFor, tabOf, taskFor, tasksIn } from '../building/tasks'
import { buildingOf } from '../building/units'
import { listIn, paged, refuse, say, serve, type Call } from '../core/serve'
import { buildingFor, siteByCode, siteOf, sites } from '../projects'
import { heatPumpFor } from './devices'
import { heatPumpsIn } from './query'

/** Refuses a command that none of the units knows. */
function check(call: Call, controls: readonly ControlItem[], units: readonly HeatPump[]) {
  mayCommand(call, controls, units)
  for (const { name } of controls) {
    // One unit that knows the name is enough, so a batch may hold units that do not know all of
    // its commands.
    if (!units.some((unit) => knows(unit, name)))
      refuse(say(call, `These units do not know ${name}`, `机组不支持 ${name}`))
  }
}

/**
 * A second try hides the first: TRYING until it is done, then ALREADY_TRY whatever its outcome.
 * NO_TRY marks a failed step not yet tried again; a step under way or successful gives empty text.
 */
const retryStatus = ({ done, outcome, again }: Step): '' | 'NO_TRY' | 'TRYING' | 'ALREADY_TRY' =>
  again ? (again.done ? 'ALREADY_TRY' : 'TRYING') : done && outcome === 'FAIL' ? 'NO_TRY' : ''

function row(task: Task, call: Call): HeatPumpTask {
  const { groups } = buildingOf(sites.get(task.siteId)!)
  const none = say(call, 'Ungrouped', '未分区')
  // Units without a group, or whose group is no longer there, count as ungrouped. The Set names a
  // group once however many of its units took part.
  const names = new Set(task.steps.map(({ unit }) => groups.get(unit.groupId)?.name ?? none))
  return {
    id: task.id,
    status: statusOfTask(task),
    runTime: timeText(task),
    executeTime: timeText(task),
    retryStatus: task.steps.some((step) => retryStatus(step) === 'TRYING') ? '1' : '0',
    actionGroupRecordList: [...names].map((groupName) => ({ groupName })),
  }
}

/**
 * A type of 0, or none, lists the heat pump tasks of all tabs.
 */
const tasks = (ask: HeatPumpTaskListAsk, call: Call) =>
  paged(
    tasksIn(call, ask, (task) => task.family === heatPump && (!Number(ask.type) || tabOf(task) === Number(ask.type))),
    ask,
    (task) => row(task, call),
  )

/** The app knows this command by another name in the log. */
const logged = ({ name, value }: ControlItem) => ({
  name: name === 'isOnMultiPumpHotWater' ? 'isMultiPumpHotWaterStatus' : name,
  value,
})

serve({
  postBatchDeviceAction({ scene, controlType, nid, projectCode }, call) {
    if (!heatPump.scenes.includes(scene)) refuse(`Unknown scene: ${scene}`)
    // Called only for its refusal when the caller may not reach the project; the site itself is
    // not used.
    if (projectCode !== undefined) siteByCode(call, projectCode)
    const unit = nid === undefined ? undefined : heatPumpFor(call, nid)
    const known = controlType === JOINED || SETS.includes(controlType) || controlType === unit?.type.code
    if (!known || (scene === 'single' && !unit)) refuse(`Unknown control type: ${controlType}`)
    // A unit's own type code wins over the set that was asked for, except for the joined one.
    const type = controlType === JOINED ? JOINED : (unit?.type.code ?? controlType)
    // The choices carry their value under both val and value, and the title adds the unit of
    // measure, so 45 with °C reads 45°C.
    const items = abilities(call.language, heatPump, unit, type).map((item): HeatPumpAction => ({
      ...item,
      propertyEnums: item.propertyEnums?.map((one) => ({
        ...one,
        value: one.val,
        title: `${one.desc.i18n}${item.unit ?? ''}`,
      })),
    }))
    // without a unit a command begins with the first mode, at its lowest temperature
    const mode = items.find(({ name }) => name === 'modeSetting')?.propertyEnums?.[0]?.val ?? ''
    const first: Record<string, string | undefined> = { modeSetting: mode, tempSetting: RANGES[mode]?.[0].toString() }
    // What abilities tells as the present value stays; the first mode and its lowest temperature
    // only fill gaps.
    return items.map((item) => ({ ...item, value: item.value ?? first[item.name] }))
  },
  heatpumpDeviceControl({ nid, controls, projectId }, call) {
    // The id may be that of a pump behind another one; the command then goes to the whole heat
    // pump.
    const unit = heatPumpFor(call, nid, projectId)
    check(call, controls, [unit])
    return command({ kind: 'one unit', units: [unit], controls }).id
  },
  sendBatchControl({ controls, projectId, nidList, isQuery, hpControlDeviceQry: query }, call) {
    const site = siteOf(call, projectId)
    // A query must name a master type, and a project named in it must be this one. Without a
    // project in the query this one is meant.
    if (isQuery && (!query?.masterType || String(query.projectId ?? site.id) !== site.id))
      refuse(say(call, 'These units are not told clearly', '设备范围不明确'))
    // isFilterControl comes after the spread, so the caller's query cannot switch it off. In a
    // list two ids may lead to one heat pump, and the Set keeps it from being commanded twice.
    const units = isQuery
      ? heatPumpsIn(buildingFor(call, site.id), { ...query, isFilterControl: true })
      : [...new Set(listIn(call, nidList).map((nid) => heatPumpFor(call, nid, site.id)))]
    // Must stand before check, which with no units would refuse the first command as unknown.
    if (!units.length) refuse(say(call, 'No unit is chosen', '没有选中设备'))
    if (new Set(units.map(({ type }) => type.master)).size > 1)
      refuse(say(call, 'Please choose units of one type', '请选择同一类型的机组'))
    check(call, controls, units)
    return command({ kind: 'many units', units, controls }).id
  },
  postControlFailReTry({ actionTaskId, nidList }, call) {
    const task = taskFor(call, actionTaskId)
    const open = retryable(task)
    const steps = nidList ? open.filter(({ unit }) => nidList.includes(unit.nid)) : open
    // It is all or nothing: two units asked for with one still open gives 1 < 2 and refuses both.
    // Without a list, all open steps are tried.
    if (!steps.length || steps.length < (nidList?.length ?? 0))
      refuse(say(call, 'This can no longer be tried again', '已无法重试'))
    // The units are looked up again for this caller, who may not be the one who sent the task, and
    // needs the right to the same commands.
    const units = steps.map(({ unit }) => unitFor(call, unit.nid, task.siteId))
    mayCommand(call, task.controls, units)
    retry(task, steps)
    return true
  },
  getHeatpumpFirstTaskTime({ projectId }, call) {
    // The search runs from the end of the log, and null tells that no heat pump task is in it.
    const first = logFor(call, projectId).findLast(({ family }) => family === heatPump)
    return first ? timeText(first).slice(0, 10) : null
  },
  getHeatpumpPageScheduleTask: tasks,
  getHeatpumpPageScheduleTaskV2: tasks,
  getHeatpumpActionTaskDetailV2({ actionTaskId }, call) {
    const task = taskFor(call, actionTaskId)
    // Steps are found by the nid of their unit, to set the retry state beside each record of the
    // shared detail.
    const steps = new Map(task.steps.map((step) => [step.unit.nid, step]))
    const detail = detailOf(task, call)
    return {
      ...detail,
      prjRunTime: timeText(task),
      executeTime: timeText(task),
      runContext: JSON.stringify(task.controls.map(logged)),
      actionGroupRecordList: detail.actionGroupRecordList.map((group) => ({
        ...group,
        records: group.records.map((one) => ({
          ...one,
          deviceIconUrl: one.deviceOssIcon?.url,
          // a pump behind another one is told again with that one
          retryStatus: steps.has(one.deviceNid) ? retryStatus(steps.get(one.deviceNid)!) : '',
        })),
      })),
    }
  },
})
