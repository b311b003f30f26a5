import '../prove'
import { expect, test } from 'vitest'
import type { EndpointName } from '@/api/endpoints'
import { goBack } from '@/shell/layers'
import { top } from '@/shell/stack'
import { session } from '@/store/session'
import { asked, person } from '../../cloud/asked'
import { buildingOf } from '../../cloud/building/units'
import { people } from '../../cloud/people'
import { timetableOf } from '../../cloud/schedules/timetable'
import { all, begin, near, overlay, pass, tap } from '../phone/phone'
import { FORMS } from './forms'
import { newSite, PEOPLE } from './people'
import { end, openPage, wordsOf } from './tour'

/** schedules that are written in other ways than the first one of a project */
const TERMS = {
  'a schedule over every New Year': { alwaysEnable: true, startDate: '2025-12-20', endDate: '2026-01-10' },
  'a schedule for chosen days': { repeatMode: 0, scheduleRule: '0 0 0 ? * 2,4', ignoreHoliday: true },
  'a schedule for public holidays': { repeatMode: 4, scheduleRule: '' },
}
const forms = Object.values(FORMS)
  .flat()
  .flatMap((form) => {
    const plans = /schedule/i.test(form.page) ? Object.entries(TERMS) : []
    return [['what is usual', {}] as const, ...plans].map(([name, terms]) => [form.page, name, terms, form] as const)
  })

/** what leads from a form to a sheet or page of its own, which is confirmed there */
const FIELDS = 'button.field, .command button.grow, .card > .rows > button.row'

/** all that it says, in whatever order */
const written = (value: unknown) =>
  JSON.stringify(value, (_, one: unknown) => (one instanceof Set || one instanceof Map ? [...one] : one))
    .split(/[^\w.:~-]+/)
    .sort()
    .join(' ')

/**
 * Somebody opens a form, looks into each of its sheets and pages, and agrees to what they show. They can leave without a
 * question; and if they save, all that is stored stays as it was, as far as the app and the cloud can tell.
 */
test.each(forms)(
  'whoever only looks at %s with %s changes nothing',
  async (page, _, terms, { of: kind, site: id, query, opens = [] }) => {
    const [, , who, usual, holds] = PEOPLE.find(([one]) => one === kind)!
    const site = newSite(id ?? usual, holds)
    const tell = async (name: EndpointName, ask: unknown) => (await asked(name, ask, who)).data
    let answers = new Map<string, string>()
    await begin(person(who), site, kind, page, undefined, {
      does: () => ({ there: 1, back: 1 }),
      answered: (name, ask, { data }) => void answers.set(`${name} ${written(ask)}`, written(data)),
    })
    session.setUser({ ...session.user.value!, isTenantAdmin: true, isAppManager: true })
    const building = buildingOf(site)
    for (const schedule of timetableOf(building).list) {
      schedule.on = false // else some are in conflict
      if (kind !== 'heatPump') schedule.excludeDate = '2026-12-25,2027-01-01~2027-01-03'
      Object.assign(schedule, terms)
    }
    const nid = [...building.units.keys()][0]
    const asks = { nid, deviceNid: nid, ...(await query?.(building, tell)) } as Record<string, string>

    async function open() {
      answers = new Map()
      await openPage(page, asks, opens)
      return answers
    }
    const held = () =>
      written([timetableOf(building).list, Array.from(people.values(), ({ memberships }) => memberships)])

    const looked = new Set<string>()
    async function look() {
      const form = top()
      for (;;) {
        const field = all(FIELDS).find((piece) => !looked.has(wordsOf(piece)))
        if (!field || overlay()) return
        looked.add(wordsOf(field))
        await tap(field)
        await pass(1500)
        if (overlay() || top() !== form) {
          for (const day of near('.ends .option')) await tap(day)
          await pass(300)
          const agrees = end()
          if (agrees) await tap(agrees)
          await pass(1000)
        }
        for (let i = 0; i < 5 && (overlay() || top() !== form); i++) {
          void goBack()
          await pass(500)
        }
      }
    }

    const first = await open()
    await pass(60_000) // what changes by itself does so by now
    const second = await open()
    await look()
    void goBack()
    await pass(500)
    expect(overlay()?.textContent).toBeUndefined()

    await open()
    looked.clear()
    const before = held()
    const form = top()
    for (let i = 0; i < 8 && top() === form; i++) {
      await look()
      const next = end()
      if (next) await tap(next)
      await pass(1500)
    }
    expect(held()).toBe(before)
    const last = await open()
    for (const [question, answer] of first)
      if (second.get(question) === answer && last.has(question)) expect(last.get(question), question).toBe(answer)
  },
)
