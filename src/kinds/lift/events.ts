/*
 * Turns fault and event records of lifts into plain objects for the record card. `faultCard` and
 * `eventCard` return the same shape and both build their time rows with `times`. The standing of a
 * fault is put together from its report and its repair order, while that of an event follows from
 * `removeStatus` alone.
 */
import type { LiftEvent, LiftFault } from '@/api/calls/lift'
import type { Fact, Standing } from '@/components/recordCard'
import { t, type TextKey } from '@/locale'
import { orderStates } from './orders'
import { zoned } from '@/utils/time'

/** How the cards of faults and of events show a record. Events are about people: somebody fell, or stays in the car. */

export const levels = {
  all: 'page.lift.fault.all',
  ELEVATOR_ENTRAPMENT: 'page.lift.fault.trapped',
  LEVEL_ONE: 'page.lift.fault.lv1',
  LEVEL_TWO: 'page.lift.fault.lv2',
  LEVEL_THREE: 'page.lift.fault.lv3',
} as const satisfies Record<string, TextKey>
export const eventTypes = {
  all: 'page.lift.event.all',
  retention: 'page.lift.event.retention',
  personnelFall: 'page.lift.event.personnelFall',
} as const satisfies Record<string, TextKey>

/**
 * A missing or empty time drops its whole row, so a fault that still lasts has no line for its
 * removal.
 */
const times = (list: readonly [TextKey, string | undefined][]): Fact[] =>
  list.flatMap(([label, value]) => (value ? [{ label: t(label), value: zoned(value) }] : []))

const unreported: Standing = { text: 'page.fault.noRepair', look: 'rest', glyph: 'ti-alert-circle' }
const reported: Standing = { text: 'page.fault.isRepair', look: 'wait', glyph: 'ti-send' }

/** Whether it was reported, and how far the repair is; once that is over, only how it ended. */
function standingOf({ repairStatus, orderStatus }: LiftFault): Standing {
  const report = repairStatus ? reported : unreported
  // Without an order, or with a state that `orderStates` does not know, the card falls back to
  // saying whether the fault was reported.
  const order = orderStatus && orderStates[orderStatus]
  if (!order) return report
  // A reported fault whose order is `InProgress` keeps the look and glyph of the order and gets
  // 'page.fault.isRepair' as `first`. With `Completed` or `Cancelled`, whose look is 'rest', the
  // order stands alone.
  return order.look === 'rest' ? order : { ...order, first: report.text }
}

export const faultCard = (fault: LiftFault) => ({
  id: fault.id,
  tag: { text: t(levels[fault.faultLevel]), look: fault.removeTime ? '' : 'fault' },
  standing: standingOf(fault),
  name: fault.liftName,
  rows: [
    { label: t('page.lift.fault'), value: fault.faultContent },
    ...times([
      ['page.lift.fault.happenTime', fault.reportTime],
      ['page.lift.fault.reportTime', fault.repairTime],
      ['page.lift.fault.cancelRepairTime', fault.cancelRepairTime],
      ['page.lift.fault.removeTime', fault.removeTime],
    ]),
  ],
  /** can still be reported */
  open: !fault.repairStatus,
})

/**
 * Nothing can be reported from an event, hence `open` is false whatever its state.
 */
export const eventCard = (event: LiftEvent) => ({
  id: event.id,
  tag: { text: t(eventTypes[event.errorCode]), look: event.removeStatus ? '' : 'fault' },
  standing: {
    text: event.removeStatus ? 'page.lift.event.removed' : 'page.lift.event.unremove',
    look: event.removeStatus ? 'rest' : 'bad',
    glyph: event.removeStatus ? 'ti-circle-check' : 'ti-alert-circle',
  } as const satisfies Standing,
  name: event.liftName,
  rows: times([
    ['page.lift.fault.reportTime', event.reportTime],
    ['page.lift.fault.removeTime', event.removeTime],
  ]),
  open: false,
})
