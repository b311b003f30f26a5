/*
 * Finds out week by week what is wrong with a machine and answers the calls that list, open, count
 * and chart this. Warnings are not stored: warningsOf derives them afresh from wear, faults and
 * valve, so an id has to name machine, week and type to be found again. Read marks and repair
 * orders are kept under that id and joined on in row. The charts do not use warnings at all; they
 * go over single days and share one way of scaling.
 */
import type { ChillerWarning, WarningType } from '../../src/api/calls/chiller'
import type { Machine } from '../building/chiller'
import type { Words } from '../model/machines'
import { readBy } from '../building/faults'
import { HELPER, orderFor, stageOf } from '../building/repairs'
import { dayText, localText, now } from '../core/clock'
import { refuse, say, serve, type Call } from '../core/serve'
import { PROGRESS } from '../faults'
import { valveSticks, wasted } from './chillers'
import {
  courseOf,
  DAY,
  dayNumber,
  dayStart,
  firstDay,
  HOUR,
  ordersAbout,
  placeOf,
  wearOf,
  weekOf,
  zoneOf,
  type Worn,
} from './course'
import { average, daysOf, isPoor, waste, type Day } from './days'
import { diagnosed, listed, machineFor, machinesByCode, panelOf } from './find'
import { rounded } from './gauges'
import { period } from './history'

/** What the cloud noticed about a machine in one week. */
export interface Warning {
  id: string
  machine: Machine
  /**
   * Also the position in CONTENT and in the result of reasons.
   */
  type: WarningType
  /** first and last day */
  days: [number, number]
  /** the Monday after */
  at: number
}

const WEEKS = 8
/** warnings that were older than this at the first call about a building count as read */
const NEWS = 21 * DAY

/**
 * In the order of the warning types; moving an entry gives existing types the wrong text.
 */
const CONTENT: readonly Words[] = [
  [
    'The condenser gives off its heat badly. It is probably dirty, or there is air in the refrigerant.',
    '冷凝器换热性能严重下降，可能存在结垢或不凝性气体，建议清洗冷凝器。',
  ],
  [
    'The evaporator cools the water badly. It is probably dirty, or refrigerant is missing.',
    '蒸发器换热性能严重下降，可能存在结垢或制冷剂不足，建议检修蒸发器。',
  ],
  ['The unit has raised alarms several times in this week.', '机组本周多次报警，建议安排工程师检查。'],
  ['The unit takes far more energy than it needs for its work.', '机组能耗明显高于正常水平，存在严重浪费。'],
  ['The leaving water does not keep its target temperature.', '出水温度长期偏离目标温度，建议检查水阀。'],
]

/** For each type of warning whether this week gives a reason for one. */
function reasons(machine: Machine, week: number, from: number, to: number, worn: (time: number) => Worn): boolean[] {
  // The wear at both edges of the week is enough to tell whether something crossed its limit in
  // between.
  const [before, after] = [worn(from), worn(to)]
  // True only for the week in which the trouble starts. A part that stays bad does not bring a new
  // warning every week.
  const begins = (is: (one: Worn) => boolean) => !is(before) && is(after)
  const { gauges } = panelOf(machine)
  /** a machine without this gauge gets no warning about the part */
  const fails = (part: 'condenser' | 'evaporator', gauge: string) =>
    gauges.some(({ key }) => key === gauge) && begins((one) => isPoor(one[part]))
  // The order makes the type, from 0 for the condenser to 4 for the valve. Alarms need at least
  // two faults in the week; one is not enough.
  return [
    fails('condenser', 'differ_cond_lwt_and_sat_cond_temp'),
    fails('evaporator', 'differ_evap_lwt_and_sat_evap_temp'),
    machine.wear.between(from, to - 1).length > 1,
    begins((one) => wasted(one) >= 0.13),
    valveSticks(machine, week),
  ]
}

/** The warnings about a machine in the last weeks, the newest first. */
export function warningsOf(machine: Machine): Warning[] {
  if (machine.offline) return []
  const zone = zoneOf(machine)
  // The current week is not over, so the last one told of is the week before.
  const last = weekOf(dayNumber(now(), zone)) - 1
  const worn = wearOf(machine)
  // The oldest of the eight weeks can have begun almost nine weeks ago, late in the current week;
  // hence one week more.
  const at = courseOf(machine, now() - (WEEKS + 1) * 7 * DAY, now())
  return Array.from({ length: WEEKS }, (_, i) => last - i).flatMap((week) => {
    const days: Warning['days'] = [firstDay(week), firstDay(week) + 6]
    // From Monday's midnight to that of the next Monday, which no longer belongs to the week.
    const [from, to] = [dayStart(days[0], zone), dayStart(days[1] + 1, zone)]
    // Six hours into the new week. Until then the week just ended has no warnings yet.
    const told = to + 6 * HOUR
    // Looks at noon from Monday to Friday: day 1 less a half is twelve hours after the start. A
    // machine that ran at none of these moments gets no warnings for the week.
    const ran = [1, 2, 3, 4, 5].some((day) => at(from + (day - 0.5) * DAY)?.running)
    if (!ran || told > now()) return []
    // The position in reasons becomes the type and the end of the id, which makes the id the same
    // at each call.
    return reasons(machine, week, from, to, worn).flatMap((found, type) =>
      found ? { id: `w-${machine.nid}-${week}-${type}`, machine, type: type as WarningType, days, at: told } : [],
    )
  })
}

const orderOf = ({ id, machine }: Warning) => orderFor(placeOf(machine), id)
/** Still waits for somebody to order a repair. */
export const isOpen = (warning: Warning) => !orderOf(warning)
/**
 * Any unfinished order about the machine counts, also one for a different warning.
 */
export const isBusy = (machine: Machine) => ordersAbout(machine).some((order) => stageOf(order) !== 'done')

/**
 * Read by this person, or so old at the first call that nobody needs to be told.
 */
const isRead = (call: Call, { id, at, machine }: Warning) =>
  readBy(call.person).has(id) || at < placeOf(machine).since - NEWS

function row(call: Call, warning: Warning): ChillerWarning {
  const { id, machine, type, days, at } = warning
  // Day numbers are dates without a zone, so they are written with zone 0; the moment below is
  // told in the machine's zone.
  const [startDate, endDate] = days.map((day) => dayText(day * DAY, 0)) as [string, string]
  return {
    id,
    nid: machine.nid,
    deviceName: machine.name,
    warningType: type,
    startDate,
    endDate,
    dt: localText(at, zoneOf(machine)),
    readStatus: isRead(call, warning),
    maintainStatus: !!orderOf(warning),
  }
}

/**
 * The sort is stable: warnings of the same moment keep the order of machines and types.
 */
const newest = (machines: readonly Machine[]) => machines.flatMap(warningsOf).sort((a, b) => b.at - a.at)

function found(call: Call, id: unknown): Warning {
  // The id itself says which machine to ask for, so machineFor can decide on the caller's access
  // before any warning is looked up.
  const nid = /^w-(n\d+-\d+)-/.exec(String(id))?.[1]
  return (
    warningsOf(machineFor(call, nid)).find((one) => one.id === id) ??
    refuse(say(call, 'There is no such warning', '预警不存在'), 404)
  )
}

/** The days of a chart. All points carry the bounds of its axis, which has five steps. */
function chart<T extends Partial<Record<string, number>>>(
  call: Call,
  ask: { nid: string; startDate: string; endDate: string },
  values: (day: Day) => T,
) {
  const days = daysOf(machineFor(call, ask.nid), ...period(call, ask.startDate, ask.endDate))
  const points = days.map(values)
  // The 0 keeps the maximum finite when no day has a value.
  const highest = Math.max(0, ...points.flatMap((one) => Object.values(one).map(Number)))
  // The axis ends at five round steps. For a highest value of 37, a fifth is 7.4 and the size 1;
  // ends of 5, 10 and 25 are too low, so it is 50. For 120 the size is 10 and the end 250.
  const size = 10 ** Math.floor(Math.log10(Math.max(1, highest / 5)))
  const max = 5 * size * [1, 2, 5, 10].find((step) => step * size * 5 >= highest)!
  // Each point has its own copy of the bounds, spread last so that no value can replace them.
  return points.map((one, i) => ({ ...one, time: dayText(days[i]!.day * DAY, 0), min: 0, max }))
}

/**
 * From the gauge's key to the field name in the answer; also the list of what may be asked for.
 */
const CURVES: Record<string, string> = {
  differ_cond_lwt_and_sat_cond_temp: 'differCondLwtAndSatCondTemp',
  differ_evap_lwt_and_sat_evap_temp: 'differEvapLwtAndSatEvapTemp',
  curr_temp: 'currTemp',
  target_temp: 'targetTemp',
}

serve({
  getWarningInfoList: ({ nid, projectCode }, call) =>
    newest(machinesByCode(call, projectCode, nid)).map((one) => row(call, one)),
  getWarningInfoDetail({ id }, call) {
    const warning = found(call, id)
    const order = orderOf(warning)
    // Not every stage needs an entry; without one the text below says that the order was sent.
    const progress = order && PROGRESS[stageOf(order)]
    return {
      ...row(call, warning),
      isSupportMaintain: isOpen(warning) && !isBusy(warning.machine),
      maintainType: order && (order.form.by === HELPER ? HELPER : 'activeWarranty'),
      serviceOrderNo: order?.number,
      serviceProgress: order && say(call, ...(progress ?? ['The order was sent', '报修单已提交'])),
      warningContent: say(call, ...CONTENT[warning.type]!),
    }
  },
  postSaveReadStatus({ warningInfoId }, call) {
    // An unknown id is refused by found before anything is marked.
    readBy(call.person).add(found(call, warningInfoId).id)
    return true
  },
  getTotalNum: ({ nid }, call) => warningsOf(diagnosed(call, machineFor(call, nid))).length,
  getUnreadNum({ nid }, call) {
    // The order of warningsOf is kept, so the first unread one is the newest.
    const unread = warningsOf(diagnosed(call, machineFor(call, nid))).filter((one) => !isRead(call, one))
    return {
      unreadNum: unread.length,
      latestReportTime: unread[0] && localText(unread[0].at, zoneOf(unread[0].machine)),
    }
  },
  getHistoryData(ask, call) {
    const names = listed(ask.propNameList)
    for (const name of names) if (!Object.hasOwn(CURVES, name)) refuse(`Unknown property: ${name}`)
    return chart(call, ask, (day) =>
      Object.fromEntries(
        names.flatMap((name) => {
          // A day without a value loses only this field; its point stays on the axis with date and
          // bounds.
          const value = average(day, name)
          return value === undefined ? [] : [[CURVES[name]!, rounded(value, 2)]]
        }),
      ),
    )
  },
  getWarnData: (ask, call) =>
    chart(call, ask, ({ machine, day }) => {
      // The day is counted in the machine's zone, and today only up to now.
      const start = dayStart(day, zoneOf(machine))
      return { warnTotalNum: machine.wear.between(start, Math.min(now(), start + DAY - 1)).length }
    }),
  getEnergyWasteData: (ask, call) => chart(call, ask, (day) => ({ resfddWasteEnergy: rounded(waste(day)) })),
  /** the newest warnings of one machine, as the diagnosis counts them */
  getDeviceHistoryAlarm: ({ deviceNid, pageSize }, call) => ({
    data: newest([diagnosed(call, machineFor(call, deviceNid))])
      .slice(0, Number(pageSize) || 10)
      .map((one) => row(call, one)),
  }),
})
