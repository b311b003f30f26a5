/*
 * Turns a form as it was sent into a draft, or refuses it at the first thing that is wrong.
 * `draftOf` checks the schedule as a whole, then each command: its time, its devices through
 * `chosen`, their common type and the caller's right to the settings. The draft is built only from
 * named fields and is returned, not stored.
 */
import type { ScheduleCommand, ScheduleForm } from '../../src/api/calls/schedules'
import { nameIn, nidsIn } from '../building/find'
import { mayCommand } from '../building/rights'
import type { Building, Site } from '../model/machines'
import { refuse, say, type Call } from '../core/serve'
import { buildingFor, needs, siteOf } from '../projects'
import { typeOf, unitsOf, type Command, type Draft } from './schedule'

/** The devices that a command is for: those that it lists, or a query that finds them anew whenever it runs. */
function chosen(call: Call, one: ScheduleCommand, site: Site, reach: Building): Pick<Command, 'nids' | 'query'> {
  const { isQuery, hpControlDeviceQry: query, deviceNids } = one
  if (!isQuery) return { nids: nidsIn(call, deviceNids, reach) }
  // A query without a project is taken to mean this one; one that names another project is
  // refused.
  if (!query?.masterType || String(query.projectId ?? site.id) !== site.id)
    refuse(say(call, 'These units are not told clearly', '设备范围不明确'))
  // units that are off now, for example, are meant also when they run later
  const all = { nids: [], query: { ...query, status: '' } }
  // For somebody who reaches only some devices, the query is settled now into a fixed list, so it
  // cannot find further units later.
  return site.only ? { nids: unitsOf(all, reach).map(({ nid }) => nid) } : all
}

const DATE = /^\d{4}-\d\d-\d\d$/
const RULE = /^0 0 0 \? \* [1-7](,[1-7])*$/

/** A schedule as it was sent, once everything in it has been checked. */
export function draftOf(call: Call, form: ScheduleForm): Draft {
  const { startDate, endDate, scheduleRule = '', repeatMode, taskInstructList: list } = form
  const site = siteOf(call, form.projectId)
  const reach = buildingFor(call, site.id)
  const name = nameIn(call, form.name)
  if (form.forgetSmartSchId !== undefined) needs(call, 'planSwitchOff', site)
  // A yearly period may end before it begins, as from December to February.
  if (!DATE.test(startDate) || !DATE.test(endDate) || (startDate > endDate && !form.alwaysEnable))
    refuse(say(call, 'Please select date', '请选择日期'))
  // Mode 4 needs no weekdays, since `runsOn` answers it before reading the rule.
  if (![0, 1, 2, 3, 4].includes(repeatMode) || !(RULE.test(scheduleRule) || repeatMode === 4))
    refuse(say(call, 'Please select the repeat rule', '请选择重复'))
  if (!Array.isArray(list) || !list.length) refuse(say(call, 'There is no command', '请添加指令'))
  const times = new Set<string>()
  const commands = list.map((one): Command => {
    const { runTime, propertyList } = one
    if (!/^([01]\d|2[0-3]):[0-5]\d$/.test(runTime)) refuse(say(call, 'Please select a time', '请选择时间'))
    const devices = chosen(call, one, site, reach)
    // Queries are resolved here too, so that one finding nothing at present is refused.
    const units = unitsOf(devices, reach)
    if (!units.length) refuse(say(call, 'Please select device', '请选择设备'))
    // The set holds each type once, so a second element means mixed types.
    const [deviceType, other] = new Set(units.map(typeOf))
    if (other) refuse(say(call, 'Please choose units of one type', '请选择同一类型的机组'))
    // Two commands at 07:30 may stand together if their types differ, but not for the same type.
    const time = `${deviceType} ${runTime}`
    if (times.has(time)) refuse(say(call, 'Time repeated. Please modify the time', '时间重复，请修改时间'))
    times.add(time)
    mayCommand(call, propertyList, units)
    return {
      id: String(one.id ?? ''),
      on: one.status !== 'DISABLE',
      runTime,
      orderName: String(one.orderName ?? ''),
      propertyList: propertyList.map(({ name: key, value }) => ({ name: key, value })),
      deviceType: deviceType!,
      ...devices,
    }
  })
  return {
    name,
    startDate,
    endDate,
    alwaysEnable: !!form.alwaysEnable,
    excludeDate: String(form.excludeDate ?? ''),
    repeatMode,
    scheduleRule,
    ignoreHoliday: repeatMode === 0 && !!form.ignoreHoliday,
    // a schedule that is over has the status `INEFFECTIVE`: saved like that it is switched off
    on: (form.status ?? 'ENABLE') === 'ENABLE',
    scheduleType: form.scheduleType === 'SPECIAL' ? 'SPECIAL' : 'NORMAL',
    forgetSmartSchId: form.forgetSmartSchId,
    commands,
  }
}
