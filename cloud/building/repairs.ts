import { chance, now } from '../core/clock'
import { whenDue } from './commands'
import { buildingOf, machineOf, machinesOf } from './units'
import type { Building } from '../model/machines'
import { nidOfFault } from '../model/wear'

const HOUR = 3_600_000
const DAY = 24 * HOUR

/** An order for the repair of any machine. How far it has got follows from the clock. */
export interface Order {
  number: string
  at: number
  /** what it is about; an order can also be about no fault that the cloud knows */
  faultIds: readonly string[]
  /** what somebody filled in */
  form: Readonly<Record<string, unknown>>
  /** between which moments somebody may come, if that was said */
  visit?: readonly [from: number, until: number]
  /** when it was cancelled */
  cancelled?: number
}

/** When each stage of an order begins. */
export function timesOf({ at, visit }: Order) {
  const accepted = at + HOUR / 2
  const came = visit && Math.max(accepted, visit[0])
  return { sent: at, accepted, 'under way': came ?? at + 4 * HOUR, done: came ? came + 2 * HOUR : at + DAY }
}
export type Stage = keyof ReturnType<typeof timesOf> | 'cancelled'

export const doneAt = (order: Order) => timesOf(order).done

export function stageOf(order: Order): Stage {
  if (order.cancelled) return 'cancelled'
  const times = Object.entries(timesOf(order)) as [Stage, number][]
  return times.findLast(([, from]) => now() >= from)?.[0] ?? 'sent'
}

/** The weekdays from Sunday on, in the three spellings that forms send. */
const WEEKDAYS = ['Sun 周日 0', 'Mon 周一 1', 'Tue 周二 2', 'Wed 周三 3', 'Thu 周四 4', 'Fri 周五 5', 'Sat 周六 6']

/** The numbers of the weekdays that a form names; Sunday is 0. */
export const daysIn = (weekdays: unknown): number[] => {
  const wanted = new Set([weekdays ?? []].flat().map(String))
  return WEEKDAYS.flatMap((names, day) => (names.split(' ').some((name) => wanted.has(name)) ? day : []))
}

/** The working hours of the first of these weekdays that comes after a moment. */
function visitOn(weekdays: unknown, zone: number, at: number): Order['visit'] {
  const wanted = new Set([weekdays ?? []].flat().map(String))
  const today = Math.floor((at + zone * HOUR) / DAY) // days since 1970 began, on a Thursday
  const day = [1, 2, 3, 4, 5, 6, 7]
    .map((ahead) => today + ahead)
    .find((one) => WEEKDAYS[(one + 4) % 7]!.split(' ').some((name) => wanted.has(name)))
  const start = day && day * DAY - zone * HOUR
  return start ? [start + 9 * HOUR, start + 18 * HOUR] : undefined
}

/** `by` of an order that the after-sales helper has sent, not a person */
export const HELPER = 'afterSale'
export const sourceOf = ({ form }: Order) => (form.by === HELPER ? HELPER : 'manual')

/** The machine that an order is about, from the id of a fault, a warning, or of no trouble that the cloud knows. */
export const nidIn = (id: string) => /^[fwd]-(n\d+-[^-]+)-/.exec(id)?.[1] ?? ''

interface Book {
  /** the oldest first */
  orders: Order[]
  /** the newest about each fault */
  about: Map<string, Order>
  /** those on which the service still works */
  open: Set<Order>
}
const books = new WeakMap<Building['site'], Book>()

function write({ orders, about, open }: Book, siteId: string, order: Omit<Order, 'number'>): Order {
  const number = `SO${Math.floor(1e8 + chance(siteId, 'order', orders.length) * 9e8)}`
  const written = { number, ...order }
  orders.push(written)
  open.add(written)
  for (const id of order.faultIds) about.set(id, written)
  return written
}

/** The orders of a project. At first it has some for faults of the last weeks. */
function bookOf({ site }: Building): Book {
  const known = books.get(site)
  if (known) return known
  const book: Book = { orders: [], about: new Map(), open: new Set() }
  books.set(site, book)
  const building = buildingOf(site)
  const { since } = building
  const reported = machinesOf(building)
    .flatMap(({ wear }) => wear.between(since - 21 * DAY, since - 2 * DAY))
    .filter(({ id, level }) => level !== '4' && chance(id, 'reported') < 0.3)
    .sort((a, b) => a.since - b.since)
  for (const { id, since: from } of reported) {
    const at = from + chance(id, 'noticed') * 2 * HOUR
    const form = chance(id, 'by') < 0.5 ? { by: HELPER } : {}
    write(book, site.id, { faultIds: [id], form, at, visit: visitOn([0, 1, 2, 3, 4, 5, 6], site.zone, at) })
  }
  return book
}
/** The oldest first. */
export const ordersOf = (building: Building): Order[] => bookOf(building).orders

/** The newest order about a fault, even if it was cancelled. */
export const lastOrderFor = (building: Building, faultId: string) => bookOf(building).about.get(faultId)
/** The newest order about a fault, unless it was cancelled. */
export function orderFor(building: Building, faultId: string): Order | undefined {
  const order = lastOrderFor(building, faultId)
  return order?.cancelled ? undefined : order
}

/** Whether a fault can be reported: nobody has, or the service has not yet taken up what was sent. */
export const isReportable = (building: Building, faultId: string) => {
  const order = orderFor(building, faultId)
  return !order || stageOf(order) === 'sent'
}

/** The orders that nobody has received yet, the newest first. */
export const waitingOrders = (building: Building): Order[] =>
  [...bookOf(building).open].filter((order) => stageOf(order) === 'sent').reverse()

/** An order takes the place of older ones about the same faults. */
export function sendOrder(
  building: Building,
  faultIds: readonly string[],
  form: Order['form'],
  at = now(),
  visit = visitOn(form.serviceTime, building.site.zone, at),
): Order {
  const before = new Set(faultIds.flatMap((id) => orderFor(building, id) ?? []))
  for (const order of before) {
    order.faultIds = order.faultIds.filter((id) => !faultIds.includes(id))
    if (!order.faultIds.length) order.cancelled = at
  }
  return write(bookOf(building), building.site.id, { faultIds, form, at, visit })
}

/** Ends the faults whose repair is done. */
whenDue((building) => {
  const { open } = bookOf(building)
  for (const order of open) {
    const stage = stageOf(order)
    if (stage !== 'done' && stage !== 'cancelled') continue
    open.delete(order)
    if (stage === 'done')
      for (const id of order.faultIds) machineOf(building, nidOfFault(id))?.wear.mend(id, doneAt(order))
  }
})
