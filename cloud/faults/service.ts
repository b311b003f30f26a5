import type { Building, Site, Words } from '../model/machines'
import type { PendingOrder } from '../../src/api/calls/faults'
import { daysIn, nidIn, waitingOrders, type Stage } from '../building/repairs'
import { machineOf } from '../building/units'
import { refuse, say, type Call } from '../core/serve'
import { people } from '../people'

/** How an order gets on, in words. */
export const PROGRESS: Partial<Record<Stage, Words>> = {
  sent: ['The order was sent', '报修单已提交'],
  accepted: ['A technician has taken the order', '工程师已接单'],
  'under way': ['A technician is on the way', '工程师已出发'],
  done: ['The repair is done', '维修已完成'],
}

/** Whom the service calls about a project, and where it goes. */
export const contactOf = ({ tenantId, name, zone }: Site) => ({
  person: [...people.values()].find(({ memberships }) =>
    memberships.some((one) => one.admin && one.tenantId === tenantId),
  ),
  address: name,
  ...(zone === 8 ? { latitude: 30.25, longitude: 120.17 } : { latitude: 53.54, longitude: 9.99 }),
})

/** What was filled in for the orders that a new one about the same faults would replace. */
export function pendingOrders(building: Building): PendingOrder[] {
  return waitingOrders(building).flatMap(({ form, faultIds }) => {
    const about = faultIds
      .map((faultId) => ({ faultId, nid: nidIn(faultId) }))
      .filter(({ nid }) => machineOf(building, nid))
    const { name, phone, address, remark, serviceTime } = form as Record<string, string | undefined>
    return about.length ? [{ name, phone, address, remark, days: daysIn(serviceTime), about }] : []
  })
}

interface Contact {
  name: string
  phone: string
  address: string
  remark?: string
  serviceTime?: readonly (string | number)[]
}
/** What every order for a repair has to tell, once it has been checked. */
export function formOf(call: Call, { name, phone, address, remark, serviceTime }: Contact) {
  if (![name, phone, address].every((text) => String(text ?? '').trim()))
    refuse(say(call, 'The order is not complete', '报修单不完整'))
  if (!/\d/.test(phone)) refuse(say(call, 'Please enter the correct phone number', '请输入正确的手机号'))
  return { name, phone, address, remark, serviceTime }
}
