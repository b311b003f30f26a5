import { chance, now } from '../core/clock'
import { whenDue } from './commands'
import type { Building } from './units'
import { nidOfFault } from './wear'

const HOUR = 3_600_000

/** An order for repair, of whatever sort of machine. The service works on it by the clock. */
export interface Order {
  number: string
  at: number
  /** what it is about; an order can also be about no fault that the cloud knows */
  faultIds: readonly string[]
  /** what somebody filled in */
  form: Readonly<Record<string, unknown>>
  cancelled?: boolean
}

/** What happens to an order, and how long after it was sent. */
const STAGES = [
  ['sent', 0],
  ['accepted', HOUR / 2],
  ['under way', 4 * HOUR],
  ['done', 24 * HOUR],
] as const
export type Stage = (typeof STAGES)[number][0] | 'cancelled'

const books = new WeakMap<Building['site'], Order[]>()
/** The oldest first. */
export function ordersOf({ site }: Building): Order[] {
  const known = books.get(site) ?? []
  books.set(site, known)
  return known
}

export const stageOf = ({ at, cancelled }: Order): Stage =>
  cancelled ? 'cancelled' : STAGES.findLast(([, after]) => now() - at >= after)![0]

/** The order that somebody sent for a fault. */
export const orderFor = (building: Building, faultId: string) =>
  ordersOf(building).find(({ faultIds, cancelled }) => !cancelled && faultIds.includes(faultId))

export function sendOrder(building: Building, faultIds: readonly string[], form: Order['form']): Order {
  const orders = ordersOf(building)
  const number = `SO${Math.floor(1e8 + chance(building.site.id, 'order', orders.length) * 9e8)}`
  const order: Order = { number, at: now(), faultIds, form }
  orders.push(order)
  return order
}

/** What was repaired works again. */
whenDue((building) => {
  for (const order of ordersOf(building))
    if (stageOf(order) === 'done')
      for (const id of order.faultIds) building.units.get(nidOfFault(id))?.wear.mend(id, order.at + 24 * HOUR)
})
