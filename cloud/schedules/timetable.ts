import { command, MOST, markDone, whenDue } from '../building/commands'
import { buildingOf } from '../building/units'
import type { Building, Site } from '../model/machines'
import { dayText } from '../core/clock'
import { daysFrom, momentOf, runsOn } from './days'
import { firstSchedules } from './first'
import { unitsOf, type Draft, type Schedule } from './schedule'

interface Timetable {
  list: Schedule[]
  next: number
  /** everything due up to here has run */
  until: number
  /** before this moment no command can fall due */
  quiet: number
}

const DAY = 86_400_000
const MINUTE = 60_000
/** how far back schedules have run when a building is made */
const HISTORY = 7 * DAY
/** Calls name schedules and their commands without the project, so their ids begin with it. */
const IDS = 1_000_000
export const siteIdOf = (id: unknown) => Math.floor(Number(id) / IDS)

/** by the site, since people who reach only some devices get a building object of their own */
const timetables = new WeakMap<Site, Timetable>()

export function timetableOf({ site }: Building): Timetable {
  const known = timetables.get(site)
  if (known) return known
  const building = buildingOf(site)
  const made: Timetable = { list: [], next: 1, until: building.since - HISTORY, quiet: 0 }
  timetables.set(site, made)
  // one that opened without machines begins with nothing
  if (Object.keys(site.holds).length)
    for (const draft of firstSchedules(building, dayText(made.until + DAY, site.zone))) put(building, draft)
  return made
}

/** Adds a schedule, or puts it in the place of an old one. */
export function put(building: Building, draft: Draft, old?: Schedule): Schedule {
  const timetable = timetableOf(building)
  const newId = () => String(Number(building.site.id) * IDS + timetable.next++)
  timetable.quiet = 0
  const kept = new Set(old?.commands.map(({ id }) => id))
  const schedule: Schedule = {
    ...draft,
    id: old?.id ?? newId(),
    ran: old?.ran ?? new Set(),
    forgetSmartSchId: draft.forgetSmartSchId ?? old?.forgetSmartSchId,
    commands: draft.commands.map((one) => ({ ...one, id: kept.delete(one.id) ? one.id : newId() })),
  }
  if (old) timetable.list[timetable.list.indexOf(old)] = schedule
  else timetable.list.push(schedule)
  return schedule
}

/** Before groups are deleted: schedules for whatever stands in them go on with the units that are there now. */
export function keepUnits(building: Building, groups: ReadonlySet<string>) {
  const { list } = timetableOf(building)
  list.forEach((schedule, i) => {
    const commands = schedule.commands.map((one) => {
      const { partitionCodeList = [], groupQries = [] } = one.query ?? {}
      const codes = [...partitionCodeList, ...groupQries.map(({ partitionCode }) => partitionCode)]
      if (!codes.some((code) => groups.has(String(code)))) return one
      return { ...one, query: undefined, nids: unitsOf(one, building).map(({ nid }) => nid) }
    })
    list[i] = { ...schedule, commands }
  })
}

/** When a time of day comes next. */
const nextAt = (runTime: string, zone: number, time: number) =>
  time + DAY - ((time - momentOf('1970-01-01', runTime, zone)) % DAY)

/** Runs the commands of schedules that fell due since the last time, each at its own moment. */
whenDue((building, time) => {
  const timetable = timetableOf(building)
  const { site, since } = building
  const from = Math.max(timetable.until, time - MOST)
  if (Math.floor(time / MINUTE) <= Math.floor(from / MINUTE)) return
  timetable.until = time
  if (time < timetable.quiet && time - from < DAY) return
  const times = timetable.list.flatMap(({ commands }) => commands.map(({ runTime }) => runTime))
  timetable.quiet = Math.min(...times.map((runTime) => nextAt(runTime, site.zone, time)))
  const due = daysFrom(dayText(from, site.zone), dayText(time, site.zone)).flatMap((day) =>
    timetable.list
      .filter((schedule) => schedule.on && runsOn(schedule, day))
      .flatMap((schedule) =>
        schedule.commands
          .filter(({ on }) => on)
          .map((one) => ({ schedule, one, day, at: momentOf(day, one.runTime, site.zone) })),
      ),
  )
  for (const { schedule, one, day, at } of due.sort((a, b) => a.at - b.at)) {
    if (at <= from || at > time) continue
    schedule.ran.add(`${day} ${one.runTime}`)
    const units = unitsOf(one, building)
    if (!units.length) continue
    const { name: of, startDate, endDate, origin } = schedule
    const period = { startTime: startDate, endTime: endDate, prjScheduleTime: one.runTime }
    const task = command({ kind: 'schedule', units, controls: one.propertyList, of, period, origin, at })
    if (at < since) markDone(task)
  }
})
