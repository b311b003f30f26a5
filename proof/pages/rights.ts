/*
 * Walks through all pages of a kind as somebody with a reduced set of rights and notes each call
 * that the cloud answers with 403. The tour decides where to go; the callbacks here open a page,
 * decline, or carry an action through to its end. Refusals gather in a set, so the same one counts
 * once, and the list must be empty at the end.
 */
import '../prove'
import { expect, test, vi } from 'vitest'
import type { KindId } from '@/config/kinds'
import { allRights } from '@/config/rights'
import { session } from '@/store/session'
import { person } from '../../cloud/asked'
import { buildingOf } from '../../cloud/building/units'
import { userOf } from '../../cloud/people'
import { begin, near, overlay, pass, route, tap } from '../phone/phone'
import { newSite, pagesOf, PEOPLE } from './people'
import { end, sayNo, title, tour } from './tour'

const half = (rest: number) => allRights.filter((_, i) => i % 2 === rest)
/**
 * No rights, those at even places, and those at odd places: each right is held in exactly one of
 * the three runs and missing in the other two.
 */
const SETS = [[], half(0), half(1)]

/** People who lack rights tap everything: what the cloud then refuses them should not have been offered. */
export const offersWhatIsAllowed = (whose: (kind: KindId) => boolean) =>
  test.each(
    PEOPLE.filter(([kind]) => whose(kind)).flatMap((one) =>
      SETS.map((rights) => [one[0], rights.join(), rights, one] as const),
    ),
  )(
    'nobody is offered what they may not do, on the pages of %s, with the rights "%s"',
    async (kind, _names, rights, [, , who, id, holds]) => {
      const site = newSite(id, holds)
      const caller = person(who)
      caller.memberships = [{ ...caller.memberships[0]!, admin: false, rights }]
      const refused = new Set<string>()
      await tour(pagesOf(kind), {
        come: async (page) => {
          await begin(caller, site, kind, page, [...buildingOf(site).units.keys()][0], {
            does: () => ({ there: 1, back: 1 }),
            answered(name, _ask, { errorCode, errorMsg }) {
              if (Number(errorCode) === 403) refused.add(`${route()} "${title()}" calls ${name}: ${errorMsg}`)
            },
          })
          session.setUser(userOf(caller))
          await pass(300)
          await vi.dynamicImportSettled()
          await pass(1500)
        },
        see: () => undefined,
        decline: async () => void (await sayNo()),
        async begin() {
          const [page, sheet] = [route(), overlay()]
          // Confirms step by step, at most eight times. Begun in a sheet, it stops once no sheet
          // is open; begun on a page, it goes on through sheets until the route changes.
          for (let i = 0; i < 8 && route() === page && (overlay() || !sheet); i++) {
            const next = end() ?? near('.btn').at(-1)
            if (next) await tap(next)
            await pass(700)
          }
          await pass(2000)
        },
      })
      expect([...refused]).toEqual([])
    },
    600_000,
  )
