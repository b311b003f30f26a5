/*
 * Tells the shared fault pages how to ask for the faults of this kind, count them and open them. A
 * chip carries in `ask` what narrows the request, and in `count` the name of the figure that
 * belongs to it.
 */
import { api } from '@/api/client'
import { projectId, type EventKind, type FaultChip } from '@/features/faults/events'
import { orderRepair } from '@/features/repair/order'

/**
 * An empty `ask` adds no condition to the request.
 */
export const all: FaultChip = { code: '', label: 'page.device.all', ask: {}, count: 'total' }

export const events: EventKind = {
  chips: [
    all,
    { code: 'indoor', label: 'page.fault.indoor', ask: { devType: 'indoor', deviceType: 'vrf' }, count: 'indoorCount' },
    {
      code: 'outdoor',
      label: 'page.fault.outdoor',
      ask: { devType: 'outdoor', deviceType: 'vrf' },
      count: 'outdoorCount',
    },
  ],
  page: api.getCurrentFaultPage,
  // The project is looked up at each call, not once when the module loads.
  counts: () => api.countByCate({ projectId: projectId(), eventType: 'fault' }),
  detail: 'pages/fault/fault-detail/index',
  history: 'pages/zef-event/history-fault',
  repair: orderRepair,
  batch: true,
  messages: {
    page: api.getSystemFaultPage,
    read: api.readSystemFault,
    remove: api.deleteSystemFault,
    detail: 'pages/zef-event/system-message-detail',
  },
}
