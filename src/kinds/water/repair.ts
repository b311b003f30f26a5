import { Untold, unlessRefused } from '@/api/change'
import { api, quietly } from '@/api/client'
import type { RepairKind } from '@/features/repair/order'
import { commonFields, siteOrder } from '@/features/repair/siteOrder'
import { session } from '@/store/session'

/** the machines that need a repair which nobody has ordered yet */
const needy = async () => {
  const { data = [] } = await api.getRepairDeviceInfo({ projectCode: session.project.value?.code ?? '' })
  return new Set(data.map(({ nid }) => nid))
}
/** the same before an order was sent */
let before: ReadonlySet<string> = new Set()

/** For chillers and air compressors an order names the machines, where others name their faults. */
export const repair: RepairKind = {
  ...siteOrder,
  map: undefined,
  async send(order) {
    before = (await quietly(needy).catch(unlessRefused)) ?? new Set()
    return quietly(() => api.postCreateRepairOrder({ ...commonFields(order), nids: order.units.map(({ nid }) => nid) }))
  },
  async hasArrived({ units }) {
    const listed = units.filter(({ nid }) => before.has(nid))
    // machines can also be reported while the cloud finds nothing wrong with them: then it does not tell
    if (!listed.length) throw new Untold()
    const now = await needy()
    return listed.some(({ nid }) => !now.has(nid))
  },
}
