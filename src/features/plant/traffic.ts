import type { SimTraffic } from '@/api/calls/chiller'
import { decimal } from '@/utils/figures'

type Plan = Pick<SimTraffic, 'trafficValue' | 'dataPlan'>

/** How much of the plan is used, in per cent and never more than all of it. */
export function shareOf({ trafficValue, dataPlan }: Plan): number {
  const used = Number(trafficValue)
  return used > 0 ? Math.min(100, (used / Number(dataPlan)) * 100) : 0
}
/** What is left of the plan. */
export function restOf({ trafficValue, dataPlan }: Plan): string {
  const left = Number(dataPlan) - Number(trafficValue)
  return Number.isNaN(left) ? '-' : `${decimal(Math.max(0, left), 2)}MB`
}
