/*
 * Serves the grid tasks of a project: lists, details, what runs now, rejection and feedback. A
 * call finds its place, takes the task from it and asks `stateOf` for the state at that moment
 * instead of keeping one here. `reject` and `feedbackSubmit` write straight onto the task, and
 * later calls see the result there. For the record view, a task is rewritten as a schedule for one
 * day, so that `recordOf` can show it like any other.
 */
import type { ResponseDetail, ResponseTask } from '../../src/api/calls/powerPlant'
import { unitFor } from '../building/find'
import { buildingOf } from '../building/units'
import { dayText, localText, now } from '../core/clock'
import { paged, refuse, say, serve, type Call } from '../core/serve'
import { siteByCode, siteOf, sites } from '../projects'
import type { Site } from '../model/machines'
import type { Schedule } from '../schedules/schedule'
import { recordOf } from '../schedules/records'
import { SAVING } from './enterprise'
import { managedFor, narrowedBy, placeFor, taskIn, textIn, within, type Place } from './find'
import { LEVELS, NAMES, gridTasksOf, runningIn, State, stateOf, unitsIn, valuesOf, type GridTask } from './gridTasks'

/**
 * Cuts the year off the day, so 2026-12-14 ends the name as 12-14.
 */
const nameOf = ({ type, start }: GridTask, { zone }: Site, call: Call) =>
  `${say(call, ...NAMES[type])} ${dayText(start, zone).slice(5)}`

const row =
  (call: Call, site: Site) =>
  (one: GridTask): ResponseTask => ({
    assignmentId: one.id,
    responseStatus: stateOf(one),
    scheduleId: '',
    name: nameOf(one, site, call),
    consNoList: [...one.accounts],
    createTime: localText(one.at, site.zone),
    activeStartTime: localText(one.start, site.zone),
    activeEndTime: localText(one.end, site.zone),
    responseType: one.type,
    responseLevelName: say(call, ...LEVELS[one.level]!.name),
  })

/**
 * Rounds to two decimals: 12.346 becomes 1234.6, then 1235, and 12.35 is returned.
 */
const hundredths = (value: number) => Math.round(value * 100) / 100

function detail(call: Call, place: Place, id: unknown): ResponseDetail {
  const one = taskIn(call, place, id)
  // Decides on `actualActiveCount` too: it stays undefined until the task is over, and then a
  // missing result counts as 0.
  const status = stateOf(one)
  return {
    ...row(call, place.site)(one),
    status,
    responseLevel: one.level,
    confirmLimitTime: localText(one.closes, place.site.zone),
    now: Math.round(now()),
    activeTarget: hundredths(one.target),
    actualActiveCount: status === State.over ? hundredths(one.given ?? 0) : undefined,
  }
}

/** What the devices of a task do, as a schedule for one day. */
function strategyOf(one: GridTask, { site, building }: Place, call: Call): Schedule {
  const day = dayText(one.start, site.zone)
  // Taken from the task and not from the present selection, because a task keeps the devices with
  // which it was announced.
  const nids = unitsIn(one, building).map(({ nid }) => nid)
  return {
    id: one.id,
    name: nameOf(one, site, call),
    startDate: day,
    endDate: day,
    alwaysEnable: false,
    excludeDate: '',
    repeatMode: 1,
    scheduleRule: '0 0 0 ? * 1,2,3,4,5,6,7',
    ignoreHoliday: false,
    on: true,
    scheduleType: 'SPECIAL',
    ran: new Set(),
    commands: [one.start, one.end].map((at, i) => {
      // Positions 11 to 16 of the local text are hours and minutes, such as 10:00.
      const runTime = localText(at, site.zone).slice(11, 16)
      // `valuesOf` is read by position: the first value belongs to the start and the second to the
      // end.
      const value = valuesOf(one)[i]!
      const words = [runTime, say(call, 'Energy saving', '节能运行'), value === '1' ? 'ON' : 'OFF']
      const propertyList = [{ name: SAVING, value }]
      return {
        id: `${one.id}-${i}`,
        on: true,
        runTime,
        orderName: words.join(' | '),
        propertyList,
        deviceType: 'indoor',
        nids,
      }
    }),
  }
}

const current = (one: GridTask, { zone }: Site) => ({
  assignmentId: one.id,
  taskStartTime: localText(one.start, zone),
  taskEndTime: localText(one.end, zone),
})

serve({
  // Only an undefined `accounts` means that the project knows nothing of demand response. An empty
  // list still counts as enabled, for a project that has been invited but has not signed.
  functionEnabled: ({ projectCode }, call) => siteByCode(call, projectCode).accounts !== undefined,
  pageTaskByProject(ask, call) {
    narrowedBy(ask, 'taskStatus', 'activeStartTime', 'activeEndTime')
    const place = placeFor(call, ask.projectCode)
    const { taskStatus = '' } = ask
    // Empty text means any state, otherwise a single digit from 0 to 5 is needed. The check comes
    // before `Number`, which would turn other input into a filter that matches nothing.
    if (!/^[0-5]?$/.test(String(taskStatus))) refuse(say(call, 'There is no such state', '任务状态不存在'))
    const meant = within(call, place, ask.activeStartTime, ask.activeEndTime)
    const rows = gridTasksOf(place.building).filter(
      (one) => meant(one.start) && (taskStatus === '' || stateOf(one) === Number(taskStatus)),
    )
    return paged(rows, ask, row(call, place.site))
  },
  projectTaskDetail: ({ projectCode, assignmentId }, call) => detail(call, placeFor(call, projectCode), assignmentId),
  getByEvtId({ assignmentId }, call) {
    // No project is sent, so its id is read from the task's: DR1002-20261214-1 gives 1002. An id
    // of another shape gives undefined, for which `siteOf` finds no project and refuses. Going
    // through `siteOf` also keeps tasks of projects that the caller cannot see out of reach.
    const site = siteOf(call, /^DR(\d+)-/.exec(String(assignmentId))?.[1])
    return detail(call, placeFor(call, site.code), assignmentId)
  },
  saveZefLastgetById({ projectCode, assignmentId }, call) {
    const place = placeFor(call, projectCode)
    return recordOf(strategyOf(taskIn(call, place, assignmentId), place, call), place.building, call)
  },
  // The right to manage is checked before anything about the task is told. Level 0 is refused
  // whatever the state, and other levels only once the task is no longer open. The reason itself
  // marks the task as rejected, so it must not be empty.
  reject({ projectCode, assignmentId, rejectReason }, call) {
    const one = taskIn(call, managedFor(call, projectCode), assignmentId)
    if (!one.level) refuse(say(call, 'This task cannot be rejected', '该任务不允许拒绝'))
    if (stateOf(one) !== State.open) refuse(say(call, 'This task can no longer be rejected', '该任务已无法拒绝'))
    const reason = textIn(call, rejectReason)
    if (!reason) refuse(say(call, 'Please say why', '请填写拒绝理由'))
    one.refused = reason
    return true
  },

  getCurrentTaskInfoUsingGET({ projectCode }, call) {
    const { site, building } = placeFor(call, projectCode)
    const one = runningIn(building)
    // Nothing running is answered with an empty object here, but with null in `getTaskInfoByNid`.
    // The tests rely on both.
    if (!one) return {}
    const until = localText(one.end, site.zone).slice(11, 16)
    return {
      ...current(one, site),
      tips: say(
        call,
        `Until ${until} the units follow the needs of the grid. Rooms can feel a little different.`,
        `${until}前设备将配合电网需求运行，室内舒适度可能略有变化。`,
      ),
      feedback: one.feedback && { id: `${one.id}-1`, ...one.feedback },
    }
  },
  getTaskInfoByNid({ nid }, call) {
    const unit = unitFor(call, nid)
    const site = sites.get(unit.siteId)!
    const building = buildingOf(site)
    const one = runningIn(building)
    // `includes` compares by identity, so the unit found by its id must be the very object that
    // the building holds.
    return one && unitsIn(one, building).includes(unit) ? current(one, site) : null
  },
  feedbackSubmit({ projectCode, assignmentId, comfortLevel, suggestion = '' }, call) {
    const one = taskIn(call, placeFor(call, projectCode), assignmentId)
    const state = stateOf(one)
    // who began to write while it ran may send it a little later
    if (state !== State.running && state !== State.over) refuse(say(call, 'This task has not run', '该任务未执行'))
    // The task has room for one answer, so the first one from anybody closes it for the others.
    if (one.feedback) refuse(say(call, 'There is feedback on this task already', '该任务已提交反馈'))
    if (!/^[1-7]$/.test(String(comfortLevel))) refuse(say(call, 'Choose how comfortable it is', '请选择舒适度'))
    // The level is kept as text, even if it came as a number.
    one.feedback = { comfortLevel: String(comfortLevel), suggestion: textIn(call, suggestion) }
    return true
  },
})
