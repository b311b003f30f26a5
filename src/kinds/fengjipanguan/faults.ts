/*
 * Names the calls and pages for the faults and system messages of fan-coils, and leads from faulty
 * units to a repair.
 */
import { api } from '@/api/client'
import type { EventKind } from '@/features/faults/events'
import { faultyUnits } from '@/features/repair/order'
import { open } from '@/shell/stack'

export const events: EventKind = {
  chips: [{ code: '', label: 'page.device.all', ask: { deviceType: 'AC_FCU' }, count: 'total' }],
  page: api.getCurrentFaultPageFCU,
  detail: 'pages/fcu/event/fault-detail',
  history: 'pages/fcu/event/history-fault',
  repair(units) {
    // Put before the page opens, since the address carries no units.
    faultyUnits.put(units)
    open('pages/fcu/repair/index')
  },
  messages: {
    page: api.getSystemFaultPageFCU,
    read: api.readSystemFaultFCU,
    remove: api.deleteSystemFaultFCU,
    detail: 'pages/fcu/event/system-message-detail',
  },
}
