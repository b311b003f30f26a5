/*
 * Answers the calls that list, check, add, change, switch and delete the schedules of a project.
 * Reading starts at seen, which narrows the building to what the caller reaches. Changes to an
 * existing schedule pass through changeable, which checks the caller against the whole building
 * and hands that one back. A form becomes a draft, with its refusals, before put stores it, so a
 * refused form leaves the timetable as it was. The second table at the end answers further
 * endpoint names with the same handlers.
 */
import type { CalendarTask, ScheduleForm } from '../../src/api/calls/schedules'
import { mayCommand } from '../building/rights'
import { buildingOf } from '../building/units'
import type { Building } from '../model/machines'
import { dayText, now } from '../core/clock'
import { keptIn } from '../core/keep'
import { allowed, listIn, paged, refuse, say, serve, serveAlike, type Call } from '../core/serve'
import { buildingFor, siteOf } from '../projects'
import { dayAhead, daysFrom, neverRuns, nextDay, runsOn } from './days'
import { draftOf } from './form'
import './holidays'
import { unitsOf, type Schedule } from './schedule'
import { put, siteIdOf, timetableOf } from './timetable'
import { calendarTasks, forHeatPumps, heatPumpSchedule, idOf, recordOf } from './records'

/** What the caller sees of a project: the devices that they reach, and the schedules that command one of these. */
function seen(call: Call, projectId: unknown): { building: Building; list: Schedule[] } {
  // `only` marks a caller limited to some devices. For others the list stays whole, even with
  // schedules whose devices no longer stand in the building, which near would drop.
  const { id, only } = siteOf(call, projectId)
  const building = buildingFor(call, id)
  const { list } = timetableOf(building)
  // The building is already narrowed here, so a single reached device is enough to see a schedule,
  // though not to change it.
  const near = ({ commands }: Schedule) => commands.some((one) => unitsOf(one, building).length)
  return { building, list: only ? list.filter(near) : list }
}

/**
 * Ids of schedules and ids of single commands are looked up the same way; the test passed in
 * decides which kind is meant.
 */
type Has = (schedule: Schedule, id: string) => boolean
const isIt: Has = (schedule, id) => schedule.id === id
const holds: Has = ({ commands }, id) => commands.some((one) => one.id === id)

/**
 * The project is taken from the id itself, so callers need not send it. A schedule outside the
 * caller's reach gives the same 404 as one that does not exist.
 */
function found(call: Call, id: unknown, has = isIt) {
  const { building, list } = seen(call, siteIdOf(id))
  const schedule = list.find((one) => has(one, String(id)))
  return { schedule: schedule ?? refuse(say(call, 'There is no such schedule', '日程不存在'), 404), building }
}

/** Refuses who does not reach all devices of a schedule, or may not give them its commands. */
function mayChange(call: Call, { commands }: Schedule, reach: Building) {
  // This must be the whole building: in the narrowed one, unitsOf would drop the devices out of
  // reach and the check below would always pass.
  const building = buildingOf(siteOf(call, reach.site.id))
  for (const one of commands) {
    const units = unitsOf(one, building)
    if (!units.every(({ nid }) => reach.units.has(nid)))
      refuse(say(call, 'This schedule also commands devices that you do not reach', '该日程还控制您无权限的设备'), 403)
    mayCommand(call, one.propertyList, units)
  }
}
/**
 * Runs the real check and turns a refusal into false, so the flag that callers see follows the
 * rule that a change is held to.
 */
const editable = (call: Call, schedule: Schedule, reach: Building) => allowed(() => mayChange(call, schedule, reach))

const plan = (call: Call, schedule: Schedule, reach: Building) => ({
  ...heatPumpSchedule(schedule, reach, call),
  editable: editable(call, schedule, reach),
})

/**
 * The gate for changes to an existing schedule. It returns the whole building instead of the
 * caller's part, since the schedule is stored and replaced there.
 */
function changeable(call: Call, id: unknown, has = isIt) {
  const { schedule, building: reach } = found(call, id, has)
  mayChange(call, schedule, reach)
  const building = buildingOf(siteOf(call, siteIdOf(id)))
  if (schedule.origin === 4)
    refuse(say(call, 'This schedule belongs to a controller in the building', '该日程由现场控制器管理，不可修改'))
  return { schedule, building }
}

/** A day as links write it, "2026-5-3", or with a time behind it. */
function dayIn(call: Call, text: unknown): string {
  // The lookahead refuses a third digit, so "2026-5-123" does not pass as the 12th. Text that does
  // not match leaves day undefined.
  const [, year, month, day] = /^(\d{4})-(\d\d?)-(\d\d?)(?!\d)/.exec(String(text)) ?? []
  if (!day) refuse(say(call, 'Please select date', '请选择日期'))
  // Padding turns "2026-5-3" into "2026-05-03"; days are compared as text, which needs equal
  // lengths.
  return [year, month!.padStart(2, '0'), day!.padStart(2, '0')].join('-')
}
const spanIn = (call: Call, start: unknown, end: unknown) => daysFrom(dayIn(call, start), dayIn(call, end))

/** Whatever begins first stands first, and of these what ends first. */
const byDays = (a: readonly string[], b: readonly string[]) =>
  a[0]!.localeCompare(b[0]!) || a.at(-1)!.localeCompare(b.at(-1)!)
const byTime = (a: CalendarTask, b: CalendarTask) => a.runTime.localeCompare(b.runTime)

/**
 * Prepares each schedule once and then walks through the days in order, because calendarTasks
 * hands out the device lists on its first call alone.
 */
function calendar(
  call: Call,
  projectId: unknown,
  span: readonly string[],
  wanted: (one: Schedule) => boolean = () => true,
) {
  const { building, list } = seen(call, projectId)
  const rows = list.filter(wanted).flatMap((schedule) => {
    const never = neverRuns(schedule)
    // one that never runs is shown on its first day: otherwise nobody could open and change it
    const standsOn = (day: string) => (never ? day === schedule.startDate : runsOn(schedule, day))
    if (!span.some(standsOn)) return []
    const told = calendarTasks(schedule, building, call)
    const may = { editable: editable(call, schedule, building) }
    // An undefined range lets calendarTasks fill in its default; the empty one tells that the
    // schedule has no day to run on.
    const on = (day: string) => told(day, never ? [] : undefined).map((task) => ({ ...task, ...may }))
    return { standsOn, on }
  })
  return span.map((day) => {
    const tasks = rows.flatMap(({ standsOn, on }) => (standsOn(day) ? on(day) : [])).sort(byTime)
    return {
      day,
      normal: tasks.some(({ scheduleType }) => scheduleType === 'NORMAL'),
      special: tasks.some(({ scheduleType }) => scheduleType === 'SPECIAL'),
      tasks,
    }
  })
}

/** Where a schedule would command a device at a time at which another one does. */
function conflicts(call: Call, form: ScheduleForm) {
  // Collects the devices that the draft commands, by time, and looks for them in the other
  // schedules that the caller sees. A time that is over today counts from tomorrow on.
  const draft = draftOf(call, form)
  const { building, list } = seen(call, form.projectId)
  const wanted = new Map<string, Set<string>>()
  // what is switched off is checked when somebody switches it on
  for (const one of draft.commands.filter(({ on }) => on && draft.on)) {
    const nids = keptIn(wanted, one.runTime, () => new Set())
    for (const { nid } of unitsOf(one, building)) nids.add(nid)
  }
  /** both run at this time on some day to come */
  const meet = (other: Schedule, runTime: string) =>
    wanted.has(runTime) && nextDay(dayAhead(runTime, building.site.zone), draft, other) !== undefined
  // Leaves out the schedule being edited, which would otherwise conflict with itself. One row is
  // made for each shared device and command; editable here means that the other schedule has not
  // run yet, not that the caller has the rights.
  return list
    .filter((other) => other.id !== String(form.id ?? '') && other.on)
    .flatMap((other) =>
      other.commands
        .filter(({ on, runTime }) => on && meet(other, runTime))
        .flatMap((one) =>
          unitsOf(one, building)
            .filter(({ nid }) => wanted.get(one.runTime)?.has(nid))
            .map((unit) => ({
              nid: idOf(unit),
              devName: unit.name,
              runTime: one.runTime,
              scheduleId: other.id,
              scheduleDto: { id: other.id, name: other.name, editable: !other.ran.size },
            })),
        ),
    )
}

/** Refuses a schedule without a day to run on. The app abroad knows no public holidays, and cannot warn of it. */
function comingDraft(call: Call, form: ScheduleForm) {
  const draft = draftOf(call, form)
  // Days left out by hand are ignored in this check: someone may exclude the whole period and
  // still save the schedule.
  if (!draft.alwaysEnable && neverRuns({ ...draft, excludeDate: '' }))
    refuse(
      say(
        call,
        'It would never run on these dates: its days do not come, or are public holidays',
        '所选日期内没有可执行的日子，或均为法定节假日',
      ),
    )
  return draft
}

serve({
  scheduleAdd(form, call) {
    const draft = comingDraft(call, form)
    const building = buildingOf(siteOf(call, form.projectId))
    // Today is taken in the time zone of the project, and a schedule that ends today still passes.
    if (!draft.alwaysEnable && draft.endDate < dayText(now(), building.site.zone))
      refuse(say(call, 'End date cannot be earlier than today', '结束日期不能早于今天'))
    const { id, name } = put(building, draft)
    return { id, name }
  },
  scheduleUpdate(form, call) {
    const { schedule, building } = changeable(call, form.id)
    // The project of the stored schedule replaces the one in the form, so an update cannot move it
    // elsewhere. The draft is made before put runs.
    put(building, comingDraft(call, { ...form, projectId: building.site.id }), schedule)
    return true
  },
  qryConflictSchedule: (form, call) => conflicts(call, form),
  getById({ scheduleId }, call) {
    const { schedule, building } = found(call, scheduleId)
    return { ...recordOf(schedule, building, call), editable: editable(call, schedule, building) }
  },
  calendarDelete(ids, call) {
    // The whole list is checked before the first one is removed, so one refused id means that
    // nothing is deleted. The ids may belong to several projects.
    for (const { schedule, building } of listIn(call, ids).map((id) => changeable(call, id))) {
      const timetable = timetableOf(building)
      timetable.list = timetable.list.filter((one) => one !== schedule)
    }
    return true
  },
  enableSchedule({ enable, scheduleId }, call) {
    changeable(call, scheduleId).schedule.on = !!enable
    return true
  },
  enableScheduleTask({ enable, scheduleTaskId }, call) {
    const { commands } = changeable(call, scheduleTaskId, holds).schedule
    // The lookup with holds has already proved that this command exists; ids are compared as text.
    commands.find(({ id }) => id === String(scheduleTaskId))!.on = !!enable
    return true
  },
  calendarDay: ({ day, projectId }, call) => ({ tasks: calendar(call, projectId, [dayIn(call, day)])[0]!.tasks }),
  calendarPeriod: ({ start, end, projectId, isIntelligence }, call) =>
    calendar(
      call,
      projectId,
      spanIn(call, start, end),
      ({ forgetSmartSchId }) => String(isIntelligence) !== 'true' || forgetSmartSchId !== undefined,
    ),
  calendarPeriodCollect({ start, end, projectId }, call) {
    const { building, list } = seen(call, projectId)
    const span = spanIn(call, start, end)
    const rows = list.flatMap((schedule) => {
      const days = span.filter((day) => runsOn(schedule, day))
      // Takes the entry of the first command to stand for the schedule, with its days in the span
      // as the range. Without such a day there is no row, so byDays can rely on a first and a last
      // day.
      const [first] = days.length ? calendarTasks(schedule, building, call)(days[0]!, days) : []
      return first ? { ...first, editable: editable(call, schedule, building) } : []
    })
    return rows.sort((a, b) => byDays(a.dateRange, b.dateRange))
  },

  getHeatPumpScheduleById({ scheduleId }, call) {
    const { schedule, building } = found(call, scheduleId)
    return plan(call, schedule, building)
  },
  postSchedulePage(ask, call) {
    const { building, list } = seen(call, ask.projectId)
    // Without a start there is no filter by day; with one, the end must be a date too.
    const span = ask.startTime && spanIn(call, ask.startTime, ask.endTime)
    // Rows are built before they are filtered, because the status shown can differ from the stored
    // switch. An empty or null filter lets everything through, while false is a real value for
    // alwaysEnable.
    const rows = list
      .filter((schedule) => forHeatPumps(schedule) && (!span || span.some((day) => runsOn(schedule, day))))
      .map((schedule) => plan(call, schedule, building))
      .filter((row) =>
        (['scheduleType', 'status', 'deviceType', 'alwaysEnable'] as const).every(
          (name) => (ask[name] ?? '') === '' || row[name] === ask[name],
        ),
      )
    // Reversing in place is harmless to the timetable, since filter and map have made a new array.
    return paged(rows.reverse(), ask) // the newest first
  },
  getCalendarPeriodCollect({ start, end, projectId }, call) {
    const { building, list } = seen(call, projectId)
    const span = spanIn(call, start, end)
    const rows = list.filter(forHeatPumps).flatMap((schedule) => {
      const dateArrays = span.filter((day) => runsOn(schedule, day))
      return dateArrays.length ? { ...plan(call, schedule, building), dateArrays } : []
    })
    return rows.sort((a, b) => byDays(a.dateArrays, b.dateArrays))
  },
  postHPQryConflictSchedule: (form, call) =>
    conflicts(call, form).map((one) => ({ ...one, hpScheduleDTO: one.scheduleDto })),
})

// The name on the left is answered by the handler on the right, so a change to a handler reaches
// these callers as well.
serveAlike({
  postScheduleAdd: 'scheduleAdd',
  postHPSchduleUpdate: 'scheduleUpdate',
  postScheduleDeletes: 'calendarDelete',
  postSchduleEnableSchedule: 'enableSchedule',
  postScheduleEnableScheduleTask: 'enableScheduleTask',
  scheduleAddFCU: 'scheduleAdd',
  scheduleUpdateFCU: 'scheduleUpdate',
  qryConflictScheduleFCU: 'qryConflictSchedule',
  getByIdFCU: 'getById',
  calendarDeleteFCU: 'calendarDelete',
  enableScheduleFCU: 'enableSchedule',
  enableScheduleTaskFCU: 'enableScheduleTask',
  calendarPeriodFCU: 'calendarPeriod',
})
