import type { ReportType } from '../../src/api/calls/energy'
import { buildingOf } from '../building/units'
import type { Building } from '../model/machines'
import { now } from '../core/clock'
import { keptIn } from '../core/keep'
import { addReports, reportLink } from '../core/pdf'
import { refuse, say, serve, type Call } from '../core/serve'
import { siteOf, sites } from '../projects'
import { dayIn } from './ask'
import { daysOf, monthStart, numberOf, textOf, today } from './days'
import { chapters, write, type Chapter } from './report'

/** Some months in a row that a report tells of. */
interface Period {
  /** the project, the first month and how many there are */
  id: string
  type: ReportType
  first: number
  last: number
  /** the day from which it is offered */
  from: number
}

/**
 * The periods of a year for which reports are offered by now: months from the fifth of the next month on, longer
 * periods as soon as they are over.
 */
export function periodsOf(building: Building, year: number): Period[] {
  const period = (type: ReportType, month: number, many: number, wait = 0): Period => {
    const [first, next] = [monthStart(year, month), monthStart(year, month + many)]
    const id = `${building.site.id}_${textOf(first).slice(0, 7)}_${many}`
    return { id, type, first, last: next - 1, from: next + wait }
  }
  return [
    ...Array.from({ length: 12 }, (_, month) => period('energy_saving_monthly_report', month, 1, 4)),
    period('air_conditioning_semi_annual_report', 0, 6),
    period('air_conditioning_semi_annual_report', 6, 6),
    period('air_conditioning_annual_report', 0, 12),
  ].filter(({ last, from }) => from <= today(building) && daysOf(building, last, last).length)
}

/** The reports that were asked for, by the id of their period: when, and which chapters they leave out. */
const jobs = new WeakMap<Building['site'], Map<string, { at: number; without: readonly Chapter[] }>>()
const TAKES = 15_000
/** Reports that were offered so many days before the first call about a building count as written. */
const NEWS = 31

export function isWritten({ site, since }: Building, { id, from }: Period): boolean {
  const job = jobs.get(site)?.get(id)
  return job ? now() >= job.at + TAKES : (from + NEWS) * 86_400_000 < since
}
const addressOf = (call: Call, building: Building, period: Period) => ({
  reportUrl: isWritten(building, period) ? reportLink('energy', period.id, call) : '',
})

addReports('energy', (id, language) => {
  const [siteId = '', month = ''] = id.split('_')
  const site = sites.get(siteId)
  const building = site && buildingOf(site)
  const period = building && periodsOf(building, numberOf(`${month.slice(0, 4)}-01-01`)).find((one) => one.id === id)
  if (!period || !isWritten(building, period)) return undefined
  const without = jobs.get(building.site)?.get(id)?.without ?? []
  return write(building, daysOf(building, period.first, period.last), without, language)
})

const monthText = (day: number) => ({ yearMonthFormat: textOf(day).slice(0, 7) })

/** The periods of a year that the caller names. */
function listed(call: Call, ask: { projectId: unknown; year: unknown }) {
  const building = buildingOf(siteOf(call, ask.projectId))
  const periods = periodsOf(building, dayIn(call, `${String(ask.year)}-01-01`))
  return (type: ReportType) =>
    periods
      .filter((one) => one.type === type)
      .map((one) => ({
        startYearMonth: monthText(one.first),
        endYearMonth: monthText(one.last),
        ...addressOf(call, building, one),
      }))
}

serve({
  getReportListV3: (ask, call) =>
    listed(
      call,
      ask,
    )('energy_saving_monthly_report').map(({ startYearMonth, reportUrl }) => ({
      ...startYearMonth,
      reportUrl,
    })),
  getReportYearMonthList(ask, call) {
    const list = listed(call, ask)
    return {
      yearMonthVOList: list('air_conditioning_semi_annual_report'),
      annualYearMonthVOList: list('air_conditioning_annual_report'),
    }
  },
  postReportSubmit({ param, type }, call) {
    let wanted: Record<string, unknown>
    try {
      wanted = Object(JSON.parse(param))
    } catch {
      return refuse(say(call, 'This request could not be understood.', '无法处理该请求'))
    }
    const building = buildingOf(siteOf(call, wanted.projectId))
    const start = dayIn(call, String(wanted.startDate))
    // for longer periods the app sends the first day of their last month
    const end = monthStart(dayIn(call, String(wanted.endDate)), 1) - 1
    const period = periodsOf(building, monthStart(start, -new Date(start * 86_400_000).getUTCMonth())).find(
      (one) => one.type === type && one.first === start && one.last === end,
    )
    if (!period) return refuse(say(call, 'There is no report for this time', '该时段暂无报告'))
    const known = keptIn(jobs, building.site, () => new Map())
    const without = (Object.keys(chapters) as Chapter[]).filter((name) => wanted[name] === false)
    if (!isWritten(building, period) && !known.has(period.id)) known.set(period.id, { at: now(), without })
    return true
  },
})
