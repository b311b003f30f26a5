import './prove'
import { expect, test, vi } from 'vitest'
import { LOOKS } from '@/api/fresh'
import { endpoints, type EndpointName } from '@/api/endpoints'
import { isTab } from '@/config/kinds'
import type { Route } from '@/config/pages'
import { t } from '@/locale'
import { goBack } from '@/shell/layers'
import { open, shell, switchTab, top } from '@/shell/stack'
import { lookAtClock } from '@/utils/time'
import { person } from '../cloud/asked'
import { settle } from '../cloud/building/commands'
import { buildingOf } from '../cloud/building/units'
import { now, setClock } from '../cloud/core/clock'
import { families } from '../cloud/model/machines'
import { sites } from '../cloud/projects'
import { seed as sow } from '../cloud/seed'
import { colleague } from './actors/colleague'
import { keeper } from './actors/keeper'
import { others } from './actors/others'
import { diceOf } from './dice'
import { many } from './many'
import type { World } from './moments'
import { asTold } from './outcomes/asTold'
import { badLine } from './phone/line'
import { begin, near, overlay, pass, route, tap, type Line } from './phone/phone'
import { differenceFromNew } from './phone/twin'
import { idsIn, recordsOf } from './reading/records'
import { untrue, untrueCard } from './reading/untrue'
import { LATE, type Equipment } from './sequence'

/** A project, and the pages on which somebody looks after it. */
interface Rounds extends Pick<Equipment, 'name' | 'who' | 'site' | 'kind' | 'holds'> {
  pages: readonly Route[]
  /** about one machine, one schedule, one shortcut: the last two are changed there too */
  ofUnit?: readonly Route[]
  ofSchedule?: Route
  ofShortcut?: Route
  ofGroups?: Route
  ofName?: Route
}

const STEPS = 8
const MINUTE = 60_000
const DAY = 1440 * MINUTE
/** how long nobody looks at the phone */
const PAUSES = [3 * MINUTE, 50 * MINUTE, 14 * 60 * MINUTE, 9 * DAY, 31 * DAY]
const LOST = { there: 'the question gets lost', back: 'the answer gets lost', refused: 'the cloud refuses' }

const loaded = new Set<Route>()

/** Somebody looks after a building for a while. Gives how many changes they have made, or fails with the whole story. */
async function round(rounds: Rounds, seed: number) {
  const deeds = { all: 0, done: 0 }
  const dice = diceOf(seed)
  const story: string[] = []
  const tell = (line: string) => void story.push(line)
  const check = (wrong: string | undefined) => {
    if (wrong) throw new Error(`${wrong}\n\nSEED=${seed} does it again, for ${rounds.name}:\n${story.join('\n')}`)
  }
  const site = sites.get(rounds.site)!
  site.holds = rounds.holds
  const who = person(rounds.who)

  const line = badLine(seed, [], 0.15)
  let lineWorks = true
  /** Any call can get lost, but the cloud refuses only changes. */
  function does(name: EndpointName): ReturnType<Line['does']> {
    if (lineWorks) return { there: 20, back: 20 }
    const fate = line.does(name)
    const trouble = fate.trouble === 'refused' && !endpoints[name].changes ? 'back' : fate.trouble
    if (trouble) tell(`      ${name}: ${LOST[trouble]}`)
    return { ...fate, trouble }
  }
  const refusals = new Set(['Not now', t('common.refused')])
  await begin(who, site, rounds.kind, 'pages/user/index', undefined, {
    does,
    answered: (_name, _ask, { success, errorMsg }) => void (!success && errorMsg && refusals.add(errorMsg)),
  })
  await pass(500)

  const building = buildingOf(site)
  const family = families.get(building.main)!
  const { answersIn } = family
  if (diceOf(-seed).happens(0.3)) family.answersIn = LATE
  const world: World = { building, dice, tell }
  const records = () => recordsOf(building, who)
  let known = await records()
  const mate = colleague(world, who)
  const passers = others(world, { meddled: () => undefined }, true)
  const holder = keeper(world, rounds, refusals, async () => {
    await mate.act()
    known = await records()
  })

  /** Lets minutes or days pass. The function given back takes up the phone again. */
  function rest() {
    const pause = dice.of(PAUSES)
    shell.inFront = pause >= DAY && dice.happens(0.3) // the phone lies there with the app open
    const time = now() + pause
    vi.setSystemTime(time)
    setClock(time, 1)
    settle()
    tell(`${pause / MINUTE} minutes later: ${new Date(time).toISOString()}`)
    return () => {
      shell.inFront = true
      lookAtClock()
    }
  }
  async function go() {
    const before = top()
    const { pages, ofUnit = [], ofSchedule } = rounds
    const to = dice.of([...pages, ...ofUnit, ...(ofSchedule ? [ofSchedule] : [])])
    const [nid, id] = [dice.of([...building.units.keys()]), dice.of(idsIn(known, 'schedule'))]
    if (shell.stack.length > 1 && dice.happens(0.5)) void goBack()
    else if (isTab(to)) switchTab(to)
    else if (to !== route())
      open(to, to === ofSchedule ? { id, mode: 'view' } : ofUnit.includes(to) ? { nid } : undefined)
    tell(`comes to ${route()} ${Object.values(top()!.query).join(' ')}`)
    if (top() !== before) return
    shell.inFront = false
    await pass(100)
    shell.inFront = true
  }

  /** a schedule was made */
  let made = false
  for (let step = 0; step < STEPS; step++) {
    if (dice.happens(0.4)) await mate.act()
    if (dice.happens(0.4)) passers.act()
    const wake = dice.happens(0.3) && rest()
    known = await records()
    if (!wake && dice.happens(0.5)) {
      lineWorks = false
      const deed = await holder.act(known)
      lineWorks = true
      await pass(4000)
      if (deed) {
        check(asTold(deed, known, await records()))
        if (deed.nid && dice.happens(0.5)) {
          await pass(LOOKS.at(-1)! + 4000) // the page stays open, and follows the machine
          const lie = untrueCard(building, deed.nid)
          check(lie && `${route()} goes on showing ${lie}`)
        }
        deeds.all++
        made ||= deed.makes?.sort === 'schedule'
        if (deed.told === 'done') deeds.done++
      }
    }
    setClock(now(), 0) // from now on nothing happens but what the phone does
    lineWorks = dice.happens(0.5)
    if (wake) wake()
    else await go()
    await pass(2000)
    if (!loaded.has(route()!)) await vi.dynamicImportSettled() // some pages fetch more code by themselves
    loaded.add(route()!)
    lineWorks = true
    for (let i = 0; i < 5 && overlay(); i++) {
      if (!near('button').length) await pass(1000) // it has just opened by itself, and takes no tap yet
      await tap(near('.btn').at(-1) ?? near('button').at(-1)!)
    }
    await pass(15_000)
    const lie = untrue(building, await records())
    check(lie && `${route()} shows ${lie}`)
    const { mode = 'view' } = top()!.query
    const atNewest = made && /schedule/i.test(route()!) // the calendar has turned to what was just made
    if (mode === 'view' && !atNewest) check(await differenceFromNew()) // an open form keeps what was filled in
    setClock(now(), 1)
  }
  holder.leave()
  family.answersIn = answersIn
  return deeds
}

/**
 * People look after a building for days and months, each on a phone of their own, while calls and answers get lost.
 * Whoever comes to a page sees how things are; what is told as done is done, and nothing else. `SEQUENCES=2000` runs
 * more rounds, `SEED=7` only the one with this number.
 */
export const staysTrue = (rounds: Rounds) =>
  test(`of ${rounds.name}, what the app shows and says stays true`, async () => {
    sow('en')
    const deeds = await many(20, (seed) => round(rounds, seed))
    const sum = (of: 'all' | 'done') => deeds.reduce((count, one) => count + one[of], 0)
    console.log(`${rounds.name}: ${deeds.length} rounds with ${sum('all')} deeds, ${sum('done')} of them done`)
    if (rounds.ofSchedule && deeds.length > 1) expect(sum('done')).toBeGreaterThan(deeds.length / 2)
  }, 36_000_000)
