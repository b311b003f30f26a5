import type { RepairKind } from '@/features/repair/order'
import { joined, serviceAreas, siteOrder } from '@/features/repair/siteOrder'

/** Unlike elsewhere, areas are loaded level by level, and the address begins with the names of all chosen levels. */
export const repair: RepairKind = {
  ...siteOrder,
  areas: serviceAreas,
  placeOf: (path) => ({ ...siteOrder.placeOf(path), before: joined(path) }),
  map: undefined,
}
