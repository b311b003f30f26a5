import type { EndpointName } from '@/api/endpoints'
import { shell, type OpenPage } from '@/shell/stack'
import { askedAll } from '../../cloud/asked'
import type { Person } from '../../cloud/people'

const LISTS: readonly EndpointName[] = [
  'getDeviceList',
  'getDeviceListFCU',
  'getHeatpumpDeviceList',
  'getLiftDeviceList',
]

let listing: OpenPage | undefined
/** Whoever asks now is a list of this page, and not somebody who looks for one unit, for names or for all of them. */
export function ofList<T>(page: OpenPage | undefined, ask: () => T): T {
  listing = page
  try {
    return ask()
  } finally {
    listing = undefined
  }
}
const TO_CHOOSE = /batch|remote-control\/index/

/** Follows the lists that the phone asks for, and knows which units the one on the screen has further down. */
export function watchLists(user: Person) {
  let query: { name: EndpointName; ask: Record<string, unknown> } | undefined
  let below = new Set<string>()
  /** the last question of each list on each page */
  const lists = new Map<EndpointName, Map<OpenPage, Record<string, unknown>>>()
  /** a page for choosing units has just been opened from another list of the same units */
  let opened: { name: EndpointName; from: Record<string, unknown>; ask: Record<string, unknown> } | undefined

  const nidsOf = async (
    name: EndpointName,
    { pageIndex: _, pageSize: __, ...ask }: Record<string, unknown>,
  ): Promise<string[]> => (await askedAll(name, ask, user)).map(({ nid }: { nid: string }) => nid)

  function follow(page: OpenPage, name: EndpointName, ask: Record<string, unknown>) {
    const asked: Map<OpenPage, Record<string, unknown>> = lists.get(name) ?? new Map()
    lists.set(name, asked)
    const beneath = shell.stack.slice(0, shell.stack.indexOf(page))
    const from = beneath.map((one) => asked.get(one)).findLast((one) => one)
    opened = from && !asked.has(page) && TO_CHOOSE.test(page.route) ? { name, from, ask } : undefined
    asked.set(page, ask)
  }

  return {
    below: (): ReadonlySet<string> => below,
    /** gives what is wrong: a page that commands many units may offer only those that the list before it showed */
    async look() {
      if (!query) return undefined
      for (const nid of await nidsOf(query.name, query.ask)) below.add(nid)
      if (!opened) return undefined
      const { name, from, ask } = opened
      opened = undefined
      const before = new Set(await nidsOf(name, from))
      const others = (await nidsOf(name, ask)).filter((nid) => !before.has(nid))
      return others.length
        ? `To be chosen from are also ${others.join(' ')}, which the list before did not show`
        : undefined
    },
    /** the phone asks for a list; the function given back is called if no answer comes */
    asked(name: EndpointName, ask: Record<string, unknown>) {
      // a page that was just closed may still ask
      if (!listing || !shell.stack.includes(listing)) return undefined
      if (!LISTS.includes(name) || Number(ask.pageIndex) > 1) return undefined
      follow(listing, name, ask)
      const before = below
      const mine = (query = { name, ask })
      below = new Set()
      return () => query === mine && before.forEach((nid) => below.add(nid)) // the list stays as it was
    },
  }
}
