/*
 * Lists and counts the faults of lifts and the mishaps of people in them over the last thirty
 * days. Both kinds come from Wear records, are paired with their car and sorted by newest, so the
 * pages and the counts start from the same lists and agree. A fault also shows how its repair
 * stands, found through the id of the fault in the orders of the building.
 */
import type { LiftEvent, LiftEventType, LiftFault, LiftFaultLevel } from '../../src/api/calls/lift'
import { isActive } from '../building/faults'
import { lastOrderFor, stageOf } from '../building/repairs'
import { buildingOf } from '../building/units'
import type { Fault } from '../model/wear'
import { chance, localText, now } from '../core/clock'
import { paged, say, serve, type Call } from '../core/serve'
import { siteByCode } from '../projects'
import { carsOf, type Car } from './cars'
import { STATES } from './orders'

const MINUTE = 60_000
/** ms: what began longer ago is not listed. What is over stays listed so that its repair can be followed. */
const SHOWN = 30 * 24 * 60 * MINUTE

/**
 * The car travels with the fault because the rows need the name of the lift.
 */
type Happened = [car: Car, fault: Fault]
/** What still lasts comes first, then the newest. */
const newest = (cars: readonly Car[], of: (car: Car) => Fault[]): Happened[] =>
  cars
    .flatMap((car) => of(car).map((fault): Happened => [car, fault]))
    .sort(([, a], [, b]) => Number(isActive(b)) - Number(isActive(a)) || b.since - a.since)

/**
 * The faults of a lift are kept in the wear of its air conditioner's unit, and what happens to
 * people in the car's own events.
 */
const faultsOf = (call: Call, projectCode: unknown) =>
  newest(carsOf(call, projectCode), ({ air }) => air.wear.between(now() - SHOWN, now()))

/** When the people in the car were helped: within the hour. */
const helped = ({ id, since }: Fault) => since + (5 + chance(id, 'helped') * 50) * MINUTE
/**
 * The end of an event is replaced on a copy, before newest sorts, so the order and the answers go
 * by the same end. It is drawn from the id, so every call finds the same one: a chance of 0.5
 * means 30 minutes after the start.
 */
const eventsOf = (call: Call, projectCode: unknown) =>
  newest(carsOf(call, projectCode), ({ events }) =>
    events.between(now() - SHOWN, now()).map((event) => ({ ...event, until: helped(event) })),
  )

/**
 * The counts are given in this order. The levels must be those of the lift family's faults, or a
 * fault would count under "all" and in no row of its own.
 */
const LEVELS: readonly LiftFaultLevel[] = ['ELEVATOR_ENTRAPMENT', 'LEVEL_ONE', 'LEVEL_TWO', 'LEVEL_THREE']
const TYPES: readonly LiftEventType[] = ['retention', 'personnelFall']

serve({
  getLiftHomeEventList({ projectCode }, call) {
    // The keys go out as dateType, and their order puts events before faults.
    const happened = { event: eventsOf(call, projectCode), fault: faultsOf(call, projectCode) }
    const list = Object.entries(happened).flatMap(([dateType, all]) =>
      all
        .filter(([, one]) => isActive(one))
        .map(([{ air }, { name, cn }]) => ({ dateType, content: `${air.name}: ${say(call, name, cn)}` })),
    )
    return { total: list.length, list }
  },
  getCurrentLiftFaultPage({ projectCode, faultLevel, ...paging }, call) {
    const building = buildingOf(siteByCode(call, projectCode))
    const text = (time: number) => localText(time, building.site.zone)
    // A level that no fault has gives an empty page, not an error.
    const faults = faultsOf(call, projectCode).filter(([, { level }]) => faultLevel === 'all' || faultLevel === level)
    return paged(faults, paging, ([{ air }, fault]): LiftFault => {
      // Without an order the fields about the repair stay undefined. A cancelled order still shows
      // as orderStatus "Cancelled", but repairStatus is false, so the fault counts as not
      // reported. The field cancelled is both the mark and the time.
      const order = lastOrderFor(building, fault.id)
      return {
        id: fault.id,
        liftName: air.name,
        faultLevel: fault.level as LiftFaultLevel,
        faultContent: say(call, fault.name, fault.cn),
        repairStatus: !!order && !order.cancelled,
        orderStatus: order && STATES[stageOf(order)].order,
        reportTime: text(fault.since),
        removeTime: isActive(fault) ? undefined : text(fault.until),
        repairTime: order && text(order.at),
        cancelRepairTime: order?.cancelled ? text(order.cancelled) : undefined,
      }
    })
  },
  liftCountByCate({ projectCode }, call) {
    const faults = faultsOf(call, projectCode)
    const many = (wanted: string) => faults.filter(([, { level }]) => level === wanted).length
    // The first row is the length of the whole list, the number that the page gives for "all".
    return [
      { faultLevel: 'all', num: faults.length },
      ...LEVELS.map((faultLevel) => ({ faultLevel, num: many(faultLevel) })),
    ]
  },
  getLiftEventPage({ projectCode, eventType, ...paging }, call) {
    const { zone } = siteByCode(call, projectCode)
    // Events are told apart by code, since their level is left blank.
    const events = eventsOf(call, projectCode).filter(([, { code }]) => eventType === 'all' || eventType === code)
    return paged(events, paging, ([{ air }, event]): LiftEvent => ({
      id: event.id,
      liftName: air.name,
      errorCode: event.code as LiftEventType,
      removeStatus: !isActive(event),
      reportTime: localText(event.since, zone),
      removeTime: isActive(event) ? undefined : localText(event.until, zone),
    }))
  },
  getLiftEventTypes({ projectCode }, call) {
    const events = eventsOf(call, projectCode)
    const many = (wanted: string) => events.filter(([, { code }]) => code === wanted).length
    return [
      { eventType: 'all', num: events.length },
      ...TYPES.map((eventType) => ({ eventType, num: many(eventType) })),
    ]
  },
})
