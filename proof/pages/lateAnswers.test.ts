/*
 * Changes every unit while a page still waits for its first answers, and checks that the page ends
 * up like one opened anew. Differences are gathered over all routes of a kind and compared once at
 * the end, so one bad page does not hide the next.
 */
import '../prove'
import { expect, test, vi } from 'vitest'
import { shell } from '@/shell/stack'
import { person } from '../../cloud/asked'
import { buildingOf, change } from '../../cloud/building/units'
import { now, setClock } from '../../cloud/core/clock'
import { begin, pass } from '../phone/phone'
import { differenceFromNew } from '../phone/twin'
import { FORMS, newSite, pagesOf, PEOPLE } from './people'

const LATE = 6000

test.each(PEOPLE)(
  'pages of %s end with the newest answers, though the first ones come last',
  async (...given) => {
    const [kind, , who, id, holds] = given
    const wrong: string[] = []
    for (const route of pagesOf(kind)) {
      if (FORMS.has(route) || route === 'pages/demo/index') continue // that one leads on by itself
      const site = newSite(id, holds)
      const asked = new Set<string>()
      const isFirst = (name: string) => !asked.has(name) && !!asked.add(name)
      await begin(person(who), site, kind, route, [...buildingOf(site).units.keys()][0], {
        // Only the first call of each name is slow: it is back after 6010 ms, a repeated one after
        // 20. The units change after about 1000 ms, so the old answers are still under way then
        // and arrive after the new ones.
        does: (name) => ({ there: 10, back: isFirst(name) ? LATE : 10 }),
      })
      setClock(now(), 0)
      await pass(500)
      await vi.dynamicImportSettled()
      await pass(500)
      for (const unit of buildingOf(site).units.values()) {
        unit.name = `New ${unit.name}`
        change(unit, [{ name: 'onOff', value: unit.settings.onOff === '1' ? '0' : '1' }])
      }
      shell.inFront = false
      await pass(100)
      shell.inFront = true
      await pass(3 * LATE)
      const difference = await differenceFromNew()
      if (difference) wrong.push(difference)
      setClock(now(), 1)
    }
    expect(wrong).toEqual([])
  },
  600_000,
)
