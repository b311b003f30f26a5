import { kinds, tabItems, type KindId } from '@/config/kinds'
import { pages, type Route } from '@/config/pages'
import { marked } from '@/shell/stack'
import type { Site } from '../../cloud/model/machines'
import { sites } from '../../cloud/projects'
import { seed } from '../../cloud/seed'

type Person = readonly [of: RegExp, who: string, site: string, holds: Site['holds']]
/** Who looks at which pages; the last one at all the others. */
const OF: Readonly<Record<KindId, Person>> = {
  heatPump: [/heatpump/i, 'otto', '1211', { commercialHeatPump: 4 }],
  'air-compressor': [/air-compressor|^pages.fault.index/, 'piet', '1010', { airCompressor: 3 }],
  water: [/water/, 'hanna', '1009', { chiller: 3 }],
  fengjipanguan: [/fcu/, 'frida', '1008', { AC_FCU: 4 }],
  lift: [/lift/, 'lena', '1006', { elevator: 4 }],
  zir: [/zir/, 'chenyu', '1212', { indoor: 4, commercialHeatPump: 4 }],
  zef: [/./, 'marta', '1001', { indoor: 4 }],
}
export const PEOPLE = Object.entries(OF).map(([kind, person]) => [kind as KindId, ...person] as const)

/** Nobody is signed in there, or they lead on by themselves. */
const PASSED = /^components|landing|login|register|forget-passwd|pages.test/

/** The project as a new start of the cloud has it, but with these machines only. */
export function newSite(id: string, holds: Site['holds']): Site {
  seed('en')
  const site = sites.get(id)!
  site.holds = holds
  return site
}

const routes = (Object.keys(pages) as Route[]).filter((route) => !marked(route, 'N') && !PASSED.test(route))

/** The pages of a kind. The tabs are shared with other kinds, and "Me" is the last item of all. */
export function pagesOf(kind: KindId): Route[] {
  const tabs = [...kinds[kind].tabs, -1].map((index) => tabItems.at(index)!.page)
  const isOwn = (route: Route) => PEOPLE.find(([, of]) => of.test(route))![0] === kind
  return [...tabs, ...routes.filter((one) => isOwn(one) && !tabs.includes(one))]
}

/** Somebody fills in, orders or chooses something there: what that began with stays as it was. */
export const FORMS: ReadonlySet<Route> = new Set([
  'pages/air-compressor/device-sort/index',
  'pages/auth/apply',
  'pages/device/features/device-edit/img-edit',
  'pages/fcu/batch-control/index',
  'pages/fcu/repair/index',
  'pages/fcu/schedule-detail/index',
  'pages/heatPump-schedule/create/index',
  'pages/heatPump-schedule-detail/index',
  'pages/heatpump-fault/repairForm/index',
  'pages/lift/control',
  'pages/member-manage/index',
  'pages/notification/index',
  'pages/project-list/add-user',
  'pages/remote-control/batchControl/index',
  'pages/repair/index',
  'pages/repair/lift',
  'pages/response-device/response-item',
  'pages/schedule/step/index',
  'pages/shortcuts-detail/create/index',
  'pages/virtual-factory/group/index',
  'pages/water/device-sort/index',
  'pages/water/select-type/index',
  'pages/zef-batch-control/index',
  'pages/zef-energy-suggestion/index',
  'pages/zef-schedule-detail/index',
  'pages/zir-schedule-detail/index',
])
