/*
 * Defines a test that walks through all pages of the chosen kinds, and collects whatever
 * contradicts a mere look around. The tour decides when to call come, see, decline and begin;
 * these share the site, the list of changing calls and the noted questions. Questions start anew
 * with each page, while the site stays, so what one page saves is there for the next. Complaints
 * go into a set and are judged together at the end, which lets one run report them all.
 */
import '../prove'
import { expect, test, vi } from 'vitest'
import { saysGone } from '@/api/change'
import { endpoints, type EndpointName } from '@/api/endpoints'
import type { KindId } from '@/config/kinds'
import { t } from '@/locale'
import { addDays } from '@/utils/days'
import { person } from '../../cloud/asked'
import { buildingOf } from '../../cloud/building/units'
import { now, setClock } from '../../cloud/core/clock'
import { timetableOf } from '../../cloud/schedules/timetable'
import { FORMS, refused, speak } from '../../cloud/strict'
import { begin, near, overlay, pass, route, tap } from '../phone/phone'
import { nonsenseIn, uppermost } from '../phone/twin'
import { idsIn, questionsOf } from '../reading/answers'
import { newSite, pagesOf, PEOPLE } from './people'
import { end, sayNo, title, tour } from './tour'

/** What the left button stands for in questions that are about two ways to go on. */
const CHOICES = /^(setRemindStatus|modifyStatus)$/
/** Calls that are no saving: they lead to another company, or a lift to another floor. */
const MOVES = /^(changeTenant|callLiftTo)$/

/** Whether a period that somebody asks for ends before it begins, or a whole month before its last day. */
function endsEarly(ask: object): boolean {
  // Takes the first field whose name fits and whose value begins with a date, cut to its ten
  // characters; without one the result is undefined.
  const day = (name: RegExp) =>
    Object.entries(ask).flatMap(([field, value]) =>
      name.test(field) && /^\d{4}-\d\d-\d\d/.test(String(value)) ? String(value).slice(0, 10) : [],
    )[0]
  const [from, to] = [day(/^start/), day(/^end/)]
  if (!from || !to) return false
  // Dates in this form sort correctly as text. From 2024-01-01 to 2024-01-30 is early, since the
  // next day is the 31st; to 2024-04-30 is not, since May 1 follows. A period from the first that
  // ends by the 27th is not taken for a month.
  return from > to || (from.endsWith('01') && to.slice(8) > '27' && !addDays(to, 1).endsWith('01'))
}

/**
 * Somebody goes through all pages, taps everything, says no to every question and saves every form as it is. Whatever
 * the cloud has told before must still be true. Each file that calls this runs beside the others.
 */
export const looksAround = (whose: (kind: KindId) => boolean) =>
  test.each(PEOPLE.filter(([kind]) => whose(kind)))(
    'whoever looks around on the pages of %s changes nothing',
    async (...given) => {
      const [kind, , who, id, holds] = given
      const site = newSite(id, holds)
      speak(FORMS.nulls)
      const wrong = new Set<string>()
      const questions = questionsOf(who)
      let changes: EndpointName[] = []
      let [declined, saved] = [0, 0]

      const here = () => `${route()} "${title()}"`

      await tour(pagesOf(kind), {
        async come(page) {
          questions.clear()
          await begin(person(who), site, kind, page, [...buildingOf(site).units.keys()][0], {
            does: () => ({ there: 1, back: 1 }),
            asked(name, ask) {
              // Changing calls are only listed by name. They must not be noted as questions,
              // because answers() asks those again.
              if (endpoints[name].changes) return void changes.push(name)
              const key = questions.note(name, ask)
              if (endsEarly(ask)) wrong.add(`${route()} asks for a period that ends early: ${key}`)
            },
            answered(name, ask, answer) {
              if (saysGone(answer) && idsIn(ask).length)
                wrong.add(`${route()} asks ${name} for what is not there: ${JSON.stringify(ask)}`)
            },
          })
          for (const schedule of timetableOf(buildingOf(site)).list) schedule.on = false // copies would be in conflict
          // Drops what was called up to here, so that only calls during the following waits are
          // held against the page.
          changes = []
          await pass(300)
          await vi.dynamicImportSettled()
          await pass(1500)
          if (changes.length) wrong.add(`${page} calls ${changes.join()} when it is opened`)
        },

        see() {
          const odd = nonsenseIn(uppermost())
          if (odd) wrong.add(`${here()} shows "${odd}"`)
        },

        async decline() {
          const question = here()
          changes = []
          const no = await sayNo()
          declined++
          const calls = changes.filter((name) => !CHOICES.test(name))
          if (calls.length) wrong.add(`${question}, answered with "${no?.textContent.trim()}", calls ${calls.join()}`)
        },

        async begin(words) {
          const [form, page, sheet] = [here(), route(), overlay()]
          // The clock stands still between the two readings of the answers, so that passing time
          // cannot pass for a change; it runs again at the end.
          setClock(now(), 0)
          const before = await questions.answers()
          changes = []
          // At most eight taps. A form in a sheet goes on until nothing lies over the page; a form
          // on the page itself goes on until a changing call is made, and then through any
          // question still open. Leaving the page ends both.
          for (let i = 0; i < 8 && route() === page && (overlay() || (!sheet && !changes.length)); i++) {
            const next = end() ?? near('.btn').at(-1)
            if (next) await tap(next)
            await pass(700)
          }
          await pass(2000)
          const calls = changes.filter((name) => !MOVES.test(name))
          if (calls.length) {
            saved++
            const after = await questions.answers()
            let more = false
            for (const [question, answer] of before) {
              // Compares whole records: if A and B become A and C, B is lost and reported. A
              // question with no later answer counts as having lost everything.
              const still = new Set(after.get(question))
              const lost = answer.find((one) => !still.has(one))
              if (lost) wrong.add(`${form}, saved as it was, calls ${calls.join()}. Gone from ${question}: ${lost}`)
              // Two records that become three show that something was added, which saving a copy
              // has to do.
              more ||= still.size > new Set(answer).size
            }
            if (words === t('page.schedule.create.copyBtn') && !more)
              wrong.add(`${form} saves the copy as the original`)
          }
          setClock(now(), 1)
        },
      })
      for (const one of refused) wrong.add(`the cloud does not know ${one}`)
      // Comes before the expectations, because a failed one throws and would skip it.
      speak()
      expect([...wrong]).toEqual([])
      // Five refusals and no saving give 0 and fail, so neither half can pass by never happening.
      expect(Math.min(declined, saved), 'there is something to decline and to save').toBeGreaterThan(0)
    },
    600_000,
  )
