import type { Standing } from '@/components/recordCard'
import type { LiftProgress, LiftRepair } from '@/api/calls/lift'
import { t } from '@/locale'
import { reasons } from './repair'
import { toTheMinute, zoned } from '@/utils/time'

/** Orders about lifts: their states, and what a card says about each. */

const waiting = { text: 'page.lift.repair.PendingAssignment', look: 'bad', glyph: 'ti-clock' } as const

/** The orders of a fault, of a repair and of a service have the same states under several names. */
export const orderStates: Readonly<Record<string, Standing>> = {
  PendingAssignment: waiting,
  Pending: waiting,
  Assigned: { text: 'page.lift.repair.Assigned', look: 'wait', glyph: 'ti-user-check' },
  InProgress: { text: 'page.lift.repair.InProgress', look: 'wait', glyph: 'ti-tool' },
  Completed: { text: 'page.lift.repair.Completed', look: 'rest', glyph: 'ti-circle-check' },
  Cancelled: { text: 'page.lift.repair.Cancelled', look: 'rest', glyph: 'ti-ban' },
}
/** A pending service is one that is planned: nothing is wrong with it, unlike with a pending repair. */
export const serviceStates: typeof orderStates = {
  ...orderStates,
  Pending: { text: 'page.lift.plan.Pending', look: 'rest', glyph: 'ti-clock' },
  InProgress: { text: 'page.lift.plan.InProgress', look: 'wait', glyph: 'ti-tool' },
}

/** "2026-12-24 09:00 ~ 12:00" */
const span = (from?: string, until = '') => (from ? zoned(`${from.slice(0, 16)} ~ ${until.slice(11, 16)}`) : '-')

export const repairCard = (order: LiftRepair) => ({
  id: order.id,
  tag: {
    text: t(reasons[order.repairType] ?? 'page.lift.flaut.other'),
    look: orderStates[order.repairStatus]?.look === 'rest' ? '' : 'fault',
  },
  standing: orderStates[order.repairStatus],
  name: order.liftName,
  rows: [
    { label: t('page.repair.address'), value: order.contactAddress },
    { label: t('page.lift.repair.time.label'), value: span(order.prepareStartTime, order.prepareEndTime) },
    ...(order.repairStartTime
      ? [{ label: t('page.lift.realRepair.time.label'), value: span(order.repairStartTime, order.repairEndTime) }]
      : []),
    ...(order.contactPerson
      ? [{ label: t('page.lift.connect.label'), value: `${order.contactPerson} ${order.contactPhone ?? ''}` }]
      : []),
  ],
  /** can still be cancelled, since nobody has been sent yet */
  open: order.repairStatus === 'PendingAssignment',
})

export const serviceCard = (order: LiftProgress) => ({
  id: order.id,
  tag: undefined,
  standing: serviceStates[order.orderStatus],
  name: order.liftName,
  rows: [
    { label: t('page.lift.maintenance.label'), value: t(`page.lift.maintenance.${order.orderType}`) },
    ...(order.annualInspectionDate
      ? [{ label: t('page.lift.maintenance.time.label'), value: order.annualInspectionDate }]
      : []),
    ...(order.completedTime
      ? [{ label: t('page.lift.maintenance.complete.label'), value: toTheMinute(order.completedTime) }]
      : []),
  ],
  open: false,
})
