import { t } from '@/locale'

/** The time between two messages about one fault, 1 to 48 hours: in minutes, and as the positions of two wheels. */
export const HOURS = 48

export const toWheels = (minutes: number): [hour: number, minute: number] =>
  minutes < 60 ? [0, 0] : minutes >= HOURS * 60 ? [HOURS - 1, 0] : [Math.floor(minutes / 60) - 1, minutes % 60]

export const toMinutes = ([hour = 0, minute = 0]: readonly number[]) =>
  (hour + 1) * 60 + (hour + 1 >= HOURS ? 0 : minute)

/** hours and minutes with their units, one after the other */
export function oftenWords(minutes: number): (string | number)[] {
  const rest = minutes % 60
  const hours = [Math.floor(minutes / 60), t('page.fault.unit')]
  return rest ? [...hours, rest, t('page.task.detail.retryTimeUnit')] : hours
}
