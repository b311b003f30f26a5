/*
 * Writes an energy report as lines of text in English or Chinese and makes a pdf of them. A
 * chapter's function gets the building and its days and gives back lines whose titles hold both
 * languages; write leaves out unwanted chapters, picks the language and joins the rest. Nothing is
 * stored, and costs are reckoned at the price that holds when the report is written, not at that
 * of its period.
 */
import type { Words, Building } from '../model/machines'
import { pdf } from '../core/pdf'
import { byMonth, energyOf, sumOf, wasteOf, yearBefore, type Day, type Reason } from './days'
import { outdoorsOf, troubled, wastedBy, type Trouble } from './outdoor'
import { costOf } from './price'

type Line = readonly [title: Words, value: string | number]
type Write = (building: Building, days: readonly Day[]) => Line[]

/**
 * The order here is the order of the lines in the analysis chapter. The Record type makes the
 * compiler ask for a title when a Reason is added.
 */
const reasons: Readonly<Record<Reason, Words>> = {
  forget_off: ['Left running', '忘关机'],
  temp_setting: ['Set too cold or too warm', '设定温度过低/过高'],
  building_unusual: ['Load of the building, open windows', '建筑负荷异常'],
  poor_heat: ['Outdoor units that cannot lose their heat', '散热不良'],
  refrigerant_unusual: ['Too little or too much refrigerant', '冷媒量异常'],
}
/** figures look as they do in the app */
const amount = (value: number) => (value < 1000 ? value : Math.round(value)).toLocaleString('en')
const kWh = (energy: number) => `${amount(energy)} kWh`
const same = (text: string): Words => [text, text]

function overview(building: Building, days: readonly Day[]): Line[] {
  // Undefined means that the year before is not known, which is shown as a dash and not as 0 kWh.
  const before = yearBefore(building, days)
  return [
    [['Energy', '总能耗'], kWh(energyOf(days))],
    [['Of this from the sun', '其中光伏补充'], kWh(sumOf(days, ({ sun }) => sun))],
    [['The year before', '去年同期'], before === undefined ? '-' : kWh(before)],
    [['Cost in yuan', '电费（元）'], amount(costOf(building, energyOf(days)))],
  ]
}
const use: Write = (building, days) => [
  [['Indoor units', '内机数量'], building.units.size],
  [['Outdoor units', '外机数量'], outdoorsOf(building).length],
  [['To cool', '制冷'], kWh(sumOf(days, ({ cool }) => cool))],
  [['To heat', '制热'], kWh(sumOf(days, ({ heat }) => heat))],
]
function analysis(_building: Building, days: readonly Day[]): Line[] {
  const months = byMonth(days)
  // A report on several months gets a line for each month, titled like 2024-03; one on a single
  // month gets a line for each day, like 2024-03-05.
  const parts = months.length > 1 ? months : days.map((one) => [one])
  return [
    [['Wasted', '浪费能耗'], kWh(wasteOf(days))],
    ...Object.entries(reasons).map(([reason, title]): Line => [title, kWh(wasteOf(days, reason as Reason))]),
    ...parts.map((own): Line => [same(own[0]!.day.slice(0, months.length > 1 ? 7 : 10)), kWh(energyOf(own))]),
  ]
}
const risks: Write = (building, days) =>
  (['poor_heat', 'refrigerant_unusual'] as Trouble[]).flatMap((trouble) =>
    troubled(building, trouble).map((one): Line => {
      // wastedBy gives 0 for a day without waste, and filter drops it. Waste on 12 of 30 days
      // reads "12 / 30".
      const bad = days.filter(({ day, energy }) => wastedBy(one, trouble, day, energy)).length
      const [en, cn] = reasons[trouble]
      return [[`${one.sn}: ${en}`, `${one.sn} ${cn}`], `${bad} / ${days.length}`]
    }),
  )

/** The names are those of the fields by which a request leaves a chapter out. */
export const chapters = {
  showEnergyOverview: { title: ['Overview', '能耗概览'], write: overview },
  showAirConditioningUsingOverview: { title: ['Use', '空调使用概览'], write: use },
  showAirConditioningEnergyAnalysis: { title: ['Analysis', '能耗分析'], write: analysis },
  showOperationRiskAlerts: { title: ['Days with risks', '运行风险提示（天数）'], write: risks },
} as const satisfies Record<string, { title: Words; write: Write }>
export type Chapter = keyof typeof chapters

/**
 * Needs at least one day, in order of time, because the span is read from the first and the last.
 */
export function write(building: Building, days: readonly Day[], without: readonly Chapter[], language: 'en' | 'cn') {
  // Serves as the index into a Words pair, 0 for English and 1 for Chinese, and as a condition in
  // the title below.
  const cn = Number(language === 'cn')
  const span = `${days[0]!.day} ~ ${days.at(-1)!.day}`
  const lines = Object.entries(chapters)
    .filter(([name]) => !without.includes(name as Chapter))
    .flatMap(([, chapter]) => [
      '',
      chapter.title[cn]!,
      ...chapter.write(building, days).map(([title, value]) => `  ${title[cn]}: ${value}`),
    ])
  return pdf(`${building.site.name}: ${cn ? '能耗分析报告' : 'energy report'}`, [span, ...lines])
}
