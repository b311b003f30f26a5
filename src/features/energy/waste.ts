import type { WastefulOutdoor } from '@/api/calls/energy'
import { api } from '@/api/client'
import { dateText } from '@/utils/dates'
import { type TextKey, textLang } from '@/locale'
import { handover } from '@/shell/events'
import { addDays, addMonths } from '@/utils/days'
import { datesOf } from './period'

/**
 * The reasons why a building uses more energy than it has to. `module` is the cloud's name for one in the settings of
 * the energy home, `type` the name in `getWasteDetailByType`. In the answers, `list` are its days, `total` is their
 * sum, and `field` is its part of a day or a month.
 */
export const reasons = [
  {
    module: 'forget_off',
    title: 'pages.zef-energy.index.疑似忘关机能耗',
    of: 'building',
    load: api.forgetEnergyWaste,
    mode: 'off',
    type: 'forget',
    field: 'forgetEnergy',
    list: 'forgetWasteList',
    total: 'forgetEnergy',
    paint: '#625EE2',
    glyph: 'icon-gj',
    colours: ['#5059E5', '#9238FF'],
  },
  {
    module: 'temp_setting',
    title: 'pages.zef-energy.index.疑似设定温度过低过高能耗',
    of: 'building',
    load: api.overRunEnergyWaste,
    mode: 'temp',
    type: 'over_run',
    field: 'overRunEnergy',
    list: 'overRunWasteList',
    total: 'overRunEnergy',
    paint: '#FF7D19',
    glyph: 'icon-gg',
    colours: ['rgb(240 174 69 / 60%)', '#FF7D19'],
  },
  {
    module: 'building_unusual',
    title: 'page.zefnh.建筑负荷异常能耗',
    of: 'building',
    load: api.openWindowEnergyWaste,
    mode: 'waste',
    type: 'open_window',
    field: 'openWindowEnergy',
    list: 'openWasteList',
    total: 'openEnergy',
    paint: '#00A3DB',
    glyph: 'icon-gc',
    colours: ['rgb(10 164 188 / 60%)', '#00A3DB'],
  },
  {
    module: 'poor_heat',
    title: 'page.zefnh.疑似散热不良能耗',
    of: 'device',
    load: api.heatDissEnergyWaste,
    mode: 'poor_heat',
    type: 'poor_heat',
    field: 'poorHeatEnergy',
    list: 'poorHeatList',
    total: 'poorHeatEnergy',
    paint: '#00A3DB',
    glyph: 'icon-sr',
    colours: ['#79E8FB', '#02C6BD'],
  },
  {
    module: 'refrigerant_unusual',
    title: 'page.zefnh.冷媒量异常能耗',
    of: 'device',
    load: api.refrigerantAbnormalEnergyWaste,
    mode: 'refrigerant_unusual',
    type: 'refrigerant_unusual',
    field: 'refrigerantEnergy',
    list: 'refrigerantList',
    total: 'refrigerantEnergy',
    paint: '#EB1380',
    glyph: 'icon-lm',
    colours: ['#FF82A4', '#EA0B7E'],
  },
] as const satisfies readonly { title: TextKey; [more: string]: unknown }[]

export type Reason = (typeof reasons)[number]

/** All outdoor units behind a kind of waste, for the page that lists them. */
export const wastefulUnits = handover<readonly WastefulOutdoor[]>('zef-energy-waste-info')

/** Advice against the kinds of waste about which the app itself can do nothing. */
export const advice: Readonly<Partial<Record<Reason['mode'], { texts: readonly TextKey[]; calls?: boolean }>>> = {
  waste: { texts: ['page.zefnh.jskcpc', 'page.zefnh.zjzrkhmk'] },
  poor_heat: {
    texts: [
      'page.zefnh.xcsrhjyh',
      'page.zefnh.yhjzzfql',
      'page.zefnh.jsqtryyx',
      'page.zefnh.lxjxshkwsh',
      'page.zefnh.azplzz',
      'page.zefnh.kwpllzxcg',
    ],
  },
  /** the maker's service is named and can be called */
  refrigerant_unusual: { texts: ['page.zefnh.jxzydlmlczfw'], calls: true },
}

/** The twelve whole months before this one. */
export const lastMonths = (today = dateText('day')) => ({
  startDate: addMonths(today, -12),
  endDate: addDays(addMonths(today, 0), -1),
})
/** This month, from its first day to its last. */
export const thisMonth = (today = dateText('day')) => datesOf('month', today)

/** The month before this one, by its name. */
export const lastMonth = () =>
  new Date(`${addMonths(dateText('day'), -1)}T12:00`).toLocaleDateString(textLang(), { year: 'numeric', month: 'long' })

/** Every day of the month that holds a date. */
export function wholeMonth(date: string): { dt: string }[] {
  const { startDate, endDate } = datesOf('month', date)
  return Array.from({ length: Number(endDate.slice(8)) }, (_, day) => ({
    dt: startDate.slice(0, 8) + String(day + 1).padStart(2, '0'),
  }))
}
