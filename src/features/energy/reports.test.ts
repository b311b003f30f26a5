/*
 * Checks which month or year a report is about on a given day, how the answers become offered
 * reports, and what an order for one contains. Today's date is passed in wherever it matters, so
 * the results don't depend on the day of the run.
 */
import { beforeAll, expect, it } from 'vitest'
import { allTexts } from '@/locale'
import { monthReports, reportMonth, reportOrder, reportYear, yearReports } from './reports'

// The names expected below are built with `t`, so this has to come before the tests.
beforeAll(allTexts)

// Reports count from the 5th: on 2024-03-04 the code goes back two months to January, on
// 2024-03-05 only one to February. A month before the current one is taken as it is.
it.each([
  ['the month that goes on', '2024-05-20', '2024-05-20', '2024-04'],
  ['its first days, when the last report is not written', '2024-03-01', '2024-03-04', '2024-01'],
  ['the day on which it is', '2024-03-01', '2024-03-05', '2024-02'],
  ['an earlier month', '2024-03-10', '2024-05-20', '2024-03'],
  ['January', '2025-01-20', '2025-01-20', '2024-12'],
])('%s', (_, date, today, month) => {
  expect(reportMonth(date, today)).toBe(month)
})

it('offers one month, or the newest of the year in its place', () => {
  // Out of order on purpose: the newest has to be found by sorting, not by its place.
  const list = ['2024-02', '2024-04', '2024-03'].map((yearMonthFormat) => ({ yearMonthFormat, reportUrl: '' }))
  expect(monthReports(list, '2024-02')).toEqual([
    {
      name: '2024.02 Monthly Analysis Report',
      reportUrl: '',
      startDate: '2024-02-01',
      endDate: '2024-02-29',
      type: 'energy_saving_monthly_report',
    },
  ])
  expect(monthReports(list, '2024-09')).toEqual([])
  expect(monthReports(list, '2024-09', true)[0]?.startDate).toBe('2024-04-01')
})

const period = (start: string, end: string) => ({
  startYearMonth: { yearMonthFormat: start },
  endYearMonth: { yearMonthFormat: end },
  reportUrl: '',
})
const answer = {
  yearMonthVOList: [period('2024-01', '2024-06')],
  annualYearMonthVOList: [period('2023-01', '2023-12')],
}
it('tells the last year until June, and the halves of this one from July', () => {
  // The month alone decides: "06" is below "07" and takes a year off, "07" does not.
  expect([reportYear('2024-06-30'), reportYear('2024-07-01')]).toEqual([2023, 2024])
  const [whole] = yearReports(answer, '2024-06-30')
  const [half] = yearReports(answer, '2024-07-01')
  // Unlike the monthly report, which ends on 2024-02-29 above, these end on the first day of their
  // last month.
  expect(whole).toMatchObject({ name: '2023 Annual Analysis Report', endDate: '2023-12-01' })
  expect(half).toMatchObject({ name: '2024.01~06 Semi-annual analysis report', endDate: '2024-06-01' })
  // only half a year names its chapters
  expect(JSON.parse(reportOrder(whole!, '7').param)).toEqual({
    projectId: '7',
    startDate: '2023-01-01',
    endDate: '2023-12-01',
  })
  expect(JSON.parse(reportOrder(half!, '7').param)).toMatchObject({ showEnergyOverview: true })
})
