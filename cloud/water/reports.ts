/*
 * Derives the monthly health reports from the machines instead of storing them: reportsOf works
 * out anew which months have one, and the calls filter, sort and count that list. Rows carry a
 * link, and the handler given to addReports gets the id from such a link, finds the report again
 * and writes its PDF. What is kept is only which ids a person has read, by way of readBy.
 */
import type { HealthReport } from '../../src/api/calls/chiller'
import type { Machine } from '../building/chiller'
import type { Words } from '../model/machines'
import { readBy } from '../building/faults'
import { buildingOf } from '../building/units'
import { dayText, localText, now } from '../core/clock'
import { addReports, pdf, reportLink } from '../core/pdf'
import { paged, refuse, say, serve, type Call } from '../core/serve'
import { sites } from '../projects'
import { DAY, dayNumber, dayStart, HOUR, placeOf, zoneOf } from './course'
import { average, daysOf, energy, health, waste, type Day } from './days'
import { serialOf } from './devices'
import { machineFor, machinesByCode, panelOf } from './find'
import { dayIn } from './history'

/**
 * Each machine has a report for every month, written on the first of the next one. Each third is a standard report, at
 * the end of a quarter.
 */
interface Report {
  id: string
  machine: Machine
  month: string
  /**
   * First and last day of the month as day numbers, both included.
   */
  first: number
  last: number
  /**
   * The moment of writing in milliseconds, unlike the two day numbers above.
   */
  at: number
}

const MONTHS = 12
const NEWS = 31 * DAY

/**
 * Newest month first. The filter drops a report whose hour of writing has not come yet, and months
 * that began before the machine was installed.
 */
function reportsOf(machine: Machine): Report[] {
  const zone = zoneOf(machine)
  const [year, month] = dayText(now(), zone).split('-').map(Number) as [number, number]
  // Date.UTC carries a negative month into the year before: in January, one month back is month
  // -1, which is December.
  const firstOf = (back: number) => dayNumber(Date.UTC(year, month - 1 - back, 1), 0)
  return Array.from({ length: MONTHS }, (_, i) => {
    // With i = 0 this is the month before the current one; the first day of the following month,
    // less one, is its last day.
    const [first, next] = [firstOf(i + 1), firstOf(i)]
    const name = dayText(first * DAY, 0).slice(0, 7)
    const at = dayStart(next, zone) + 3 * HOUR
    // The id of machine n1009-2 for November 2026 is "n1009-2-202611". The month loses its hyphen
    // so that the last hyphen parts machine and month.
    return { id: `${machine.nid}-${name.replace('-', '')}`, machine, month: name, first, last: next - 1, at }
  }).filter(({ first, at }) => at <= now() && dayStart(first, zone) >= machine.installed)
}
const newest = (machines: readonly Machine[]) => machines.flatMap(reportsOf).sort((a, b) => b.at - a.at)

/** Reports from long before the first call about a building count as read. */
const isRead = (call: Call, { id, at, machine }: Report) =>
  readBy(call.person).has(id) || at < placeOf(machine).since - NEWS
const isStandard = ({ month }: Report) => Number(month.slice(5)) % 3 === 0
/**
 * Day numbers times DAY are midnights in UTC, so they are written with zone 0; a zone west of it
 * would show the day before.
 */
const daysText = ({ first, last }: Report) => [first, last].map((day) => dayText(day * DAY, 0)) as [string, string]

const row =
  (call: Call) =>
  (report: Report): HealthReport => {
    const { id, machine, month, at } = report
    const [reportStartTime, reportEndTime] = daysText(report)
    return {
      id,
      nid: machine.nid,
      sn: serialOf(machine),
      name: say(call, `${machine.name}, health report ${month}`, `${machine.name} ${month} 健康报告`),
      reportType: isStandard(report) ? 1 : 2,
      isRead: isRead(call, report),
      createTime: localText(at, zoneOf(machine)),
      reportStartTime,
      reportEndTime,
      reportUrl: reportLink('health', id, call),
    }
  }

/**
 * Days without a value are left out rather than counted as zero: 80, undefined and 91 give "85.5".
 * With no value at all the answer is a hyphen.
 */
const mean = (values: (number | undefined)[]) => {
  const list = values.filter((one) => one !== undefined)
  return list.length ? (list.reduce((sum, one) => sum + one, 0) / list.length).toFixed(1) : '-'
}
/**
 * Rounds only the total, so the rounding of single days cannot add up.
 */
const sum = (days: readonly Day[], value: (day: Day) => number) =>
  Math.round(days.reduce((total, day) => total + value(day), 0)).toLocaleString('en')

// Knows no person, only the id. An id that fits no report gives undefined.
addReports('health', (id, language) => {
  // The machine's own id has a hyphen too, so the cut must be at the last one.
  const nid = id.slice(0, id.lastIndexOf('-'))
  const site = sites.get(/^n(\d+)-/.exec(nid)?.[1] ?? '')
  const machine = site && (buildingOf(site).units.get(nid) as Machine | undefined)
  // Searches the current list, so a month that has dropped out of the last twelve is no longer
  // found, even by a link given out earlier.
  const report = machine && reportsOf(machine).find((one) => one.id === id)
  if (!report) return undefined
  const { first, last, at } = report
  const zone = zoneOf(machine)
  const days = daysOf(machine, first, last)
  const scores = days.map(health)
  // The span stops a millisecond before the midnight that opens the next month.
  const faults = machine.wear.between(dayStart(first, zone), dayStart(last + 1, zone) - 1)
  const { gauges, efficiency, parts } = panelOf(machine)
  // Relies on every panel having a gauge for the key that it names as its efficiency.
  const { en, cn: efficiencyCn, unit = '' } = gauges.find(({ key }) => key === efficiency)!
  // Titles are pairs of English and Chinese; an empty title makes a blank line.
  const lines: (readonly [title: Words, value: string])[] = [
    [['Project', '项目'], site.name],
    [['Serial number', '序列号'], serialOf(machine)],
    [['Period', '报告周期'], daysText(report).join(' ~ ')],
    [['Generated', '生成时间'], localText(at, zone)],
    [['', ''], ''],
    [['Unit health', '机组健康度'], mean(scores.map((one) => one?.total))],
    [parts[0], mean(scores.map((one) => one?.condenser))],
    [parts[1], mean(scores.map((one) => one?.evaporator))],
    [['Compressor', '压缩机'], mean(scores.map((one) => one?.compressor))],
    [['Energy', '能耗'], `${sum(days, energy)} kWh`],
    [['Of it wasted', '其中浪费'], `${sum(days, waste)} kWh`],
    [[en, efficiencyCn], `${mean(days.map((day) => average(day, efficiency)))} ${unit}`],
    [['', ''], ''],
    [['Faults', '故障次数'], String(faults.length)],
  ]
  // Serves both as index into the pairs of words and as a condition.
  const cn = Number(language === 'cn')
  return pdf(`${machine.name}: ${cn ? '健康报告' : 'health report'} ${report.month}`, [
    ...lines.map(([title, value]) => (title[0] ? `${title[cn]}: ${value}` : '')),
    ...faults.map((one) => `  ${localText(one.since, zone)}  ${one.code}  ${cn ? one.cn : one.name}`),
  ])
})

serve({
  queryDeviceReport({ projectCode, nid }, call) {
    const reports = newest(machinesByCode(call, projectCode, nid))
    const [latest] = reports
    return {
      reportTotalNum: reports.length,
      unreadReportNum: reports.filter((one) => !isRead(call, one)).length,
      latestCreateTime: latest && localText(latest.at, zoneOf(latest.machine)),
    }
  },
  queryWaterReportList(ask, call) {
    const { reportStartTime: start, reportEndTime: end, deviceName } = ask
    // A missing bound is open. A report is listed when its month overlaps the period at all: 10 to
    // 20 November finds the whole of November.
    const [from, to] = [start ? dayIn(call, start) : 0, end ? dayIn(call, end) : Infinity]
    const reports = newest(machinesByCode(call, ask.projectCode)).filter(
      ({ machine, first, last }) => (!deviceName || machine.name === deviceName) && first <= to && last >= from,
    )
    return paged(reports, ask, row(call))
  },
  setReadReport({ nid, reportId }, call) {
    // Looks only among the reports of this machine, after machineFor has settled whether the
    // caller gets it.
    const report = reportsOf(machineFor(call, nid)).find(({ id }) => id === reportId)
    if (!report) return refuse(say(call, 'There is no such report', '报告不存在'), 404)
    readBy(call.person).add(report.id)
    return true
  },
})
