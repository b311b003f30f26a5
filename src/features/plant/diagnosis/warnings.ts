/*
 * Draws the chart that goes with a warning. `warningChart` picks an entry of `charts` by the type
 * of the warning; the entry loads its points and turns them into one series for each curve. The
 * result is undefined if no curve has a value on any day.
 */
import dayjs from 'dayjs'
import type { ChillerWarningDetail, WarningType } from '@/api/calls/chiller'
import { api } from '@/api/client'
import { barOption, lineOption, type ChartOption } from '@/components/chart'
import { t, type TextKey } from '@/locale'

type Ask = Parameters<typeof api.getWarnData>[0]
interface Point {
  time: string
  min?: number
  max?: number
}
interface Plan<P extends Point> {
  unit: string
  bars?: boolean
  load(ask: Ask): Promise<{ data?: P[] }>
  /** for each curve the number of its text, and its value on a day */
  curves: readonly (readonly [name: number, value: (point: P) => number | undefined])[]
}
/**
 * Returns a function, so nothing is loaded until a chart is asked for. `P` comes from `load`,
 * which ties the curves of a plan to the points it really gets.
 */
const plan =
  <P extends Point>(one: Plan<P>) =>
  async (ask: Ask): Promise<ChartOption | undefined> => {
    const { data: points = [] } = await one.load(ask)
    // `values[i]` belongs to `curves[i]`. Null becomes undefined, but 0 stays a value, so a week
    // of zeros still gives a chart.
    const values = one.curves.map(([, value]) => points.map((point) => value(point) ?? undefined))
    // some machines do not measure this
    if (values.flat().every((value) => value === undefined)) return undefined
    const draw = one.bars ? barOption : lineOption
    // A bound of 0 is passed over in the search: `min` ends at 0 all the same, `max` at undefined.
    return draw({
      labels: points.map(({ time }) => dayjs(time).format('MM-DD')),
      unit: one.unit,
      // the bounds of the axis stand in every point
      min: points.find(({ min }) => min)?.min ?? 0,
      max: points.find(({ max }) => max)?.max,
      legend: one.curves.length > 1,
      series: one.curves.map(([name], i) => ({
        name: t(`pages.water.warning.chartSubTitle${name}` as TextKey),
        data: values[i]!,
      })),
    })
  }
/**
 * Several names go into one text with commas between them, so one call brings both curves of type
 * 4.
 */
const history = (propNameList: string) => (ask: Ask) => api.getHistoryData({ ...ask, propNameList })

/** The chart for each type of warning. */
const charts: Readonly<Record<WarningType, (ask: Ask) => Promise<ChartOption | undefined>>> = {
  0: plan({
    unit: '℃',
    load: history('differ_cond_lwt_and_sat_cond_temp'),
    curves: [[0, (point) => point.differCondLwtAndSatCondTemp]],
  }),
  1: plan({
    unit: '℃',
    load: history('differ_evap_lwt_and_sat_evap_temp'),
    curves: [[1, (point) => point.differEvapLwtAndSatEvapTemp]],
  }),
  2: plan({ unit: '', bars: true, load: api.getWarnData, curves: [[2, (point) => point.warnTotalNum]] }),
  3: plan({ unit: 'kWh', bars: true, load: api.getEnergyWasteData, curves: [[3, (point) => point.resfddWasteEnergy]] }),
  4: plan({
    unit: '℃',
    load: history('curr_temp,target_temp'),
    curves: [
      [4, (point) => point.targetTemp],
      [5, (point) => point.currTemp],
    ],
  }),
}

/** A warning without a type is of type 2. */
export const typeOf = ({ warningType }: { warningType?: WarningType | null }) => warningType ?? 2
export const typeText = (warning: Parameters<typeof typeOf>[0]) =>
  `page.water.diagnosis.warningType${typeOf(warning)}` as TextKey

/**
 * Only the day of each date is sent: "2024-05-01 08:30:00" becomes "2024-05-01".
 */
export const warningChart = ({ nid, startDate, endDate, ...warning }: ChillerWarningDetail) =>
  charts[typeOf(warning)]({ nid, startDate: startDate.slice(0, 10), endDate: endDate.slice(0, 10) })
