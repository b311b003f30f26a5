import dayjs from 'dayjs'
import type { TextKey } from '@/locale'

/** What the form for the repair of a lift offers to choose from: reasons, and times for a visit. */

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
