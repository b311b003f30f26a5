import type { Reason } from '@/features/energy/waste'
import type { TextKey } from '@/locale'

/** What the page calls a kind of waste: over the month, over its days, and over its share of all energy. */
export const headings: Readonly<Record<Reason['mode'], { month: TextKey; days: TextKey; share?: TextKey }>> = {
  off: {
    month: 'pages.zef-energy-waste.index.本月忘关机能耗',
    days: 'pages.zef-energy-waste.index.预估忘关机能耗',
    share: 'pages.zef-energy-waste.index.预估忘关机能耗占比',
  },
  temp: {
    month: 'pages.zef-energy-waste.index.本月设定温度过低过高能耗',
    days: 'pages.zef-energy-waste.index.预估设定温度过低过高能耗',
    share: 'pages.zef-energy-waste.index.预估设定温度过低过高能耗占比',
  },
  waste: {
    month: 'pages.zef-energy-waste.index.本月建筑负荷异常能耗',
    days: 'pages.zef-energy-waste.index.预估建筑负荷异常能耗',
    share: 'pages.zef-energy-waste.index.预估建筑负荷异常能耗占比',
  },
  poor_heat: {
    month: 'pages.zef-energy-waste.index.本月散热不良异常能耗',
    days: 'pages.zef-energy-waste.index.预估散热不良异常能耗',
    share: 'pages.zef-energy-waste.index.预估散热不良异常能耗占比',
  },
  refrigerant_unusual: {
    month: 'pages.zef-energy-waste.index.本月冷媒异常能耗',
    days: 'pages.zef-energy-waste.index.预估冷媒异常能耗',
  },
}
