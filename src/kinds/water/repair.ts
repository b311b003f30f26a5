import { api } from '@/api/client'
import type { RepairKind } from '@/features/repair/order'
import { commonFields, siteOrder } from '@/features/repair/siteOrder'

/** Chillers and air compressors are reported themselves, whatever is wrong with them. */
export const repair: RepairKind = {
  ...siteOrder,
  map: undefined,
  send: (order) => api.postCreateRepairOrder({ ...commonFields(order), nids: order.units.map(({ nid }) => nid) }),
}
