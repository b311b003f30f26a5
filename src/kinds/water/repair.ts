import { api } from '@/api/client'
import type { RepairKind } from '@/features/repair/order'
import { commonFields, siteOrder } from '@/features/repair/siteOrder'

/** For chillers and air compressors an order names the machines, where others name their faults. */
export const repair: RepairKind = {
  ...siteOrder,
  map: undefined,
  send: (order) => api.postCreateRepairOrder({ ...commonFields(order), nids: order.units.map(({ nid }) => nid) }),
}
