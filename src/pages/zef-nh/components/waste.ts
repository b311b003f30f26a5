import { api } from '@/api/client'
import { lang, type TextKey } from '@/locale'
import { timestampToTime } from '@/utils/time'

/** The reasons why a building uses more energy than it has to. The cloud counts each by itself. */
export const reasons = [
  {
    module: 'forget_off',
    title: 'pages.zef-energy.index.疑似忘关机能耗',
    of: 'building',
    load: api.forgetEnergyWaste,
    mode: 'off',
    glyph: 'icon-gj',
    colours: ['#5059E5', '#9238FF'],
  },
  {
    module: 'temp_setting',
    title: 'pages.zef-energy.index.疑似设定温度过低过高能耗',
    of: 'building',
    load: api.overRunEnergyWaste,
    mode: 'temp',
    glyph: 'icon-gg',
    colours: ['rgb(240 174 69 / 60%)', '#FF7D19'],
  },
  {
    module: 'building_unusual',
    title: 'page.zefnh.建筑负荷异常能耗',
    of: 'building',
    load: api.openWindowEnergyWaste,
    mode: 'waste',
    glyph: 'icon-gc',
    colours: ['rgb(10 164 188 / 60%)', '#00A3DB'],
  },
  {
    module: 'poor_heat',
    title: 'page.zefnh.疑似散热不良能耗',
    of: 'device',
    load: api.heatDissEnergyWaste,
    mode: 'poor_heat',
    glyph: 'icon-sr',
    colours: ['#79E8FB', '#02C6BD'],
  },
  {
    module: 'refrigerant_unusual',
    title: 'page.zefnh.冷媒量异常能耗',
    of: 'device',
    load: api.refrigerantAbnormalEnergyWaste,
    mode: 'refrigerant_unusual',
    glyph: 'icon-lm',
    colours: ['#FF82A4', '#EA0B7E'],
  },
] as const satisfies readonly { title: TextKey; [more: string]: unknown }[]

export type Reason = (typeof reasons)[number]

const dayOf = (date: Date) => timestampToTime(date.getTime()).slice(0, 10)

/** The twelve whole months before this one. */
export function lastMonths(today = new Date()) {
  const [year, month] = [today.getFullYear(), today.getMonth()]
  return { startDate: dayOf(new Date(year - 1, month, 1)), endDate: dayOf(new Date(year, month, 0)) }
}

/** This month, from its first day to its last. */
export function thisMonth(today = new Date()) {
  const [year, month] = [today.getFullYear(), today.getMonth()]
  return { startDate: dayOf(new Date(year, month, 1)), endDate: dayOf(new Date(year, month + 1, 0)) }
}

/** kWh without a fraction; Chinese counts large amounts in ten thousands. */
export const wasteText = (energy = 0) =>
  energy > 100_000 && lang() === 'zh-Hans' ? `${Math.floor(energy / 10_000)}万` : String(Math.floor(energy))
