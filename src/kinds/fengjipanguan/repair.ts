import { api } from '@/api/client'
import type { RepairKind } from '@/features/repair/order'
import { joined, siteOrder } from '@/features/repair/siteOrder'

/** Fan-coils: areas come level by level, and all of them stand in the address. */
export const repair: RepairKind = {
  ...siteOrder,
  areas: async (parent) => (await api.getLiftArea({ addressCode: parent?.code ?? '' })).data ?? [],
  placeOf: (path) => ({ ...siteOrder.placeOf(path), before: joined(path) }),
  map: undefined,
}
