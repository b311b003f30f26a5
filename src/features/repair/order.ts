import type { PendingOrder } from '@/api/calls/faults'
import type { AreaNode } from '@/components/AreaPicker'
import { t, type TextKey } from '@/locale'
import { handover } from '@/shell/events'
import { open as openPage } from '@/shell/stack'
import { isSameId } from '@/utils/same'

/** A machine that is to be repaired, and the fault that it is about. */
export interface FaultyUnit {
  nid: string
  deviceName: string
  faultId?: string
  devType?: string
}

/** What the next order is about. */
export const faultyUnits = handover<readonly FaultyUnit[]>('fault_device_list')

/** Opens the form for these machines; `type` names a kind that orders repairs in a way of its own. */
export function orderRepair(units: readonly FaultyUnit[], type?: 'water' | 'air-compressor') {
  faultyUnits.put(units.map(({ nid, deviceName, faultId }) => ({ nid, deviceName, faultId })))
  openPage('pages/repair/index', { type })
}

/** Monday 1 to Sunday 7 */
const WEEK = ['mon', 'tue', 'wed', 'thu', 'fri', 'sat', 'sun'] as const
export const weekdays = WEEK.map((day, i) => ({ value: i + 1, text: `page.repair.${day}` as TextKey }))
export const dayNames = (days: readonly number[]) =>
  weekdays.filter(({ value }) => days.includes(value)).map(({ text }) => t(text))

/** Sunday is 0 in orders and 7 in forms */
export const toForm = (day: number) => day || 7
export const toOrder = (day: number) => day % 7
/** What the form takes over from the newest open order, which the new one replaces. */
export function fromPending(pending: readonly PendingOrder[] = [], units: readonly FaultyUnit[]): Partial<Contact> {
  const isAbout = (unit: FaultyUnit, { about }: PendingOrder) =>
    about.some(({ faultId, nid }) => (unit.faultId ? isSameId(faultId, unit.faultId) : nid === unit.nid))
  const ordered = units.filter((unit) => pending.some((order) => isAbout(unit, order)))
  const open = pending.find((order) => ordered.some((unit) => isAbout(unit, order)))
  return open
    ? { name: open.name, phone: open.phone, remark: open.remark, days: open.days.map(toForm), replaces: ordered }
    : {}
}

/** Where somebody has to come. */
export interface Place {
  /** what the form shows of the area */
  areaName: string
  /** what stands before the street in the address */
  before: string
  areaCode?: string
}

/** What the form begins with. */
export interface Contact extends Partial<Place> {
  name?: string
  phone?: string
  address?: string
  latitude?: string | number
  longitude?: string | number
  days?: readonly number[]
  remark?: string
  /** for these machines somebody has ordered it already: what the new order will replace */
  replaces?: readonly FaultyUnit[]
  /** sent back with the order, unchanged */
  more?: object
}

export interface Order {
  name: string
  phone: string
  /** complete, with the area before it */
  address: string
  areaCode?: string
  latitude?: string | number
  longitude?: string | number
  days: readonly number[]
  remark?: string
  units: readonly FaultyUnit[]
  more?: object
}

/** How a kind of equipment has its machines repaired. */
export interface RepairKind {
  units(): readonly FaultyUnit[]
  contact(units: readonly FaultyUnit[]): Promise<Contact>
  areas(parent?: AreaNode): Promise<readonly AreaNode[]>
  /** the place that the chosen levels of an area stand for, from the top level down */
  placeOf(path: readonly AreaNode[]): Place
  /** what is wrong with a phone number */
  phone?(text: string): TextKey | undefined
  /** the longest phone number that its cloud takes */
  phoneMax?: number
  areaLabel?: TextKey
  /** no day of the visit is chosen before somebody chooses one */
  anyDay?: boolean
  /** the form to which the page with the map returns; without it there is no map */
  map?: 'zef' | 'heatPump'
  /** a second order about the same takes the place of the first, so it can be sent again */
  send(order: Order): Promise<unknown>
}
