/*
 * Connects the repair form with heat pumps. The faulty units are handed over before the form
 * opens; `contact` then fills it from the cloud, and `send` turns it into an order. What the form
 * does not show travels along in `more`.
 */
import { api } from '@/api/client'
import { fromPending, toForm, toOrder, type FaultyUnit, type RepairKind } from '@/features/repair/order'
import { phoneFault } from '@/features/repair/phone'
import { joined, serviceAreas } from '@/features/repair/siteOrder'
import { handover } from '@/shell/events'
import { open } from '@/shell/stack'
import { session } from '@/store/session'

const faulty = handover<readonly FaultyUnit[]>('heatPump_fault_device_list')

/** Opens the form for these heat pumps. */
export function orderHeatPumpRepair(units: readonly FaultyUnit[]) {
  // Only these three fields are handed on, whatever else the records hold.
  faulty.put(units.map(({ nid, deviceName, faultId }) => ({ nid, deviceName, faultId })))
  open('pages/heatpump-fault/repairForm/index')
}

export const repair: RepairKind = {
  units: () => faulty.peek() ?? [],
  async contact(units) {
    const { data } = await api.heatPumpRepair_contactInfo({ projectCode: session.project.value?.code ?? '' })
    const { userName, phone, areaName, address, areaCode: _, serviceTime, pending, ...more } = data ?? {}
    const { latitude, longitude, ...rest } = more
    // Drops only null and undefined: 0, false and empty texts still go back with the order.
    const given = Object.entries(rest).filter(([, value]) => value !== null && value !== undefined)
    return {
      name: userName,
      phone,
      areaName,
      before: areaName,
      address,
      latitude,
      longitude,
      days: serviceTime?.map(toForm),
      ...fromPending(pending, units),
      more: { userName, ...Object.fromEntries(given) },
    }
  },
  areas: serviceAreas,
  // The name comes from the first two levels, the code from the deepest one chosen.
  placeOf(path) {
    const areaName = joined(path.slice(0, 2))
    return { areaName, before: areaName, areaCode: path.at(-1)?.code }
  },
  phone: phoneFault,
  phoneMax: 15,
  anyDay: true,
  areaLabel: 'pages.heatpump.repair.cityArea',
  map: 'heatPump',
  // `more` is spread first so that the fields of the form win over it. Two faults of one unit send
  // its `nid` once: a, a, b becomes a, b. An empty `areaCode` falls back to that of the project.
  send: ({ name, phone, address, areaCode, days, remark, units, more }) =>
    api.heatPumpRepair_creatRepairOrder({
      ...more,
      name,
      phone,
      remark,
      serviceTime: days.map(toOrder),
      address,
      projectId: session.project.value?.id ?? '',
      nids: [...new Set(units.map(({ nid }) => nid))],
      areaCode: areaCode || session.project.value?.areaCode,
    }),
}
