/*
 * Walks through the app with the same dice while the cloud gives its answers in different forms,
 * and compares what the screens say. looked makes one walk and gives its screens, its errors and
 * the optional fields left out; showsTheSameInAllForms measures the other forms against the usual
 * one. The form, failures, refused and leftOut are shared between walks, so these have to run one
 * after another.
 */
import '../prove'
import { expect, test, vi } from 'vitest'
import type { KindId } from '@/config/kinds'
import type { Route } from '@/config/pages'
import { powerShown } from '@/features/energy/power'
import { switchLang } from '@/locale'
import { person } from '../../cloud/asked'
import { buildingOf } from '../../cloud/building/units'
import { FORMS, leftOut, refused, speak, type Form } from '../../cloud/strict'
import { diceOf } from '../dice'
import { begin, failures, leave, near, pass, route as current, tap } from '../phone/phone'
import { front, nonsenseIn } from '../phone/twin'
import { newSite, pagesOf, PEOPLE } from './people'

/** taps on each page, and on what they lead to */
const TAPS = 6

/** What the pages tell somebody who taps here and there, and what went wrong. */
async function looked([kind, , who, id, holds]: (typeof PEOPLE)[number], route: Route, form: Form) {
  const site = newSite(id, holds)
  speak(form)
  failures.splice(0)
  // what somebody has chosen stays so while the app runs
  await switchLang('en')
  Object.assign(powerShown, { step: 'month', month: '', year: '' })
  // The fixed seed picks the same buttons as long as the screens offer the same ones, which makes
  // walks comparable.
  const dice = diceOf(7)
  const seen: string[] = []
  const odd: string[] = []
  await begin(person(who), site, kind, route, [...buildingOf(site).units.keys()][0], {
    does: () => ({ there: 20, back: 20 }),
  })
  // Entry 0 is the page before any tap, so with TAPS at 6 up to seven screens are noted.
  for (let i = 0; i <= TAPS; i++) {
    await pass(1000)
    await vi.dynamicImportSettled()
    await pass(2000)
    const told = front()
    seen.push(`${current()}: ${told.join(' | ')}`)
    odd.push(nonsenseIn(told) ?? '')
    const buttons = near('button, a, [role=button]')
    if (!buttons.length) break
    await tap(dice.of(buttons))
  }
  const wrong = [
    ...refused.map((one) => `asks what the cloud does not know: ${one}`),
    ...failures.map(({ stack = '' }) => stack.split('\n').slice(0, 3).join(' ')),
    ...odd.filter(Boolean).map((one) => `shows "${one}"`),
  ]
  leave()
  await pass(130_000) // until nothing of it is on its way
  // leftOut is copied, as the caller still loops over it while further walks run.
  return { seen, wrong: [...new Set(wrong)], left: [...leftOut] }
}

/** The cloud answers in all forms that are allowed. */
export const showsTheSameInAllForms = (whose: (kind: KindId) => boolean) =>
  test.each(PEOPLE.filter(([kind]) => whose(kind)))(
    'pages of %s show the same, whatever form the cloud gives its answers',
    async (...whose) => {
      const wrong: string[] = []
      for (const route of pagesOf(whose[0])) {
        const { usual, ...others } = FORMS
        const first = await looked(whose, route, usual!)
        wrong.push(...first.wrong.map((one) => `${route} ${one}`))
        for (const [name, form] of Object.entries(others)) {
          const { seen } = await looked(whose, route, form)
          // Later screens may come from other buttons, so just the first difference is reported. A
          // walk that ended early differs too, as seen[i] is undefined there.
          const at = first.seen.findIndex((one, i) => one !== seen[i])
          if (at >= 0) wrong.push(`${route}, ${name}, after ${at} taps:\n   ${first.seen[at]}\n   ${seen[at]}`)
        }
        // With all optional fields gone the screens may differ, so just the errors count; leaving
        // out one field at a time then tells which one causes them.
        const least = await looked(whose, route, { without: '*' })
        if (!least.wrong.length) continue
        for (const field of least.left)
          for (const one of (await looked(whose, route, { without: field })).wrong)
            wrong.push(`${route} trusts the optional ${field}: ${one}`)
      }
      // Comes before expect, which throws on a difference and would skip it.
      speak()
      expect(wrong).toEqual([])
    },
    600_000,
  )
