import type { EnergyRow, EnergyTrend, PowerRow, WasteRow } from '@/api/calls/energy'
import { barOption, lineOption, type ChartOption } from '@/components/chart'
import { t } from '@/locale'
import { colour } from '@/shell/theme'
import { handover } from '@/shell/events'
import type { Step } from './period'

/** The chart that the next page shows over the long side of the screen. */
export const fullChart = handover<{ title: string; chartOption: ChartOption }>('energy_full_data')

const SUN = '#1AC08A'
const tenths = (value?: number | string | null) => Math.round((Number(value) || 0) * 10) / 10

/** What stands under a bar: the hour of a day, the day of a month, the month of a year. */
const under: Readonly<Record<Step, (dt: string) => string>> = {
  day: (dt) => dt.slice(11, 16),
  month: (dt) => dt.slice(8, 10),
  year: (dt) => dt.slice(5, 7),
}

/** The figures of an answer, whichever period it tells of. */
export function readTrend(answer: EnergyTrend) {
  const { dayHourEnergyList, monthDayEnergyList, yearMonthEnergyList } = answer
  if (dayHourEnergyList) return { step: 'day', rows: dayHourEnergyList, total: answer.dayEnergy } as const
  if (monthDayEnergyList)
    return {
      step: 'month',
      rows: monthDayEnergyList,
      total: answer.monthEnergy,
      rate: answer.samePeriodMonthEnergyRate,
    } as const
  return {
    step: 'year',
    rows: yearMonthEnergyList ?? [],
    total: answer.yearEnergy,
    rate: answer.samePeriodYearEnergyRate,
  } as const
}

/** Energy over a day, a month or a year; what the sun gave stands on top of what came from the grid. */
export function trendOption(
  step: Step,
  rows: readonly EnergyRow[],
  sun?: readonly { pvEnergy: number }[],
): ChartOption {
  const labels = rows.map(({ dt }) => under[step](dt))
  const grid = rows.map(({ energy }) => tenths(energy))
  if (!sun) return barOption({ labels, unit: 'kWh', series: [{ data: grid }] })
  const option = barOption({
    labels,
    unit: 'kWh',
    legend: true,
    series: [
      { name: t('pages.zef-energy-nh.index.市电消耗能耗'), data: grid, stack: 'all' },
      {
        name: t('pages.zef-energy-nh.index.配电光伏补充能耗'),
        data: rows.map((_, at) => tenths(sun[at]?.pvEnergy)),
        stack: 'all',
        colour: SUN,
      },
    ],
  })
  // both names are long: they stand in two lines
  return {
    ...option,
    grid: { ...(option.grid as object), bottom: 52 },
    legend: {
      ...(option.legend as object),
      type: 'plain',
      orient: 'vertical',
      left: 0,
      itemGap: 4,
      textStyle: { color: colour('newTheme_text3'), fontSize: 10 },
    },
  }
}

/** Twelve months: what was needed, and on top what could have been saved. */
export const potentialOption = (months: readonly WasteRow[]): ChartOption =>
  barOption({
    labels: months.map(({ dt }) => dt.slice(2, 7).replace('-', '/')),
    unit: 'kWh',
    series: [
      {
        name: t('pages.zef-energy.index.正常运行能耗'),
        data: months.map(({ normalEnergy }) => tenths(normalEnergy)),
        stack: 'all',
      },
      {
        name: t('pages.zef-energy.index.节能潜力'),
        data: months.map(({ wasteEnergy }) => tenths(wasteEnergy)),
        stack: 'all',
        colour: colour('newTheme_orange1'),
      },
    ],
  })

export const wasteOption = (days: readonly { dt: string }[], values: readonly number[], paint: string): ChartOption =>
  barOption({
    labels: days.map(({ dt }) => under.month(dt)),
    unit: 'kWh',
    series: [{ name: t('page.water.healthChart.energyCount'), data: values.map(tenths), colour: paint }],
  })

export const shareOption = (days: readonly { dt: string; wasteRate?: number }[]): ChartOption =>
  lineOption({
    labels: days.map(({ dt }) => under.month(dt)),
    unit: '%',
    series: [
      { name: t('pages.zef-energy-waste.index.能耗占比'), data: days.map(({ wasteRate }) => tenths(wasteRate)) },
    ],
  })

/** What the bubble over a bar of the power statistics says: the whole, and what it was used for. */
export function powerTexts({ month, day, energy, runModelEnergys }: PowerRow): string {
  const modes = [
    'pages.energyVIsual.landscapeYear.制冷kWh',
    'pages.energyVIsual.month.制热kWh',
    'pages.energyVIsual.month.其他kWh',
  ] as const
  const whole = day === undefined ? 'pages.energyVIsual.year.月用电量kWh' : 'pages.energyVIsual.month.用电量kWh'
  return [
    day === undefined ? String(month) : `${month}/${day}`,
    `${t(whole)} ${energy}`,
    ...modes.flatMap((key, at) => (runModelEnergys?.[at] ? `${t(key)} ${runModelEnergys[at].runModelEnergy}` : [])),
  ].join('<br>')
}

export function powerOption(rows: readonly PowerRow[]): ChartOption {
  const option = barOption({
    labels: rows.map(({ month, day }) => String(day ?? month)),
    unit: 'kWh',
    series: [{ data: rows.map(({ energy }) => energy) }],
  })
  const texts = rows.map(powerTexts)
  const formatter = (bars: unknown) => texts[(bars as { dataIndex: number }[])[0]?.dataIndex ?? -1] ?? ''
  return { ...option, tooltip: { ...(option.tooltip as object), formatter } }
}
