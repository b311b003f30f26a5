/*
 * Answers questions about a machine's past: curves of single gauges over a span of time, and
 * scores and energy for each day. Curves come from asking the machine's course for its state at
 * evenly spaced moments; the daily rows come from health, energy and average. The reading of told
 * dates, dayIn and period, is shared with reports and warnings. Bad input ends in refuse, which
 * never returns, so the code after such a check can rely on its values.
 */
import type { HealthRow } from '../../src/api/calls/chiller'
import { localText, now } from '../core/clock'
import { listIn, refuse, say, serve, type Call } from '../core/serve'
import { average, daysOf, energy, health, today, type Day } from './days'
import { courseOf, dayNumber, HOUR, zoneOf } from './course'
import { diagnosed, listed, machineFor, panelOf } from './find'
import { rounded } from './gauges'

const QUARTER = HOUR / 4
const MOST_POINTS = 100
/** in quarters of an hour; midnight is always one of the points */
const STEPS = [1, 2, 4, 8, 12, 24, 48, 96]
/**
 * Both ends count, so a period may have exactly 400 days.
 */
const MOST_DAYS = 400

const unclear = (call: Call) => refuse(say(call, 'This period makes no sense', '时间范围无效'))

/** The number of a day that is told as "YYYY-MM-DD". */
export function dayIn(call: Call, text: unknown): number {
  // Only the date part is read, so "2026-12-14 10:20" gives the same day as "2026-12-14". A
  // missing or broken text ends as NaN and is refused below.
  const day = dayNumber(Date.parse(`${String(text).slice(0, 10)}T00:00Z`), 0)
  return Number.isNaN(day) ? unclear(call) : day
}
export function period(call: Call, start: unknown, end: unknown): [number, number] {
  const [first, last] = [dayIn(call, start), dayIn(call, end)]
  return first <= last && last - first < MOST_DAYS ? [first, last] : unclear(call)
}

/** a milder score, shown beside the one for health */
const perfection = (score: number) => 100 - 0.7 * (100 - score)
type Health = NonNullable<ReturnType<typeof health>>
/**
 * Runs only for days with a health score; a result may still be undefined, as for an average
 * without values.
 */
const INDEXES: Record<string, (one: Health, day: Day) => number | undefined> = {
  resfdd_healthScore: ({ total }) => total,
  resfdd_chScore: ({ unit }) => unit,
  resfdd_evapScore: ({ evaporator }) => evaporator,
  resfdd_condScore: ({ condenser }) => condenser,
  resfdd_cmpScore: ({ compressor }) => compressor,
  // The distance to 100 shrinks to 70 per cent: 50 becomes 65, and 100 stays 100.
  resfdd_chPerfection: ({ unit }) => perfection(unit),
  resfdd_evapPerfection: ({ evaporator }) => perfection(evaporator),
  resfdd_condPerfection: ({ condenser }) => perfection(condenser),
  resfdd_cmpPerfection: ({ compressor }) => perfection(compressor),
  resEnergy_totalEnergy: (_one, day) => energy(day),
  resfdd_COP: (_one, day) => average(day, panelOf(day.machine).efficiency),
}
const DETAIL = 'resfdd_healthDetail'

function healthRow(day: Day, indexes: readonly string[]): HealthRow {
  const found = health(day)
  // Where a day ends at the next midnight, one millisecond less keeps the row's time on the day
  // itself.
  const row: Record<string, unknown> = { reportTime: localText(day.end - 1, zoneOf(day.machine)) }
  for (const name of indexes) {
    // Without a health score the day has no energy or efficiency either; only the total is told,
    // as the text "nan".
    if (!found) row[name] = name === 'resfdd_healthScore' ? 'nan' : undefined
    else if (name === DETAIL) {
      const [ecoScore, safeScore, funcScore] = [found.eco, found.safe, found.func].map((one) => rounded(one, 3))
      row[name] = { ecoScore, safeScore, funcScore }
    } else {
      const value = INDEXES[name]!(found, day)
      row[name] = value === undefined ? undefined : rounded(value, 3)
    }
  }
  return row as unknown as HealthRow
}

serve({
  getHistoryDataRequest({ deviceParams, startTime, endTime }, call) {
    const { tz = 0 } = call
    // The text is local time: 10:20 with tz 1 becomes 09:20 UTC.
    const moment = (text: unknown) => Date.parse(`${String(text).replace(' ', 'T')}Z`) - tz * HOUR
    const from = moment(startTime)
    const end = Math.min(moment(endTime), now())
    // Written as a negation so that NaN is refused too. The told end is compared, not the one cut
    // to now, so a period in the future passes and has an empty axis.
    if (!(from < moment(endTime))) unclear(call)
    const quarters = (end - from) / QUARTER
    // Seven days are 672 quarters: steps of 4 would give 168 points, steps of 8 give 84, so the
    // points lie two hours apart. Beyond 100 days no listed step suffices.
    const step = QUARTER * (STEPS.find((many) => quarters / many <= MOST_POINTS) ?? Math.ceil(quarters / MOST_POINTS))
    const [times, shift]: [number[], number] = [[], tz * HOUR]
    // Rounding happens in local time, then the shift is taken off again. The listed steps all
    // divide a day, which puts local midnight on the grid.
    for (let time = Math.ceil((from + shift) / step) * step - shift; time <= end; time += step) times.push(time)
    const series = listIn(call, deviceParams).flatMap(({ deviceNid, devicePropertyList }) => {
      const machine = machineFor(call, deviceNid)
      const panel = panelOf(machine)
      const gauges = listed(devicePropertyList).map(
        (name) =>
          panel.gauges.find(({ en, labels }) => en === name && !labels) ??
          refuse(say(call, 'There is no such parameter', '参数不存在')),
      )
      const at = courseOf(machine, from, end)
      const values = times.map((time) => {
        const state = at(time)
        return state && panel.read(machine, state)
      })
      return gauges.map(({ key, en, cn, unit, digits }) => ({
        name: en,
        title: call.language === 'cn' ? cn : en,
        unit,
        originData: values.map((one) => (one?.[key] === undefined ? null : rounded(Number(one[key]), digits))),
      }))
    })
    return { xaxis: times.map((time) => localText(time, tz)), series }
  },
  getDeviceHistory({ deviceNid, index, startPeriod, endPeriod }, call) {
    const machine = diagnosed(call, machineFor(call, deviceNid))
    const indexes = listed(index)
    // All names are checked before a row is made, because healthRow looks them up without a check.
    for (const name of indexes) if (name !== DETAIL && !Object.hasOwn(INDEXES, name)) refuse(`Unknown index: ${name}`)
    // One date alone also leads into period, which refuses the missing one.
    const days =
      startPeriod || endPeriod
        ? daysOf(machine, ...period(call, startPeriod, endPeriod)).toReversed()
        : [today(machine)]
    return { data: days.map((day) => healthRow(day, indexes)) }
  },
})
