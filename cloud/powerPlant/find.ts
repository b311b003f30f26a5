import type { Building, Site } from '../model/machines'
import { dayText } from '../core/clock'
import { refuse, say, type Call } from '../core/serve'
import { buildingFor, managedOnly, siteByCode } from '../projects'
import { enterpriseOf, type Enterprise } from './enterprise'
import { gridTasksOf, type GridTask } from './gridTasks'

export interface Place {
  site: Site
  /** with the devices that the caller reaches */
  building: Building
  enterprise: Enterprise
}

/** A project that the caller names by its code. One that takes no part has no accounts and no tasks. */
export function placeFor(call: Call, code: unknown): Place {
  const site = siteByCode(call, code)
  const building = buildingFor(call, site.id)
  return { site, building, enterprise: enterpriseOf(building) }
}

/** The same for changes to what the whole project has agreed to: only managers may make them. */
export function managedFor(call: Call, code: unknown): Place {
  const place = placeFor(call, code)
  managedOnly(call, place.site)
  return place
}

export const accountIn = (call: Call, { accounts }: Enterprise, account: unknown): string =>
  accounts.find((one) => one === String(account)) ??
  refuse(say(call, 'There is no such account', '用电户号不存在'), 404)

export const taskIn = (call: Call, { building }: Place, id: unknown): GridTask =>
  gridTasksOf(building).find((one) => one.id === String(id)) ??
  refuse(say(call, 'There is no such task', '任务不存在'), 404)

export function textIn(call: Call, text: unknown): string {
  if (typeof text !== 'string' || text.length > 200)
    refuse(say(call, 'Please write up to 200 characters', '请输入200字以内的文字'))
  return text
}

/** Refuses unknown filters: a misspelt one must not mean "all". */
export function narrowedBy(ask: object, ...names: string[]) {
  const known = new Set(['projectCode', 'pageIndex', 'pageSize', ...names])
  for (const name of Object.keys(ask)) if (!known.has(name)) refuse(`Unknown filter: ${name}`)
}

/** Whether a moment is within some days of the project; without a day that side stays open. */
export function within(call: Call, { site }: Place, from = '', to = ''): (time: number) => boolean {
  for (const day of [from, to])
    if (day && !/^\d{4}-\d\d-\d\d$/.test(day)) refuse(say(call, 'Please select date', '请选择日期'))
  return (time) => {
    const day = dayText(time, site.zone)
    return (!from || day >= from) && (!to || day <= to)
  }
}
