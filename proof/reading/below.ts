import type { EndpointName } from '@/api/endpoints'
import { asked } from '../../cloud/asked'
import type { Person } from '../../cloud/people'

const LISTS: readonly EndpointName[] = [
  'getDeviceList',
  'getDeviceListFCU',
  'getHeatpumpDeviceList',
  'getLiftDeviceList',
]

/** What the list on the screen would show further down. */
export function further(user: Person) {
  let query: { name: EndpointName; ask: Record<string, unknown> } | undefined
  let below = new Set<string>()
  return {
    below: (): ReadonlySet<string> => below,
    async look() {
      if (!query) return
      const { data } = await asked(query.name, { ...query.ask, pageIndex: 1, pageSize: 1000 }, user)
      for (const { nid } of data ?? []) below.add(nid)
    },
    /** the phone asks for a list; what it gives back is told that no answer came */
    asked(name: EndpointName, ask: Record<string, unknown>) {
      if (!LISTS.includes(name) || Number(ask.pageSize) >= 1000 || Number(ask.pageIndex) > 1) return undefined
      const before = below
      const mine = (query = { name, ask })
      below = new Set()
      return () => query === mine && before.forEach((nid) => below.add(nid)) // the list stays as it was
    },
  }
}
