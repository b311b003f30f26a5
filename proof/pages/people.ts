import { kinds, tabItems, type KindId } from '@/config/kinds'
import { pages, type Route } from '@/config/pages'
import { marked } from '@/shell/stack'
import type { Site } from '../../cloud/model/machines'

/** Who looks at which pages; the last one at all the others. */
export const PEOPLE: readonly [kind: KindId, of: RegExp, who: string, site: string, holds: Site['holds']][] = [
  ['heatPump', /heatpump/i, 'otto', '1211', { commercialHeatPump: 4 }],
  ['air-compressor', /air-compressor|^pages.fault.index/, 'piet', '1010', { airCompressor: 3 }],
  ['water', /water/, 'hanna', '1009', { chiller: 3 }],
  ['fengjipanguan', /fcu/, 'frida', '1008', { AC_FCU: 4 }],
  ['lift', /lift/, 'lena', '1006', { elevator: 4 }],
  ['zir', /zir/, 'chenyu', '1212', { indoor: 4, commercialHeatPump: 4 }],
  ['zef', /./, 'marta', '1001', { indoor: 4 }],
]
/** Nobody is signed in there, or they lead on by themselves. */
const PASSED = /^components|landing|login|register|forget-passwd|pages.test/

const routes = (Object.keys(pages) as Route[]).filter((route) => !marked(route, 'N') && !PASSED.test(route))
const isOwn = (route: Route, kind: KindId) => PEOPLE.find(([, of]) => of.test(route))![0] === kind

/** The pages that the person of a kind looks at. */
export function pagesOf(kind: KindId): Route[] {
  // the tabs are shared with other kinds, and "Me" is the last item of all
  const tabs = [...kinds[kind].tabs, -1].map((index) => tabItems.at(index)!.page)
  return routes.filter((route) => isOwn(route, kind) || tabs.includes(route))
}
