/*
 * Turns stored schedules into what callers receive: a full record, a heat pump plan, or calendar
 * entries for a day. These share the fields from common and look up devices in the building they
 * are given, so a narrowed building yields the caller's devices alone. Nothing here changes a
 * schedule. calendarTasks returns a function that remembers whether it has already told the
 * devices, so it has to be called in the order in which the days are shown.
 */
import type { CalendarTask, HeatPumpSchedule, ScheduleCommand, ScheduleRecord } from '../../src/api/calls/schedules'
import { isHeatPump } from '../building/heatPump'
import { placeName, tree } from '../building/units'
import type { Building, Group, Unit } from '../model/machines'
import { dayText, now } from '../core/clock'
import { say, type Call } from '../core/serve'
import { dayAhead, nextDay } from './days'
import { typeOf, unitsOf, type Command, type DeviceType, type Schedule } from './schedule'

/** The id by which schedules name a unit: for heat pumps that of their control system, "s…". */
export const idOf = (unit: Unit) => (isHeatPump(unit) ? unit.nid.replace('n', 's') : unit.nid)

const status = (on: boolean) => (on ? ('ENABLE' as const) : ('DISABLE' as const))
const HEAT_PUMPS: readonly DeviceType[] = ['heatingUnit', 'heatingWaterUnit', 'moduleUnit']
/**
 * The set keeps the order in which types first appear, and common and recordOf rely on that order.
 */
const typesOf = ({ commands }: Schedule) => [...new Set(commands.map(({ deviceType }) => deviceType))]
export const forHeatPumps = (schedule: Schedule) => typesOf(schedule).every((type) => HEAT_PUMPS.includes(type))

function common(schedule: Schedule) {
  const { name, scheduleType, scheduleRule, repeatMode, ignoreHoliday, alwaysEnable, excludeDate } = schedule
  // A second type makes the schedule mixed: heatingUnit with moduleUnit gives
  // "commercialHeatPump", indoor with heatingWaterUnit gives "integrated". A single type stands
  // for itself.
  const [first, other] = typesOf(schedule)
  return {
    id: schedule.id,
    name,
    scheduleType,
    scheduleRule,
    repeatMode,
    holidaySchedule: repeatMode === 4,
    ignoreHoliday,
    alwaysEnable,
    excludeDate,
    deviceType: other ? (forHeatPumps(schedule) ? 'commercialHeatPump' : 'integrated') : first!,
    startTime: schedule.startDate,
    endTime: schedule.endDate,
  }
}

function instruct(one: Command, { scheduleRule }: Schedule, units: readonly Unit[]): ScheduleCommand {
  // Number drops leading zeros, and slice(5) cuts the "0 0 0" off the rule: "07:30" with "0 0 0 ?
  // * 1,2" gives "0 30 7 ? * 1,2". An empty rule gives just "0 30 7".
  const [hour, minute] = one.runTime.split(':').map(Number)
  return {
    deviceNids: units.map(idOf),
    deviceSns: units.map(({ number }) => number),
    scheduleRule: `0 ${minute} ${hour}${scheduleRule.slice(5)}`,
    runTime: one.runTime,
    runMode: 'TIMING',
    orderName: one.orderName,
    propertyList: [...one.propertyList],
    deviceType: one.deviceType,
    ...(one.query && { isQuery: true, hpControlDeviceQry: one.query }),
  }
}
const commandsOf = (schedule: Schedule, building: Building) =>
  schedule.commands.map((one) => ({
    id: one.id,
    status: status(one.on),
    context: JSON.stringify(instruct(one, schedule, unitsOf(one, building))),
  }))

/**
 * A device that several commands name by nid counts once, because the set compares the unit
 * objects.
 */
const devicesOf = ({ commands }: Schedule, building: Building) =>
  new Set(commands.flatMap((one) => unitsOf(one, building)))

/** The groups with only these units. */
function treeOf(building: Building, chosen: readonly Unit[], call: Call) {
  // Climbs from the group of each unit to the top, so that the tree keeps the groups above; a
  // shared parent is stored once.
  const groups = new Map<number, Group>()
  for (const { groupId } of chosen)
    for (let group = building.groups.get(groupId); group; group = building.groups.get(group.parentId))
      groups.set(group.id, group)
  // The units are copied because their nid is replaced by the shown id, which must not reach the
  // building. The keys keep the original nid.
  const units = new Map(chosen.map((unit) => [unit.nid, { ...unit, nid: idOf(unit) }]))
  return tree({ ...building, units, groups }, true, say(call, 'Ungrouped', '未分组'))
}

export function recordOf(schedule: Schedule, building: Building, call: Call): ScheduleRecord {
  const devices = [...devicesOf(schedule, building)]
  const types = typesOf(schedule)
  const main = types.find((type) => type === 'indoor') ?? types[0]!
  // The devices come from this same building, so equal counts of the main type mean that all of
  // them are commanded. For a limited caller that is all within their reach.
  const many = (units: Iterable<Unit>) => [...units].filter((unit) => typeOf(unit) === main).length
  return {
    ...common(schedule),
    status: status(schedule.on),
    isAll: many(devices) === many(building.units.values()) ? 1 : 0,
    isContainLockControl: schedule.commands.some((one) => one.propertyList.some(({ name }) => /lock/i.test(name))),
    scheduleTaskDtos: commandsOf(schedule, building),
    deviceTree: types.flatMap((deviceType) =>
      treeOf(
        building,
        devices.filter((unit) => typeOf(unit) === deviceType),
        call,
      ).map((node) => ({ ...node, deviceType })),
    ),
    origin: schedule.origin,
  }
}

/** The groups in which units stand, or the top ones above them. */
function areas(units: Iterable<Unit>, { groups }: Building, call: Call, top = false): string[] {
  const found = new Set<Group | undefined>()
  for (const { groupId } of units) {
    let group = groups.get(groupId)
    // Stops at the group whose parent is not in the building. A unit without a known group leaves
    // undefined in the set, which becomes "Ungrouped" at the end.
    while (top && group && groups.has(group.parentId)) group = groups.get(group.parentId)
    found.add(group)
  }
  // Walks through the groups of the building, so names keep that order whatever the order of the
  // devices.
  const names = [...groups.values()].filter((group) => found.has(group)).map(({ id }) => placeName(groups, id)!)
  return found.has(undefined) ? [...names, say(call, 'Ungrouped', '未分组')] : names
}

/**
 * The last day itself still counts: an end on 2026-12-14 is over from the 15th in the building's
 * time zone.
 */
const over = ({ alwaysEnable, endDate }: Schedule, building: Building) =>
  !alwaysEnable && endDate < dayText(now(), building.site.zone)

export const heatPumpSchedule = (schedule: Schedule, building: Building, call: Call): HeatPumpSchedule => ({
  ...common(schedule),
  status: over(schedule, building) ? 'INEFFECTIVE' : status(schedule.on),
  executeAreaList: areas(devicesOf(schedule, building), building, call).map((groupName) => ({ groupName })),
  scheduleTaskDTOList: commandsOf(schedule, building),
})

/** The day of its next run; the commands that are over today come again later. */
function nextRun(schedule: Schedule, { site }: Building): string | undefined {
  const on = schedule.commands.filter((one) => one.on)
  // With commands at 08:00 and 18:00, at noon the first is ahead tomorrow and the second today, so
  // the search begins today. If all commands are off, their times count nevertheless.
  const [first = ''] = (on.length ? on : schedule.commands).map(({ runTime }) => dayAhead(runTime, site.zone)).sort()
  return nextDay(first, schedule)
}

/** The commands of a schedule as a calendar shows them on a day. */
export function calendarTasks(schedule: Schedule, building: Building, call: Call) {
  const { id, name, ...rest } = common(schedule)
  const devices = [...devicesOf(schedule, building)]
  const next = nextRun(schedule, building)
  const shared = {
    ...rest,
    scheduleId: id,
    scheduleName: name,
    status: status(schedule.on),
    taskCount: schedule.commands.length,
    deviceTree: areas(devices, building, call, true).map((one) => ({ name: one })),
    origin: schedule.origin,
  }
  const none = { area: [], hpArea: [], deviceNids: [] }
  let reached = {
    area: areas(
      devices.filter((unit) => !isHeatPump(unit)),
      building,
      call,
    ),
    hpArea: areas(devices.filter(isHeatPump), building, call),
    deviceNids: devices.map(idOf),
  }
  // By default the range holds the day and the next run, merged when they are the same day.
  // Without a next run it is the day alone.
  return (day: string, dateRange = [...new Set([day, next ?? day])]): CalendarTask[] =>
    schedule.commands.map(({ id: scheduleTaskId, on, runTime, propertyList }) => {
      const { deviceNids, ...places } = reached
      // only the first entry lists the devices: ten thousand of them in every entry would make the answer huge
      reached = none
      // Runs are remembered by day and time, not by command, so two commands of one schedule at
      // 18:00 count as executed together.
      return {
        ...shared,
        ...places,
        scheduleTaskId,
        taskStatus: status(on),
        dateRange,
        taskInstruct: { runTime, propertyList: [...propertyList], deviceNids },
        runTime,
        executed: schedule.ran.has(`${day} ${runTime}`),
      }
    })
}
