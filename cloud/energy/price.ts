import type { Building } from '../model/machines'
import { refuse, say, serve } from '../core/serve'
import { managedBy, placeBy } from './ask'

const prices = new WeakMap<Building['site'], number>()
const priceOf = ({ site }: Building) => prices.get(site) ?? 0.8

/** What so much energy costs at the price of today, wherever it comes from: pages reckon it so as well. */
export const costOf = (building: Building, energy: number) => Math.round(energy * priceOf(building) * 100) / 100

serve({
  getElectricityPrice: ({ projectCode }, call) => priceOf(placeBy(call, projectCode)),
  updateElectricityPrice({ projectCode, electricityPrice }, call) {
    const { site } = managedBy(call, projectCode)
    const price = /^\d+(\.\d{1,2})?$/.test(String(electricityPrice)) ? Number(electricityPrice) : NaN
    if (!(price <= 100)) refuse(say(call, 'The price must be from 0 to 100', '电价须在0到100之间'))
    prices.set(site, price)
    return true
  },
})
