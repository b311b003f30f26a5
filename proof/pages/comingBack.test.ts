import '../prove'
import { expect, test, vi } from 'vitest'
import { kinds, tabItems, type KindId } from '@/config/kinds'
import { pages, type Route } from '@/config/pages'
import { marked, shell } from '@/shell/stack'
import { person } from '../../cloud/asked'
import { buildingOf } from '../../cloud/building/units'
import type { Site } from '../../cloud/model/machines'
import { sites } from '../../cloud/projects'
import { seed } from '../../cloud/seed'
import { begin, pass } from '../phone/phone'

/** Who looks at which pages; the last one at all the others. */
const PEOPLE: readonly [kind: KindId, of: RegExp, who: string, site: string, holds: Site['holds']][] = [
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

/** Somebody fills in, orders or chooses something there: what that began with stays as it was. */
const FORMS = new Set<Route>([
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
/** What a page says instead of asking, and what it needs to know only once. */
const ONCE =
  /^(addGuidance|hasGuidance|postSaveRead\w+|getLastProject|postIsV4ProjectWithAmmeter|appUseGetLatest|getHeatpumpFirstTaskTime|getUserPermission|getProtocol\w+)$/

const routes = (Object.keys(pages) as Route[]).filter((route) => !marked(route, 'N') && !PASSED.test(route))

test.each(PEOPLE)(
  'whoever comes back to a page of %s has it ask for everything again, once',
  async (...given) => {
    const [kind, , who, id, holds] = given
    seed('en')
    const site = sites.get(id)!
    site.holds = holds
    let asked: { name: string; whole: string }[] = []
    const wrong: string[] = []
    let questions = 0
    // the tabs are shared with other kinds, and "Me" is the last item of all
    const tabs = [...kinds[kind].tabs, -1].map((index) => tabItems.at(index)!.page)
    const isOwn = (route: Route) => PEOPLE.find(([, of]) => of.test(route))![0] === kind
    for (const route of routes.filter((one) => isOwn(one) || tabs.includes(one))) {
      await begin(person(who), site, kind, route, [...buildingOf(site).units.keys()][0], {
        does: () => ({ there: 20, back: 20 }),
        asked: (name, ask) => void asked.push({ name, whole: `${name} ${JSON.stringify(ask)}` }),
      })
      await pass(1000)
      await vi.dynamicImportSettled() // some pages fetch more code by themselves
      await pass(5000)
      const before = new Set(asked.map(({ name }) => name))
      shell.inFront = false
      await pass(5000)
      asked = []
      shell.inFront = true
      await pass(1500)
      const again = asked
      questions += again.length
      asked = []
      for (const name of before)
        if (!again.some((one) => one.name === name) && !ONCE.test(name) && !FORMS.has(route))
          wrong.push(`${route} never asks ${name} again, as useLoad and keepFresh would. Or does it belong to FORMS?`)
      for (const { name } of again.filter(({ whole }, i) => again.findIndex((one) => one.whole === whole) < i))
        wrong.push(`${route} asks ${name} twice: what useLoad or keepFresh asks needs no onPageShow`)
    }
    expect(wrong).toEqual([])
    expect(questions).toBeGreaterThan(0)
  },
  600_000,
)
