import { buildingOf } from '../building/units'
import type { Building } from '../model/machines'
import { refuse, say, type Call } from '../core/serve'
import { managedOnly, siteByCode } from '../projects'
import { numberOf } from './days'

/** The whole building, also for those who reach only some of its devices: there is one bill. */
export const placeBy = (call: Call, projectCode: unknown): Building => buildingOf(siteByCode(call, projectCode))

/** The same for changing what counts for the whole building: only managers may. */
export function managedBy(call: Call, projectCode: unknown): Building {
  managedOnly(call, siteByCode(call, projectCode))
  return placeBy(call, projectCode)
}

/** A day that the caller names. */
export function dayIn(call: Call, text: string): number {
  const day = /^\d{4}-\d\d-\d\d$/.test(text) ? numberOf(text) : NaN
  return Number.isNaN(day) ? refuse(say(call, 'Please select date', '请选择日期')) : day
}
/** The first day of a month that the caller names; January is 1. */
export const monthIn = (call: Call, year: unknown, month: unknown) =>
  dayIn(call, `${String(year)}-${String(month).padStart(2, '0')}-01`)

export function spanIn(call: Call, ask: { startDate: unknown; endDate: unknown }): [first: number, last: number] {
  const [first, last] = [dayIn(call, String(ask.startDate)), dayIn(call, String(ask.endDate))]
  return first <= last ? [first, last] : refuse(say(call, 'The end is before the start', '结束日期不能早于开始日期'))
}
