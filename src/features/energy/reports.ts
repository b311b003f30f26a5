import type { EnergyCalls, ReportType } from '@/api/calls/energy'
import { t } from '@/locale'
import { handover } from '@/shell/events'
import { dateText } from '@/utils/dates'
import { addMonths } from '@/utils/days'
import { datesOf } from './period'

/** An analysis of some months. `reportUrl` is empty until somebody has ordered it and it is written. */
export interface EnergyReport {
  name: string
  reportUrl: string
  startDate: string
  endDate: string
}
export interface OfferedReport extends EnergyReport {
  type: ReportType
}

/** The finished report that the next page shows. */
export const openedReport = handover<EnergyReport>('zef_energy_preview_pdf_info')

const NEWS = 5 // from this day of a month on there is a report about the previous one

/**
 * The month whose report is shown for a date: that of the date or, while this still goes on, the newest with a report.
 */
export function reportMonth(date: string, today = dateText('day')): string {
  if (date.slice(0, 7) < today.slice(0, 7)) return date.slice(0, 7)
  return addMonths(today, Number(today.slice(8)) < NEWS ? -2 : -1).slice(0, 7)
}

type Months = ReturnType<EnergyCalls['getReportListV3']>
type Years = ReturnType<EnergyCalls['getReportYearMonthList']>

/** The report of one month; with `orNewest` the newest of that year stands in for one that is missing. */
export function monthReports(list: Months = [], month = '', orNewest = false): OfferedReport[] {
  const newest = [...list].sort((a, b) => a.yearMonthFormat.localeCompare(b.yearMonthFormat)).at(-1)
  const found = list.find((one) => one.yearMonthFormat === month) ?? (orNewest ? newest : undefined)
  if (!found) return []
  const { yearMonthFormat, reportUrl } = found
  return [
    {
      name: `${yearMonthFormat.replace('-', '.')} ${t('pages.zef-energy-detail.index.月度分析报告')}`,
      reportUrl,
      ...datesOf('month', `${yearMonthFormat}-01`),
      type: 'energy_saving_monthly_report',
    },
  ]
}

const inFirstHalf = (today: string) => today.slice(5, 7) < '07'
/** The year that the reports are about: until June the last one as a whole, from July on the halves of this one. */
export const reportYear = (today = dateText('day')) => Number(today.slice(0, 4)) - Number(inFirstHalf(today))

export function yearReports(answer?: Years, today = dateText('day')): OfferedReport[] {
  const whole = inFirstHalf(today)
  const list = (whole ? answer?.annualYearMonthVOList : answer?.yearMonthVOList) ?? []
  return list.map(
    ({ startYearMonth: { yearMonthFormat: start }, endYearMonth: { yearMonthFormat: end }, reportUrl }) => ({
      name: whole
        ? `${reportYear(today)} ${t('pages.zef-energy-detail.index.年度分析报告')}`
        : `${start.replace('-', '.')}~${end.slice(5)} ${t('pages.zef-energy-detail.index.半年度分析报告')}`,
      reportUrl,
      startDate: `${start}-01`,
      endDate: `${end}-01`, // the cloud wants the first day of the last month
      type: whole ? 'air_conditioning_annual_report' : 'air_conditioning_semi_annual_report',
    }),
  )
}

const CHAPTERS = {
  showEnergyOverview: true,
  showAirConditioningUsingOverview: true,
  showAirConditioningEnergyAnalysis: true,
  showOperationRiskAlerts: true,
}
export const reportOrder = ({ type, startDate, endDate }: OfferedReport, projectId: string) => ({
  param: JSON.stringify({
    projectId,
    startDate,
    endDate,
    ...(type === 'air_conditioning_semi_annual_report' ? CHAPTERS : {}),
  }),
  type,
})
