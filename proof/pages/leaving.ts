import '../prove'
import { expect, test, vi } from 'vitest'
import { endpoints } from '@/api/endpoints'
import type { KindId } from '@/config/kinds'
import { pages, type Route } from '@/config/pages'
import { t } from '@/locale'
import { goBack } from '@/shell/layers'
import { back, open, shell, top, type OpenPage } from '@/shell/stack'
import { asked, person } from '../../cloud/asked'
import { buildingOf, change } from '../../cloud/building/units'
import { setClock } from '../../cloud/core/clock'
import type { Dice } from '../dice'
import { all, begin, near, overlay, pass, pull, route, slide, tap, write } from '../phone/phone'
import { Tap, type Piece } from '../phone/screen'
import { uppermost } from '../phone/twin'
import { newSite, PEOPLE, pagesOf } from './people'
import { title, tour } from './tour'

// What one tap or one search finds again is given up without a question: single ticks and choices, filters, searches.
const TEXTS = 'textarea, input:not([type=search]):not([enterkeyhint=search]):not([type=range]):not([type=file])'
const TICKS = '[role=checkbox]'
const SETTINGS = '.option, .step, .switch, .turn, [type=range]'
const FILTERS = '.drops, .filters, .tools, .parts'

/** Nobody is signed in there. */
const SIGNING_UP = (Object.keys(pages) as Route[]).filter((one) => /register.(register|index)$/.test(one))

/** Homes ask other things. Only a question about losing something highlights the button that keeps it. */
const asks = () => !!overlay()?.querySelector('[data-dialog=confirm]') && near('.btn')[0]?.matches('.line') === false
async function answer(leaves: boolean) {
  await tap(near('.btn').at(leaves ? -1 : 0)!)
  await pass(300)
}
const shown = () => uppermost().join()
const nameOf = (piece: Piece) =>
  (piece.getAttribute('aria-label') ?? piece.getAttribute('placeholder') ?? piece.textContent).trim()

/** What can be filled in in front: each text, all ticks, and the settings of each card. The first piece names it. */
function things(): Piece[][] {
  const groups = new Map<unknown, Piece[]>()
  const found = overlay() ? near(`${TEXTS}, ${TICKS}`) : all(`${TEXTS}, ${TICKS}, ${SETTINGS}`)
  for (const piece of found) {
    if (piece.disabled || piece.closest(FILTERS) || nameOf(piece) === t('page.device.allSelect')) continue
    const group = piece.matches(TEXTS) ? piece : piece.matches(TICKS) ? TICKS : piece.closest('.card')
    groups.set(group, [...(groups.get(group) ?? []), piece])
  }
  return [...groups.values()]
}

const most = { below: (n: number) => n - 1 } as Dice
/** Gives what takes it back, or nothing if it could not be changed. */
async function fill(thing: readonly Piece[]): Promise<(() => Promise<unknown>) | undefined> {
  const [first] = thing
  if (first!.matches(TEXTS)) {
    const { value } = first!
    first!.dispatchEvent(new Tap('focusin'))
    await write(first!, `${value}7`)
    if (first!.value === value) await write(first!, value.slice(0, -1)) // the field is full
    return () => write(first!, value)
  }
  const before = shown()
  const changed: Piece[] = []
  const enough = first!.matches(TICKS) ? 2 : 1
  for (const piece of thing) {
    if (changed.length === enough) break
    if (!piece.parentNode || piece.getAttribute('aria-checked') === 'true') continue
    if (piece.matches('[type=range]')) await slide(piece, most)
    else await tap(piece)
    await pass(50)
    if (shown() !== before) changed.push(piece)
  }
  return changed.length < enough ? undefined : () => Promise.all(changed.map((piece) => tap(piece)))
}

/**
 * Somebody goes through all pages and sheets, fills in whatever they have, and leaves in every way there is. They must
 * be asked, unless it has been stored or is still there when they come back. Whoever has filled in nothing is not asked.
 */
export const fillsIn = (whose: (kind: KindId) => boolean) =>
  test.each(PEOPLE.filter(([kind]) => whose(kind)))(
    'nothing that is filled in on the pages of %s is lost unasked',
    async (...given) => {
      const [kind, , who, id, holds] = given
      const site = newSite(id, holds)
      // chillers can be controlled some days after somebody has applied for it
      setClock(Date.parse('2026-12-20T10:00:00Z'))
      if (kind === 'water') await asked('postChillerSendControlAuth', { projectCode: 'P1009' }, who)

      const wrong = new Set<string>()
      const known = new Set<string>()
      let filled = 0
      let stored = false

      /** Says whether a question comes before the page is gone. Steps and levels inside it come first. */
      async function isAsked(page: OpenPage) {
        for (let i = 0; i < 6 && !asks() && shell.stack.includes(page); i++) {
          void goBack()
          await pass(400)
        }
        return asks()
      }
      async function anew({ route, query, id }: OpenPage) {
        if (asks()) await answer(true)
        const at = shell.stack.findIndex((one) => one.id === id)
        if (at > 0) back(shell.stack.length - at)
        await pass(300)
        open(route, query)
        await pass(1500)
        return top()!
      }

      /** looks at the other tabs of the page, and pulls it down */
      async function lookAround() {
        const tabs = all('[role=tab]').filter((piece) => !piece.closest(FILTERS) && !piece.matches('.chip'))
        const first = tabs.filter((piece) => piece.getAttribute('aria-selected') === 'true')
        for (const tab of [...tabs, ...first]) if (tab.parentNode) await tap(tab)
        await pull()
        await pass(1000)
      }
      async function tapButtons(form: string, page: OpenPage) {
        for (const piece of all('.btn.line, .link')) {
          if (!piece.parentNode || piece.disabled) continue
          await tap(piece)
          await pass(300)
          if (asks()) await answer(false)
          else if (overlay()) void goBack()
          else if (!shell.stack.includes(page)) return stored || wrong.add(`${form}: lost by "${nameOf(piece)}"`)
          else if (top() !== page) back()
          await pass(300)
        }
      }
      async function tryPage(form: string) {
        const begun = top()!
        let page = begun
        const many = things().length
        for (let i = 0; i < many; i++) {
          const thing = things()[i]
          stored = false
          if (!thing || !(await fill(thing))) continue
          filled++
          if (!i && thing[0]!.matches(TEXTS)) await tapButtons(form, page)
          if (top() === page && !overlay()) await lookAround()
          const { value } = thing[0]!
          const fine = (await isAsked(page)) || stored
          page = await anew(page)
          const same = things()[i]
          if (fine || (value && same?.[0]!.value === value)) continue
          // it may have been set back to what it was, which cannot happen on a new page
          const isSame = same && nameOf(same[0]!) === nameOf(thing[0]!)
          if (!isSame || !(await fill(same)) || !(await isAsked(page)))
            wrong.add(`${form}: "${nameOf(thing[0]!)}" is lost`)
          page = await anew(page)
        }
        if (page === begun) return
        if (await isAsked(page)) wrong.add(`${form} asks though nothing was filled in`)
        await anew(page)
      }

      async function trySheet(form: string) {
        const sheet = overlay()!
        const undo = []
        let texts = 0
        for (const thing of things()) {
          const back = await fill(thing)
          if (overlay() !== sheet) return
          if (back) undo.push(back)
          if (back && thing[0]!.matches(TEXTS)) texts++
        }
        if (!undo.length) return
        filled++
        const beside = () => ['pointerdown', 'click'].forEach((type) => sheet.dispatchEvent(new Tap(type)))
        const cancel = near('.sheet-head')[0]?.children[0]
        const ways: Record<string, () => unknown> = { 'a tap beside it': beside, 'the back key': goBack }
        if (cancel && texts > 1) ways['its button'] = () => tap(cancel)
        for (const [way, leave] of Object.entries(ways)) {
          void leave()
          await pass(300)
          if (asks()) await answer(false)
          else if (overlay() !== sheet) return void wrong.add(`${form}: lost by ${way}`)
        }
        for (const back of undo) await back()
      }

      await tour([...pagesOf(kind), ...(kind === 'zef' ? SIGNING_UP : [])], {
        async come(page) {
          await begin(person(who), site, kind, pagesOf(kind)[0]!, undefined, {
            does: () => ({ there: 1, back: 1 }),
            asked: (name) => void (stored ||= !!endpoints[name].changes),
          })
          const { units } = buildingOf(site)
          for (const unit of units.values()) change(unit, [{ name: 'onOff', value: '1' }])
          await pass(300)
          open(page, { nid: [...units.keys()][0] })
          await pass(300)
          await vi.dynamicImportSettled()
          await pass(1500)
        },
        async see() {
          const form = `${route()} "${title()}"`
          const names = things().map(([first]) => nameOf(first!).replaceAll(/\d/g, ''))
          if (asks() || top()!.isTab || !names.length || known.has(form + names)) return
          known.add(form + names)
          await (overlay() ? trySheet(form) : tryPage(form))
        },
        async decline() {
          if (!asks()) void goBack()
          await pass(300)
          if (asks()) await answer(true)
        },
        begin: async () => undefined,
      })
      expect([...wrong]).toEqual([])
      expect(filled).toBeGreaterThan(5)
    },
    600_000,
  )
