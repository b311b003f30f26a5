/*
 * Keeps the schedules of each building in memory, runs their commands when they fall due and
 * serves the calls that list, change and check them. A timetable is made with its first schedules
 * when a building is first asked for, and `put` is the one way in for new and edited schedules.
 * `runDue` is registered at load and moves the mark `until` forward, so that a command runs once.
 * Calendars, the conflict check and the running of commands share `runsOn`. Calls that change a
 * stored schedule find it by its id, which also tells the project, and check the rights to its
 * devices first.
 */
import type { CalendarTask, ScheduleCommand, ScheduleForm } from '../src/api/calls/devices'
import { command, remember, whenDue } from './building/commands'
import { mayCommand, nameIn, say, unitFor } from './building/find'
import { buildingOf, tree, type Building, type Group, type Unit } from './building/units'
import { dayText, now } from './core/clock'
import { refuse, serve, type Call } from './core/serve'
import { buildingFor, needsFor, siteOf, type Site } from './projects'

type Command = ScheduleCommand & { id: string; status: 'ENABLE' | 'DISABLE' }
interface Schedule extends Omit<ScheduleForm, 'taskInstructList'> {
  id: string
  status: 'ENABLE' | 'DISABLE'
  commands: Command[]
  /** 4: a controller in the building made it */
  origin?: number
}
interface Timetable {
  list: Schedule[]
  /**
   * Counts up and is not turned back by a deletion, so an id does not return.
   */
  next: number
  /** everything due up to here has run */
  until: number
}

const DAY = 86_400_000
const MINUTE = 60_000
/** how far back the log reaches when somebody first looks at a building */
const HISTORY = 7 * DAY
/** after a longer leap of the clock only the last days are caught up with */
const MOST = 60 * DAY

const timetables = new WeakMap<Building, Timetable>()
/** Ids are told without their project, so they hold it. */
const IDS = 1000

function timetableOf(building: Building): Timetable {
  const known = timetables.get(building)
  if (known) return known
  const { site, since } = building
  // The mark starts seven days before `since`, so the first run fills the log with a week of past
  // commands.
  const made: Timetable = { list: [], next: 1, until: since - HISTORY }
  timetables.set(building, made)
  const units = [...building.units.values()]
  // A building without units keeps an empty timetable, as there is nothing to plan for.
  if (!units.length) return made
  const [year] = dayText(since, site.zone).split('-')
  const seeded = (name: string, days: string, repeatMode: number, nids: string[], times: [string, '0' | '1'][]) =>
    put(made, site, {
      projectId: site.id,
      name,
      startDate: `${year}-01-01`,
      endDate: `${Number(year) + 1}-12-31`,
      scheduleRule: `0 0 0 ? * ${days}`,
      repeatMode,
      status: 'ENABLE',
      scheduleType: 'NORMAL',
      deviceType: 'indoor',
      isAll: 0,
      taskInstructList: times.map(([runTime, value]) => ({
        deviceNids: nids,
        scheduleRule: '',
        runTime,
        orderName: `${runTime} | ${value === '1' ? 'ON' : 'OFF'}`,
        propertyList: [{ name: 'onOff', value }],
      })),
    })
  const nidsOf = (from: number, to: number) => units.slice(from, to).map(({ nid }) => nid)
  // With 100 units the working hours cover those at 40 to 79, with 60 units those at 30 to 59. A
  // single unit gives 0 and is still included.
  const first = units.length > 80 ? 40 : Math.floor(units.length / 2)
  const hours = nidsOf(first, first + 40)
  seeded('Working hours', '1,2,3,4,5', 2, hours, [
    ['07:30', '1'],
    ['19:00', '0'],
  ])
  // Takes six units from 82 on, clear of the 40 with working hours. Origin 4 makes `mayPlan`
  // refuse changes.
  if (units.length > 90) seeded('Weekend setback', '6,7', 3, nidsOf(82, 88), [['20:00', '0']]).origin = 4
  return made
}

function put(timetable: Timetable, site: Site, form: ScheduleForm, old?: Schedule): Schedule {
  const { taskInstructList, ...rest } = form
  // Project 12 with number 1 gives 12001, and `found` divides by 1000 to get 12 back. This holds
  // while the number stays below 1000.
  const id = old?.id ?? String(Number(site.id) * IDS + timetable.next++)
  // `0 0 0 ? * ` is ten characters long, so what remains is the list of weekdays.
  const days = form.scheduleRule.slice(10)
  // what begins with _ belongs to the page
  const kept = Object.fromEntries(Object.entries(rest).filter(([name]) => !name.startsWith('_'))) as typeof rest
  const schedule: Schedule = {
    ...kept,
    id,
    status: form.status ?? 'ENABLE',
    commands: taskInstructList.map((one, i) => {
      const [hour, minute] = one.runTime.split(':')
      // `07:30` on days 1 to 5 becomes `0 30 7 ? * 1,2,3,4,5`.
      const scheduleRule = `0 ${Number(minute)} ${Number(hour)} ? * ${days}`
      // The id is the schedule's with two digits for the position, such as 1200101, and replaces
      // whatever id was sent. Saving in another order therefore numbers the commands anew.
      return { ...one, id: `${id}${String(i + 1).padStart(2, '0')}`, status: one.status ?? 'ENABLE', scheduleRule }
    }),
  }
  // `old` must be the very object from the list, as `found` returns it, since it is looked up by
  // identity.
  if (old) timetable.list[timetable.list.indexOf(old)] = schedule
  else timetable.list.push(schedule)
  return schedule
}

/** Whether a schedule runs on a day, "YYYY-MM-DD". */
function runsOn(
  { startDate, endDate, excludeDate, scheduleRule, alwaysEnable, ...one }: Schedule,
  day: string,
): boolean {
  if (one.holidaySchedule) return false // the local cloud knows no public holidays
  // Sunday is 0 in JavaScript but 7 in the rule.
  const weekday = new Date(`${day}T00:00Z`).getUTCDay() || 7
  if (!scheduleRule.slice(10).split(',').includes(String(weekday))) return false
  // A yearly period compares only month and day, so `2024-06-01` becomes `06-01`.
  const [from, to, at] = alwaysEnable ? [startDate.slice(5), endDate.slice(5), day.slice(5)] : [startDate, endDate, day]
  // When the start lies after the end, the period reaches over New Year, and only the gap between
  // is out. From `12-01` to `02-28`, `06-15` fails while `01-10` passes.
  if (from <= to ? at < from || at > to : at < from && at > to) return false
  // Excluded days are single dates or spans such as `2025-05-01~2025-05-03`, separated by commas.
  // An empty part matches nothing. Full dates are compared even for yearly schedules.
  return !(excludeDate ?? '').split(',').some((part) => {
    const [first = '', last = first] = part.split('~')
    return first && day >= first && day <= last
  })
}

/**
 * The zone is in hours ahead of UTC: with zone 8, a day begins at 16:00 UTC of the day before.
 */
const midnight = (day: string, site: Site) => Date.parse(`${day}T00:00Z`) - site.zone * 3_600_000
function momentOf(day: string, runTime: string, site: Site): number {
  const [hour, minute] = runTime.split(':').map(Number)
  return midnight(day, site) + (hour! * 60 + minute!) * MINUTE
}
function daysFrom(first: string, last: string): string[] {
  const from = Date.parse(`${first}T00:00Z`)
  // Both ends count: 1 to 3 March gives 2 + 1 = 3 days. A reversed span or an unreadable date
  // gives an empty list, and 800 days are the limit.
  const many = Math.floor((Date.parse(`${last}T00:00Z`) - from) / DAY) + 1
  return Array.from({ length: Math.min(Math.max(many || 0, 0), 800) }, (_, i) => dayText(from + i * DAY, 0))
}

/** Runs the commands of schedules that fell due since the last time, each at its own moment. */
function runDue(building: Building, time: number) {
  const timetable = timetableOf(building)
  const { site, units, since } = building
  const from = Math.max(timetable.until, time - MOST)
  // Goes on only once a new minute has begun, as run times are whole minutes. A clock set back
  // also ends here.
  if (Math.floor(time / MINUTE) <= Math.floor(from / MINUTE)) return
  // The mark moves before any command is given, so an error further down does not make the same
  // span run again.
  timetable.until = time
  // Days are taken in the site's zone and whole, so moments outside the span come along and are
  // cut off below.
  const due = daysFrom(dayText(from, site.zone), dayText(time, site.zone)).flatMap((day) =>
    timetable.list
      .filter((schedule) => schedule.status === 'ENABLE' && runsOn(schedule, day))
      .flatMap((schedule) =>
        schedule.commands
          .filter(({ status }) => status === 'ENABLE')
          .map((one) => ({ schedule, one, at: momentOf(day, one.runTime, site) })),
      ),
  )
  // Sorted across all schedules, so that of two commands for one unit the later is given last.
  for (const { schedule, one, at } of due.sort((a, b) => a.at - b.at)) {
    // The start is excluded and the end included, so a moment exactly on the mark belongs to one
    // run only.
    if (at <= from || at > time) continue
    // Units that the building does not have are passed over, and a command left with none is not
    // given.
    const chosen = one.deviceNids.flatMap((nid) => units.get(nid) ?? [])
    if (!chosen.length) continue
    const task = command(site.id, 1, chosen, one.propertyList, schedule.name, at)
    task.period = { startTime: schedule.startDate, endTime: schedule.endDate, prjScheduleTime: one.runTime }
    // Only commands from before `since`, the replayed past, are handed to `remember`.
    if (at < since) remember(task)
  }
}
whenDue(runDue)

/** What somebody may look at who reaches only some devices: the schedules that command one of these. */
const shown = ({ list }: Timetable, { only }: Site): Schedule[] =>
  only ? list.filter(({ commands }) => commands.some((one) => one.deviceNids.some((nid) => only.has(nid)))) : list

function found(call: Call, id: unknown): { schedule: Schedule; building: Building; timetable: Timetable } {
  // The project is read from the id, so callers need not send it: 12001 leads to project 12. A
  // schedule outside the caller's reach is refused with the same 404 as one that does not exist.
  const site = siteOf(call, Math.floor(Number(id) / IDS))
  const building = buildingOf(site)
  const timetable = timetableOf(building)
  const schedule =
    shown(timetable, site).find((one) => one.id === String(id)) ??
    refuse(say(call, 'There is no such schedule', '日程不存在'), 404)
  return { schedule, building, timetable }
}
/**
 * A device named by several commands counts once, and devices missing from the given building drop
 * out. Which building is passed thus decides whose units are seen.
 */
const unitsOf = ({ commands }: Schedule, { units }: Building): Unit[] =>
  [...new Set(commands.flatMap(({ deviceNids }) => deviceNids))].flatMap((nid) => units.get(nid) ?? [])

/** Who may not plan for every device of a schedule does not change it. */
function mayPlan(call: Call, units: readonly Unit[], schedule?: Schedule) {
  needsFor(call, units, 'app-schedule')
  if (schedule?.origin === 4)
    refuse(say(call, 'This schedule belongs to a controller in the building', '该日程由现场控制器管理，不可修改'))
}

const DATE = /^\d{4}-\d\d-\d\d$/
function checked(call: Call, form: ScheduleForm): ScheduleForm {
  const { startDate, endDate, scheduleRule, taskInstructList: list } = form
  const name = nameIn(call, form.name)
  // Dates of this form sort as text in order of time, so no parsing is needed.
  if (!DATE.test(startDate) || !DATE.test(endDate) || startDate > endDate)
    refuse(say(call, 'Please select date', '请选择日期'))
  // Guarantees the ten-character beginning that `put` and `runsOn` cut off without looking.
  if (!/^0 0 0 \? \* [1-7](,[1-7])*$/.test(scheduleRule))
    refuse(say(call, 'Please select the repeat rule', '请选择重复'))
  if (!Array.isArray(list) || !list.length) refuse(say(call, 'There is no command', '请添加指令'))
  for (const { runTime, propertyList, deviceNids } of list) {
    if (!/^([01]\d|2[0-3]):[0-5]\d$/.test(runTime)) refuse(say(call, 'Please select a time', '请选择时间'))
    if (!deviceNids?.length) refuse(say(call, 'Please select device', '请选择设备'))
    const units = deviceNids.map((nid) => unitFor(call, nid, form.projectId))
    mayCommand(call, propertyList, units)
    mayPlan(call, units)
  }
  return { ...form, name }
}

/** The groups with only these units. */
function treeOf(building: Building, chosen: readonly Unit[], call: Call) {
  const groups = new Map<number, Group>()
  for (const { groupId } of chosen)
    for (let group = building.groups.get(groupId); group; group = building.groups.get(group.parentId))
      groups.set(group.id, group)
  const units = new Map(chosen.map((unit) => [unit.nid, unit]))
  return tree({ ...building, units, groups }, true, say(call, 'Ungrouped', '未分组'))
}

/**
 * One entry for each command. `days` only fills the date range, while `day` decides whether the
 * command's moment has passed.
 */
function entries(building: Building, schedule: Schedule, days: readonly string[], day: string): CalendarTask[] {
  const { commands, id, name, startDate, endDate, projectId: _project, ...rest } = schedule
  const area = [...new Set(unitsOf(schedule, building).map(({ groupId }) => building.groups.get(groupId)?.name ?? '-'))]
  return commands.map((one) => ({
    ...rest,
    name,
    scheduleId: id,
    scheduleTaskId: one.id,
    scheduleName: name,
    taskCount: commands.length,
    dateRange: [...days],
    startTime: startDate,
    endTime: endDate,
    area,
    hpArea: [],
    taskInstruct: one,
    runTime: one.runTime,
    executed: momentOf(day, one.runTime, building.site) <= now(),
  }))
}

/** The days of a schedule in a span, and its next one from today, which tells whether it is still in use. */
function daysOf(schedule: Schedule, span: readonly string[], site: Site): string[] {
  const today = dayText(now(), site.zone)
  // For a yearly schedule 366 days ahead are searched, as its end date says nothing about the
  // years to come.
  const next = daysFrom(today, schedule.alwaysEnable ? dayText(now() + 366 * DAY, 0) : schedule.endDate).find((day) =>
    runsOn(schedule, day),
  )
  // The next day may already lie in the span, so the set keeps it from appearing twice.
  return [...new Set([...span.filter((day) => runsOn(schedule, day)), ...(next ? [next] : [])])].sort()
}

function calendar(call: Call, projectId: string, start: string, end: string) {
  const site = siteOf(call, projectId)
  const building = buildingOf(site)
  const span = daysFrom(start, end)
  const list = shown(timetableOf(building), site)
  // Worked out once for each schedule, since `on` is called for every day of a period and needs
  // the same list each time.
  const days = new Map(list.map((schedule) => [schedule, daysOf(schedule, span, building.site)]))
  const on = (day: string) =>
    list
      .filter((schedule) => runsOn(schedule, day))
      .flatMap((schedule) => entries(building, schedule, days.get(schedule)!, day))
      .sort((a, b) => a.runTime.localeCompare(b.runTime))
  return { span, on }
}

serve({
  scheduleAdd(form, call) {
    const site = siteOf(call, form.projectId)
    // The arguments of `put` are evaluated first, so a refused form adds nothing.
    const { id: _new, ...rest } = checked(call, form)
    return { id: put(timetableOf(buildingOf(site)), site, rest).id }
  },
  scheduleUpdate(form, call) {
    const { schedule, building, timetable } = found(call, form.id)
    // Rights are needed for the devices that the schedule has now, and through `checked` also for
    // those that it is to get.
    mayPlan(call, unitsOf(schedule, building), schedule)
    put(timetable, building.site, checked(call, { ...form, projectId: building.site.id }), schedule)
    return true
  },
  qryConflictSchedule(form, call) {
    const building = buildingOf(siteOf(call, form.projectId))
    // A form not yet saved has an empty id, which equals no other. An edited one is kept from
    // conflicting with itself.
    const mine = { ...form, id: String(form.id ?? ''), status: 'ENABLE', commands: [] } as Schedule
    const days = daysFrom(form.startDate, form.endDate).filter((day) => runsOn(mine, day))
    return timetableOf(building)
      .list.filter(
        (other) => other.id !== mine.id && other.status === 'ENABLE' && days.some((day) => runsOn(other, day)),
      )
      .flatMap((other) =>
        other.commands.flatMap(({ runTime, status, deviceNids }) => {
          // Only the same minute conflicts: 07:30 and 07:31 go together.
          const asked = form.taskInstructList.filter((one) => one.runTime === runTime)
          // A command that is switched off wants no devices and so reports nothing.
          const wanted = new Set(status === 'ENABLE' ? asked.flatMap((one) => one.deviceNids) : [])
          return deviceNids
            .filter((nid) => wanted.has(nid))
            .map((nid) => ({
              nid,
              devName: building.units.get(nid)?.name ?? nid,
              runTime,
              scheduleId: other.id,
              scheduleDto: { id: other.id, editable: other.origin !== 4 },
            }))
        }),
      )
  },
  getById({ scheduleId }, call) {
    const { schedule, building } = found(call, scheduleId)
    const { commands, startDate, endDate, projectId: _project, ...rest } = schedule
    return {
      ...rest,
      startTime: startDate,
      endTime: endDate,
      scheduleTaskDtos: commands.map(({ id, status, ...context }) => ({
        id,
        status,
        context: JSON.stringify(context),
      })),
      deviceTree: treeOf(building, unitsOf(schedule, buildingFor(call, building.site.id)), call),
    }
  },
  calendarDelete(ids, call) {
    if (!Array.isArray(ids) || !ids.length) refuse(say(call, 'No schedule is chosen', '没有选中日程'))
    const gone = ids.map((id) => found(call, id))
    // Everything is found and checked before the first removal, so one refusal leaves all the
    // schedules in place.
    for (const { schedule, building } of gone) mayPlan(call, unitsOf(schedule, building), schedule)
    for (const { schedule, timetable } of gone) timetable.list = timetable.list.filter((one) => one !== schedule)
    return true
  },
  enableSchedule({ enable, scheduleId }, call) {
    const { schedule, building } = found(call, scheduleId)
    mayPlan(call, unitsOf(schedule, building), schedule)
    schedule.status = enable ? 'ENABLE' : 'DISABLE'
    return true
  },
  enableScheduleTask({ enable, scheduleTaskId }, call) {
    // Without its last two digits a command's id is that of its schedule: 1200101 leads to 12001.
    const { schedule, building } = found(call, String(scheduleTaskId).slice(0, -2))
    mayPlan(call, unitsOf(schedule, building), schedule)
    const one =
      schedule.commands.find(({ id }) => id === String(scheduleTaskId)) ??
      refuse(say(call, 'There is no such command', '指令不存在'), 404)
    one.status = enable ? 'ENABLE' : 'DISABLE'
    return true
  },
  calendarDay: ({ day, projectId }, call) => ({ tasks: calendar(call, projectId, day, day).on(day) }),
  calendarPeriod({ start, end, projectId }, call) {
    const { span, on } = calendar(call, projectId, start, end)
    return span.map((day) => ({ day, tasks: on(day) })).filter(({ tasks }) => tasks.length)
  },
  calendarPeriodCollect({ start, end, projectId }, call) {
    const site = siteOf(call, projectId)
    const building = buildingOf(site)
    const span = daysFrom(start, end)
    return shown(timetableOf(building), site).flatMap((schedule) => {
      const days = span.filter((day) => runsOn(schedule, day))
      // A schedule is told once, by its first command on its first day in the span, however many
      // days and commands it has.
      return days.length ? entries(building, schedule, days, days[0]!).slice(0, 1) : []
    })
  },
})
