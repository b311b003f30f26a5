import dayjs from 'dayjs'
import type { LiftPicture, LiftRepair } from '@/api/calls/lift'
import type { AreaNode } from '@/components/AreaPicker'
import type { TextKey } from '@/locale'
import { session } from '@/store/session'
import { atProject } from '@/utils/time'

/** The form for the repair of a lift: what it begins with, and the reasons and times that it offers to choose from. */

export const reasons: Readonly<Record<string, TextKey>> = {
  entrapment: 'page.lift.flaut.entrapment',
  unintendedCarMovement: 'page.lift.flaut.unintendedCarMovement',
  doorCycling: 'page.lift.flaut.doorCycling',
  closeDoorOverTime: 'page.lift.flaut.closeDoorOverTime',
  other: 'page.lift.flaut.other',
}

const HOURS = [
  { text: 'page.lift.workTime.all', from: 9, until: 18 },
  { text: 'page.lift.workTime.am', from: 9, until: 12 },
  { text: 'page.lift.workTime.pm', from: 12, until: 18 },
] as const satisfies readonly { text: TextKey; from: number; until: number }[]

const WEEK = ['sun', 'mon', 'tue', 'wed', 'thu', 'fri', 'sat'] as const

export interface Slot {
  text: TextKey
  /** "YYYY-MM-DD HH:mm:ss" */
  from: string
  until: string
}
export interface Day {
  /** "YYYY-MM-DD" */
  date: string
  weekday: `page.repair.${(typeof WEEK)[number]}`
  slots: readonly Slot[]
}

/** When somebody can come: today and the six days after it. Today's times are offered until an hour before they end. */
export function visits(now: Date): Day[] {
  return Array.from({ length: 7 }, (_, ahead): Day => {
    const day = dayjs(now).startOf('day').add(ahead, 'day')
    const at = (hour: number) => day.hour(hour).format('YYYY-MM-DD HH:mm:ss')
    const slots = HOURS.filter(({ until }) => ahead || now.getHours() < until - 1)
    return {
      date: day.format('YYYY-MM-DD'),
      weekday: `page.repair.${WEEK[day.day()]!}`,
      slots: slots.map(({ text, from, until }) => ({ text, from: at(from), until: at(until) })),
    }
  }).filter(({ slots }) => slots.length)
}

interface Form {
  contactPerson: string
  contactPhone: string
  /** from the register of the lift service, which is not that of projects */
  area: readonly AreaNode[]
  contactAddress: string
  reason: string
  visit?: Slot
  pictures: readonly LiftPicture[]
  message: string
}

/** What the form begins with: the user's own name and number, or what an order says that the new one will replace. */
export function formFor(reason?: string, order?: LiftRepair): Form {
  const { realName, userName, phone = '' } = session.user.value ?? {}
  const cause = reason ?? order?.repairType ?? ''
  const slots = visits(atProject()).flatMap((day) => day.slots)
  return {
    contactPerson: order?.contactPerson ?? (realName || userName || ''),
    contactPhone: order?.contactPhone ?? (phone.includes('*') ? '' : phone), // the cloud masks some numbers
    area: order?.area ?? [],
    contactAddress: order?.contactAddress ?? '',
    reason: cause in reasons ? cause : '',
    visit: slots.find(({ from, until }) => from === order?.prepareStartTime && until === order.prepareEndTime),
    pictures: order?.pictures ?? [],
    message: order?.message ?? '',
  }
}
