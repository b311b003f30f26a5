/*
 * Opens each page in turn, lets it load, puts the app behind and in front again, and compares the
 * calls that go out. A name asked during the first load must come again unless ONCE or FORMS
 * excuses it, and no call may come twice with the same content. The steps share one list, asked,
 * which is replaced between them, so the order of clearing, hiding and waiting decides which calls
 * count as the return.
 */
import '../prove'
import { expect, test, vi } from 'vitest'
import { shell } from '@/shell/stack'
import { person } from '../../cloud/asked'
import { buildingOf } from '../../cloud/building/units'
import { begin, pass } from '../phone/phone'
import { FORMS, newSite, pagesOf, PEOPLE } from './people'

/** What a page says instead of asking, and what it needs to know only once. */
const ONCE =
  /^(addGuidance|hasGuidance|postSaveRead\w+|getLastProject|postIsV4ProjectWithAmmeter|appUseGetLatest|getHeatpumpFirstTaskTime|getUserPermission|getDeviceOfflineFaultMap|getProtocol\w+)$/

test.each(PEOPLE)(
  'whoever comes back to a page of %s has it ask for everything again, once',
  async (...given) => {
    const [kind, , who, id, holds] = given
    const site = newSite(id, holds)
    let asked: { name: string; whole: string }[] = []
    const wrong: string[] = []
    let questions = 0
    for (const route of pagesOf(kind)) {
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
      // Keeps only second and later copies: asks A, B, A give one report, for the last A. The same
      // name with different content is no repetition.
      for (const { name } of again.filter(({ whole }, i) => again.findIndex((one) => one.whole === whole) < i))
        wrong.push(`${route} asks ${name} twice: what useLoad or keepFresh asks needs no onPageShow`)
    }
    expect(wrong).toEqual([])
    expect(questions).toBeGreaterThan(0)
  },
  600_000,
)
