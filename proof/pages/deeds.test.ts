import '../prove'
import { expect, test } from 'vitest'
import { endpoints, type EndpointName } from '@/api/endpoints'
import { t } from '@/locale'
import { session } from '@/store/session'
import { asked, person } from '../../cloud/asked'
import { buildingOf } from '../../cloud/building/units'
import { now, setClock } from '../../cloud/core/clock'
import { timetableOf } from '../../cloud/schedules/timetable'
import { all, begin, near, overlay, pass, tap } from '../phone/phone'
import { idsIn, isMeant, questionsOf } from '../reading/answers'
import { DEEDS } from './deeds'
import { newSite, PEOPLE } from './people'
import { openPage, wordsOf } from './tour'

test('every call that does something by a stored record belongs to a deed that is tried here', () => {
  const names = (Object.keys(endpoints) as EndpointName[]).filter((name) => endpoints[name].acts)
  expect(names.filter((name) => !DEEDS[name])).toEqual([])
  // what ends something for good is called so
  const like = Object.entries(endpoints).filter(([name, { changes }]) => changes && /delete|remove|cancel/i.test(name))
  expect(like.flatMap(([name, { removes }]) => (removes ? [] : name)).sort()).toEqual([
    'app_removeDeviceToGroup', // it only moves them
    'cancelRealtimeCollect', // nobody has anything of it
  ])
})

const deeds = Object.entries(DEEDS).flatMap(([call, list]) => list.map((deed) => [deed.page, call, deed] as const))

/**
 * Somebody else makes something else of a record while it is on the screen, or while its question is open. Nothing is
 * done before its new words were read and agreed to.
 */
test.each(deeds)('%s sends %s for what the screen says, and for nothing else', async (page, call, deed) => {
  const { of: kind, query = () => ({}), opens, button = { selector: 'button', words: /^Delete/ }, theirs } = deed
  const [, , who, id, holds] = PEOPLE.find(([one]) => one === kind)!
  const site = newSite(id, holds)
  const tell = async (name: EndpointName, ask: unknown) => (await asked(name, ask, who)).data
  const questions = questionsOf(who)
  const sent: object[] = []
  const done: object[] = []
  await begin(person(who), site, kind, page, undefined, {
    does: () => ({ there: 1, back: 1 }),
    asked(name, ask) {
      if (name === call) sent.push(ask)
      else if (!endpoints[name].changes) questions.note(name, ask)
    },
    answered: (name, ask, { success }) => void (name === call && success && done.push(ask)),
  })
  session.setUser({ ...session.user.value!, isTenantAdmin: true, isAppManager: true })
  const building = buildingOf(site)
  for (const schedule of timetableOf(building).list) schedule.on = false // else some are in conflict
  await openPage(page, (await query(building, tell)) as Record<string, string>, opens && [opens])

  const find = ({ selector, words = /./ }: { selector: string; words?: RegExp }) =>
    (overlay() ? near(selector) : all(selector)).filter((piece) => words.test(wordsOf(piece)))
  const agree = async () => {
    await tap(near('.btn').at(-1)!)
    await pass(1500) // a question that comes up by itself takes no answer at once
  }
  const thing = find(button).at(-1)
  expect(thing, `nothing to tap but ${all('button').map(wordsOf).join('; ')}`).toBeDefined()
  const asks = deed.asks || endpoints[call as EndpointName].removes
  if (!asks) await theirs?.(building, tell)
  await tap(thing!)
  await pass(1500)
  expect(overlay()?.textContent).toBeDefined()
  if (theirs && asks) {
    await theirs(building, tell) // while the question is open
    await agree()
  }
  if (theirs) expect(overlay()?.textContent).toContain(t('acting.changed'))
  expect(sent).toEqual([])

  const agreed = near('h2')[0]!.textContent
  setClock(now(), 0) // whatever changes from now on is changed by the deed
  const records = async () => new Set([...(await questions.answers()).values()].flat())
  const before = await records()
  await agree()
  await pass(3000)
  expect(sent.length).toBe(1)
  expect(done, 'the cloud has done it').toEqual(sent)
  const meant = [...before].filter((record) => isMeant(record, idsIn(sent), agreed))
  expect(meant, `${agreed} is sent as ${JSON.stringify(sent)}`).not.toEqual([])
  const after = await records()
  if (!deed.runs)
    expect(
      meant.filter((record) => after.has(record)),
      `${agreed} changes nothing`,
    ).toEqual([])
})
