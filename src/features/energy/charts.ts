import type { EnergyRow, EnergyTrend, PowerRow, WasteRow } from '@/api/calls/energy'
import { barOption, lineOption, type ChartOption } from '@/components/chart'
import { t, textLang } from '@/locale'
import { colour } from '@/shell/theme'
import { handover } from '@/shell/events'
import type { Step } from './period'

/** The chart that the next page shows in landscape. */
export const fullChart = handover<{ title: string; chartOption: ChartOption }>('energy_full_data')

const SUN = '#1AC08A'
const tenths = (value?: number | string | null) => Math.round((Number(value) || 0) * 10) / 10

/** What stands under a bar: the hour of a day, the day of a month, the month of a year. */
const under: Readonly<Record<Step, (dt: string) => string>> = {
  day: (dt) => dt.slice(11, 16),
  month: (dt) => dt.slice(8, 10),
  year: (dt) => dt.slice(5, 7),
}

/** "7 December", "December 2026": what a bar stands for, in full. */
function nameOf(step: Step, dt: string): string {
  if (step === 'day') return dt.slice(11, 16)
  const [year, month, day = 1] = dt.slice(0, 10).split('-').map(Number)
  const date = new Date(year!, month! - 1, day)
  return date.toLocaleDateString(
    textLang(),
    step === 'month' ? { day: 'numeric', month: 'long' } : { month: 'long', year: 'numeric' },
  )
}
const named = (step: Step, rows: readonly { dt: string }[]) => rows.map(({ dt }) => nameOf(step, dt))

/** The rows and the sum for `step`; an answer may hold those of other periods, too. */
export function readTrend(step: Step, answer: EnergyTrend) {
  const { dayHourEnergyList, monthDayEnergyList, yearMonthEnergyList } = answer
  return {
    step,
    ...{
      day: { rows: dayHourEnergyList ?? [], total: answer.dayEnergy, rate: undefined },
      month: { rows: monthDayEnergyList ?? [], total: answer.monthEnergy, rate: answer.samePeriodMonthEnergyRate },
      year: { rows: yearMonthEnergyList ?? [], total: answer.yearEnergy, rate: answer.samePeriodYearEnergyRate },
    }[step],
  }
}

/** Energy over a day, a month or a year; what the sun gave stands on top of what came from the grid. */
export function trendOption(
  step: Step,
  rows: readonly EnergyRow[],
  sun?: readonly { pvEnergy: number }[],
): ChartOption {
  const labels = rows.map(({ dt }) => under[step](dt))
  const titles = named(step, rows)
  const grid = rows.map(({ energy }) => tenths(energy))
  if (!sun) return barOption({ labels, titles, unit: 'kWh', series: [{ data: grid }] })
  const given = rows.map((_, at) => tenths(sun[at]?.pvEnergy))
  return barOption({
    labels,
    titles,
    unit: 'kWh',
    legend: true,
    series: [
      { name: t('pages.zef-energy-nh.index.市电消耗能耗'), data: grid, stack: 'all' },
      { name: t('pages.zef-energy-nh.index.配电光伏补充能耗'), data: given, stack: 'all', colour: SUN },
    ],
    besides: [
      {
        name: t('pages.zef-energy-nh.index.总消耗能耗'),
        data: grid.map((energy, at) => energy + given[at]!),
        unit: 'kWh',
        colour: `linear-gradient(to right, ${SUN} 50%, ${colour('newTheme_blue5')} 50%)`,
      },
    ],
  })
}

/** Twelve months: what was needed, and on top what could have been saved. */
export const potentialOption = (months: readonly WasteRow[]): ChartOption =>
  barOption({
    labels: months.map(({ dt }) => dt.slice(2, 7).replace('-', '/')),
    titles: named('year', months),
    unit: 'kWh',
    legend: true,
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
    titles: named('month', days),
    unit: 'kWh',
    series: [{ name: t('page.water.healthChart.energyCount'), data: values.map(tenths), colour: paint }],
  })

export const shareOption = (days: readonly { dt: string; wasteRate?: number }[]): ChartOption =>
  lineOption({
    labels: days.map(({ dt }) => under.month(dt)),
    titles: named('month', days),
    unit: '%',
    series: [
      { name: t('pages.zef-energy-waste.index.能耗占比'), data: days.map(({ wasteRate }) => tenths(wasteRate)) },
    ],
  })

const USES = [
  'pages.energyVIsual.landscapeYear.制冷kWh',
  'pages.energyVIsual.month.制热kWh',
  'pages.energyVIsual.month.其他kWh',
] as const
const WHOLE = {
  month: 'pages.energyVIsual.month.用电量kWh',
  year: 'pages.energyVIsual.year.月用电量kWh',
} as const
/** A name without "(kWh)", since each figure has its unit behind it. */
const bare = (text: string) => text.replace(/\s*[(（]kWh[)）][:：]?/, '')

/** What a project used, and what for. */
export const powerOption = (rows: readonly PowerRow[], year: string): ChartOption =>
  barOption({
    labels: rows.map(({ month, day }) => String(day ?? month)),
    titles: rows.map(({ month, day }) =>
      nameOf(day === undefined ? 'year' : 'month', [year, month, day ?? 1].join('-')),
    ),
    besides: rows.some(({ runModelEnergys }) => runModelEnergys)
      ? USES.map((key, at) => {
          const data = rows.map(({ runModelEnergys }) => runModelEnergys?.[at]?.runModelEnergy)
          return {
            name: bare(t(key)),
            data,
            whole: data.reduce<number>((sum, one) => sum + (one ?? 0), 0),
            unit: 'kWh',
          }
        })
      : [],
    unit: 'kWh',
    series: [
      { name: bare(t(WHOLE[rows[0]?.day === undefined ? 'year' : 'month'])), data: rows.map(({ energy }) => energy) },
    ],
  })
