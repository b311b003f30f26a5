/*
 * Takes orders for the repair of lifts, lists them and cancels them. An order goes through the
 * checks of liftServiceOrder, is tied to a lift and its fault, and then joins the building's
 * orders through sendOrder. Listing and cancelling both read these through ordersFor, so nobody
 * can cancel what they could not see. How far an order has come is asked from stageOf each time,
 * and STATES turns that into the words of each list.
 */
import type { LiftOrderStatus, LiftRepair, LiftRepairStatus } from '../../src/api/calls/lift'
import { faultFor } from '../building/faults'
import {
  isReportable,
  nidIn,
  ordersOf,
  sendOrder,
  stageOf,
  timesOf,
  waitingOrders,
  type Order,
  type Stage,
} from '../building/repairs'
import { buildingOf, faultOf } from '../building/units'
import type { Unit, Site } from '../model/machines'
import { pathTo } from '../areas'
import { isPicture } from '../certification'
import { localText, now } from '../core/clock'
import { paged, refuse, say, serve, type Call } from '../core/serve'
import { formOf } from '../faults/service'
import { siteByCode, visible } from '../projects'
import { carsOf } from './cars'
import { MOST_PICTURES } from './pictures'

/** What the list of faults and the list of orders call each stage. */
export const STATES: Readonly<Record<Stage, { order: LiftOrderStatus; repair: LiftRepairStatus }>> = {
  sent: { order: 'Pending', repair: 'PendingAssignment' },
  accepted: { order: 'Assigned', repair: 'InProgress' },
  'under way': { order: 'InProgress', repair: 'InProgress' },
  done: { order: 'Completed', repair: 'Completed' },
  cancelled: { order: 'Cancelled', repair: 'Cancelled' },
}

/** The reasons for a repair that the form offers, with the code of the fault that each means. */
const REASONS: Readonly<Record<string, string>> = {
  entrapment: 'E10',
  unintendedCarMovement: 'E21',
  closeDoorOverTime: 'E32',
  doorCycling: 'E35',
  other: '',
}

/** "YYYY-MM-DD HH:mm:ss" in the project's time zone */
const momentIn = (text: unknown, { zone }: Site) => Date.parse(`${String(text).replace(' ', 'T')}Z`) - zone * 3_600_000

/** The lift that an order is about, if it is known. */
const liftOf = ({ faultIds, form }: Order, site: Site): Unit | undefined =>
  buildingOf(site).units.get(nidIn(faultIds[0] ?? '') || String(form.nid))

/** The orders of a project about lifts that the caller reaches, the newest first. */
const ordersFor = (site: Site): Order[] =>
  ordersOf(buildingOf(site))
    .filter((order) => {
      const lift = liftOf(order, site)
      // Orders about other kinds of units are left out. One that names a lift nobody could find is
      // shown only to callers who reach the whole project, as it cannot be matched to the lifts of
      // the others.
      if (lift?.family.id !== 'elevator') return !lift && !site.only && !!order.form.liftName
      return site.only?.has(lift.nid) ?? true
    })
    .reverse()

function row(call: Call, order: Order, site: Site): LiftRepair {
  // An order without a booked visit shows the time it was made as both start and end.
  const { number, at, form, visit = [at, at] } = order
  const lift = liftOf(order, site)
  // When the form gives no reason, the code of the fault is looked up backwards in REASONS: E32
  // gives closeDoorOverTime. Anything else becomes "other".
  const code = lift?.wear.find(order.faultIds[0] ?? '')?.code
  const text = (time: number) => localText(time, site.zone)
  const stage = stageOf(order)
  const times = timesOf(order)
  return {
    id: number,
    liftName: String(form.liftName ?? lift?.name),
    repairType: String(form.repairType ?? Object.keys(REASONS).find((reason) => REASONS[reason] === code) ?? 'other'),
    repairStatus: STATES[stage].repair,
    contactAddress: String(form.address ?? site.name),
    contactPerson: form.name as string | undefined,
    contactPhone: form.phone as string | undefined,
    prepareStartTime: text(visit[0]),
    prepareEndTime: text(visit[1]),
    message: form.remark as string | undefined,
    area: pathTo(call, form.locationCode),
    pictures: ((form.pictures ?? []) as string[]).map((fileName) => ({
      fileName,
      signatureUrl: `${call.origin ?? ''}/files/${fileName}`,
    })),
    ...(stage === 'done' && { repairStartTime: text(times['under way']), repairEndTime: text(times.done) }),
  }
}

serve({
  liftServiceOrder(order, call) {
    const site = siteByCode(call, order.projectCode)
    const { liftName, locationCode, repairType, faultId, repairPictureFileNames: pictures = [] } = order
    const form = formOf(call, {
      name: order.contactPerson,
      phone: order.contactPhone,
      address: order.contactAddress,
      remark: order.message,
    })
    // hasOwn accepts just the listed reasons, not names that every object inherits, such as
    // toString.
    if (!liftName || !locationCode || !Object.hasOwn(REASONS, repairType))
      refuse(say(call, 'The order is not complete', '报修单不完整'))
    const visit = [momentIn(order.prepareStartTime, site), momentIn(order.prepareEndTime, site)] as const
    // The condition is written as what must hold and then negated, because a date that cannot be
    // read is NaN and every comparison with it is false. A visit that has begun is accepted as
    // long as its end lies ahead.
    if (!(visit[0] < visit[1] && now() < visit[1])) refuse(say(call, 'Choose when somebody may come', '请选择上门时间'))
    if (!Array.isArray(pictures) || pictures.length > MOST_PICTURES || !pictures.every(isPicture))
      refuse(say(call, 'Please add the pictures again', '请重新上传照片'))

    const building = buildingOf(site)
    // Without a faultId both stay undefined, and the lift is looked for by name or number below.
    const [told, toldFault] = faultId ? faultFor(call, faultId, site.id) : []
    if (told && told.name !== liftName) refuse(say(call, 'This fault is not of this lift', '该故障不属于此电梯'))
    // an order that names a lift but no fault is about the fault that this lift has now
    const lift = told ?? carsOf(call, site.code).find(({ air }) => [air.name, air.number].includes(liftName))?.air
    // A caller who reaches only some lifts must name one of them. Others may report a lift that is
    // not found, and that order then has no fault.
    if (!lift && site.only) refuse(say(call, 'There is no such lift', '电梯不存在'), 404)
    const fault = toldFault ?? (lift && faultOf(lift))
    // Once somebody has received an order for this fault, a second one is refused. One that still
    // waits does not stand in the way.
    if (fault && !isReportable(building, fault.id)) refuse(say(call, 'This has been reported already', '该故障已报修'))
    // it takes the place of whatever waits for the same lift
    const waiting = lift ? waitingOrders(building).filter((order) => liftOf(order, site) === lift) : []
    // The fault ids of the waiting orders are taken over, so that the new order covers all that
    // they were about. The set keeps an id once when both name the same fault.
    const about = new Set([...(fault ? [fault.id] : []), ...waiting.flatMap(({ faultIds }) => faultIds)])
    // an order can also be about a lift with which the cloud finds nothing wrong
    if (lift && !about.size) about.add(`d-${lift.nid}-${now()}`)
    // Everything that can be refused has been checked by now. The nid goes into the form so that
    // liftOf can still find the lift when the fault id does not tell it.
    sendOrder(
      building,
      [...about],
      { ...form, liftName, repairType, locationCode, pictures, nid: lift?.nid },
      now(),
      visit,
    )
    return true
  },
  getLiftRepairList({ projectCode, liftName, prepareStartTime, prepareEndTime, ...paging }, call) {
    const site = siteByCode(call, projectCode)
    const name = String(liftName ?? '').toLowerCase()
    // Rows are made before they are filtered, because the filter compares the written times. It
    // looks for overlap: a visit from 12:00 to 18:00 is found by a query that starts at 15:00 the
    // same day.
    const found = ordersFor(site)
      .map((order) => row(call, order, site))
      .filter(
        (one) =>
          one.liftName.toLowerCase().includes(name) &&
          (!prepareStartTime || one.prepareEndTime! >= prepareStartTime) &&
          (!prepareEndTime || one.prepareStartTime! <= prepareEndTime),
      )
    return paged(found, paging)
  },
  cancelLiftRepair({ id }, call) {
    // The call names no project, so all visible ones with lifts are searched.
    const order =
      visible(call)
        .filter(({ holds }) => holds.elevator)
        .flatMap(ordersFor)
        .find(({ number }) => number === id) ?? refuse(say(call, 'There is no such order', '报修单不存在'), 404)
    if (stageOf(order) !== 'sent') refuse(say(call, 'This order can no longer be cancelled', '该报修单已无法取消'))
    // The time also serves as the mark that the order is cancelled, and the list of faults shows
    // it as cancelRepairTime.
    order.cancelled = now()
    return true
  },
})
