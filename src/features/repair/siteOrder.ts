import type { AreaNode } from '@/components/AreaPicker'
import { areaTree } from '@/components/AreaPicker'
import { api } from '@/api/client'
import { session } from '@/store/session'
import { join } from '@/utils/words'
import { dayNames, faultyUnits, fromPending, type Contact, type FaultyUnit, type Order, type RepairKind } from './order'

const project = () => session.project.value

/** The contact and the address of the current project, with which the form begins. */
async function contact(units: readonly FaultyUnit[]): Promise<Contact> {
  const { data } = await api.getContactInfo({ projectId: project()?.id ?? '' })
  const { contactList, completeAreaName, address, areaName, latitude, longitude } = data ?? {}
  const [first] = contactList ?? []
  const whole = completeAreaName ?? ''
  const at = address ? whole.indexOf(address) : -1
  return {
    name: first?.realName || first?.userName,
    phone: first?.phone,
    before: (at < 0 ? whole : whole.slice(0, at)).trimEnd(),
    areaName,
    address,
    areaCode: project()?.areaCode,
    latitude,
    longitude,
    ...fromPending(data?.pending, units),
  }
}

const last = (path: readonly AreaNode[]) => ({
  areaName: path.at(-1)?.name ?? '',
  areaCode: path.at(-1)?.code,
})
/** The directory of areas that the service has, level by level. */
export const serviceAreas = async (parent?: AreaNode) =>
  (await api.getLiftArea({ addressCode: parent?.code ?? '' })).data ?? []
export const joined = (path: readonly AreaNode[]) => join(...path.map(({ name }) => name))

/** The fields that every order about the current project has. */
export const commonFields = ({ name, phone, address, areaCode, days, remark }: Order) => ({
  projectId: project()?.id ?? '',
  name,
  phone,
  address,
  areaCode: areaCode || project()?.areaCode,
  serviceTime: dayNames(days),
  remark,
})

/** Orders a repair by the ids of the faults, not of the machines. */
export const siteOrder: RepairKind = {
  units: () => faultyUnits.peek() ?? [],
  contact,
  areas: areaTree(async () => (await api.areaTree()).data ?? []),
  placeOf: (path) => ({ ...last(path), before: joined(path.slice(0, 2)) }),
  map: 'zef',
  send: (order) =>
    api.afterServiceOrder({
      ...commonFields(order),
      faultIds: order.units.flatMap(({ faultId }) => faultId ?? []),
      la: order.latitude,
      long: order.longitude,
    }),
}
