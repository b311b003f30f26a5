import { endpoints, type EndpointName } from '../src/api/endpoints'
import { settle } from './building/commands'
import { answer, findRoute, type Call } from './core/serve'
import './main'
import { findPerson, type Person } from './people'

// eslint-disable-next-line @typescript-eslint/no-explicit-any -- a test reads many records
export type Data = any
export interface Told {
  success: boolean
  errorCode?: number
  errorMsg?: string
  totalCount?: number
  totalPages?: number
  data: Data
}

export const person = (name: string): Person => findPerson(`${name}@velacor.example`)!

/** For tests: what an endpoint answers to somebody, without going through the network. */
export async function asked(name: EndpointName, record: unknown, who: string | Person, more: Partial<Call> = {}) {
  settle()
  const { method, path } = endpoints[name]
  const one = typeof who === 'string' ? person(who) : who
  const session = { token: '', personId: one.id, centre: 'main' }
  const route = findRoute(method, path.replace('{home}', 'appHome'))!
  return (await answer(route, record, { centre: 'main', language: 'en', person: one, session, ...more })) as Told
}

/** All rows of a list that comes page by page. */
export async function askedAll(name: EndpointName, record: object, who: string | Person): Promise<Data[]> {
  const rows: Data[] = []
  for (let pageIndex = 1, pages = 1; pageIndex <= pages; pageIndex++) {
    const { data, totalPages } = await asked(name, { ...endpoints[name].fixed, ...record, pageIndex }, who)
    rows.push(...(data ?? []))
    pages = totalPages ?? 1
  }
  return rows
}
