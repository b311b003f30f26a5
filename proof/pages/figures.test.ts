/*
 * Reads numbers off the rendered pages and holds them against the simulated building or against
 * each other. A test first calls look, which opens a page on a new site and waits for its data and
 * late code; figures then searches whatever page is open, so it has to come after look.
 */
import '../prove'
import { expect, test, vi } from 'vitest'
import { kinds, type KindId } from '@/config/kinds'
import type { Route } from '@/config/pages'
import { person } from '../../cloud/asked'
import { buildingOf, statusOf } from '../../cloud/building/units'
import type { Site } from '../../cloud/model/machines'
import { all, begin, pass } from '../phone/phone'
import { newSite, PEOPLE } from './people'

async function look(kind: KindId, page: Route, holds?: Site['holds']) {
  const [, , who, id, few] = PEOPLE.find(([one]) => one === kind)!
  const site = newSite(id, holds ?? few)
  await begin(person(who), site, kind, page, undefined, { does: () => ({ there: 1, back: 1 }) })
  await pass(1000)
  await vi.dynamicImportSettled()
  await pass(2000)
  return site
}
/** For each place on the page where these words stand: the first figure after them. */
function figures(words: RegExp): number[] {
  const texts = all('*').flatMap((piece) => piece.childNodes.flatMap(({ nodeValue }) => nodeValue?.trim() || []))
  // Takes the first later text that starts with a digit: "1,234.5 kWh" gives 1234.5. If that text
  // has another form, such as "12:30", the result is NaN and the place still counts.
  const figure = (after: number) =>
    /^[\d,.]+(?=$|%| kWh$)/.exec(texts.slice(after).find((one) => /^\d/.test(one)) ?? '')
  return texts.flatMap((text, i) => (words.test(text) ? Number(figure(i)?.[0].replaceAll(',', '')) : []))
}

test.each(PEOPLE)('the home of %s counts the machines as they are', async (...given) => {
  const [kind, , , , holds] = given
  const families = Object.keys(holds)
  // Gives each family 40 machines in place of the usual number.
  const site = await look(kind, kinds[kind].home, Object.fromEntries(families.map((family) => [family, 40])))
  const units = [...buildingOf(site).units.values()]
  for (const [status, words] of Object.entries({ 0: /^Offline$/, 1: /^(Running|Normal)$/, 2: /^Fault$/ })) {
    const real = families.map((id) => units.filter((one) => one.family.id === id && statusOf(one) === status).length)
    // Only the first figures are compared, one for each family, so the page must list the families
    // in the order of holds.
    expect(figures(words).slice(0, families.length), String(words)).toEqual(real)
  }
})

const USED = /^Total electricity$/
test.each<[what: string, page: Route, shown: RegExp, reckoned: () => number]>([
  [
    'cost is energy at its price',
    'pages/zef-energy-detail/index',
    /^Estimated cost$/,
    () => figures(USED)[0]! * figures(/^Electricity price$/)[0]!,
  ],
  [
    'total is the sum of its parts',
    'pages/zef-energy-main/index',
    USED,
    () => figures(/^(Cooling|Heating|Other)$/).reduce((sum, one) => sum + one),
  ],
])('the %s', async (_what, page, shown, reckoned) => {
  await look('zef', page)
  // Without this, a page that shows 0 throughout would agree with its own sum.
  expect(figures(shown)[0]).toBeGreaterThan(0)
  expect(Math.abs(figures(shown)[0]! - reckoned())).toBeLessThan(0.2) // all are rounded
})
