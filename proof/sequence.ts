import type { ControlItem } from '@/api/calls/control'
import type { EndpointName } from '@/api/endpoints'
import type { KindId } from '@/config/kinds'
import type { Route } from '@/config/pages'
import { goBack, layers } from '@/shell/layers'
import { asked, person } from '../cloud/asked'
import { buildingOf, nidOf } from '../cloud/building/units'
import { chance } from '../cloud/core/clock'
import type { FamilyId } from '../cloud/model/machines'
import { sites } from '../cloud/projects'
import { diceOf } from './dice'
import { meanings, sorted, type Meant } from './meanings'
import { others } from './others'
import { all, begin, leave, near, one, open, overlay, pass, pull, route, slide, sweep, tap, type } from './phone'
import type { Piece } from './screen'

/** Whose equipment is tried, and on which pages. */
export interface Equipment {
  name: string
  who: string
  site: string
  kind: KindId
  holds: Partial<Record<FamilyId, number>>
  starts: readonly Route[]
  /** the machine that the first page is about */
  nid?: string
  /** what has happened long before */
  long?(): Promise<unknown>
}

const COMMANDS: readonly EndpointName[] = [
  'deviceControl',
  'batchDeviceControl',
  'deviceControlFCU',
  'batchDeviceControlFCU',
  'heatpumpDeviceControl',
  'sendBatchControl',
  'postChillerControl',
]
const LISTS: readonly EndpointName[] = [
  'getDeviceList',
  'getDeviceListFCU',
  'getHeatpumpDeviceList',
  'getLiftDeviceList',
]
const STEPS = 16

/** What people tap, and how often. */
const HABITS: readonly { weight: number; find(): Piece[] }[] = [
  { weight: 9, find: () => all('[data-nid]') },
  { weight: 3, find: () => all('.switch').filter((piece) => piece.closest('[data-nid]')) },
  { weight: 3, find: () => all('.select-all') },
  { weight: 2, find: () => all('.chip') },
  {
    weight: 9,
    find: () => all('.btn', one('.foot')).filter((piece) => piece.getAttribute('aria-disabled') !== 'true'),
  },
  { weight: 8, find: () => all('.option') },
  { weight: 6, find: () => all('.switch').filter((piece) => piece.closest('[data-command]')) },
  { weight: 3, find: () => all('[role=radio]').filter((piece) => piece.closest('.seg')) },
  { weight: 4, find: () => all('.step') },
  { weight: 2, find: () => all('input').filter((piece) => piece.getAttribute('type') === 'range') },
  { weight: 4, find: () => all('.power') },
  { weight: 2, find: () => all('[role=tab]').filter((piece) => !piece.matches('.chip')) },
  { weight: 5, find: () => all('.functions').flatMap((functions) => all('button', functions)) },
  { weight: 1, find: () => all('.tools').flatMap((tools) => all('button', tools)) },
  { weight: 1, find: () => all('.filters').flatMap((filters) => all('button', filters)) },
  { weight: 8, find: () => all('.drops').flatMap((drops) => all('button', drops)) },
  { weight: 1, find: () => all('.more-line').flatMap((line) => all('button', line)) },
]

/** Somebody uses the app for a while. Gives how many commands reached the cloud, or fails with the whole story. */
export async function sequence(equipment: Equipment, seed: number): Promise<number> {
  const dice = diceOf(seed)
  const story: string[] = []
  const wrong = (what: string) =>
    new Error(`${what}\n\nSEED=${seed} does it again, for ${equipment.name}:\n${story.join('\n')}`)
  const site = sites.get(equipment.site)!
  site.holds = equipment.holds
  const user = person(equipment.who)

  /** what the taps of the last moments may command; what the cloud heard without one of them is a fault */
  let meant: Meant[] = []
  let fault: Error | undefined
  const told: { nids: string[]; controls: ControlItem[]; page?: number }[] = []
  function judge(ask: Record<string, unknown>) {
    const nids = ((ask.nidList as string[]) ?? [ask.nid]).map(nidOf)
    const controls = ask.controls as ControlItem[]
    const text = `${sorted(controls)} to ${nids.length}: ${nids.join(' ')}`
    story.push(`  the cloud hears ${text}`)
    const found = meant.findIndex((one) => one.fits(nids, controls))
    told.push({ nids, controls, page: meant[found]?.page })
    if (found >= 0) return void meant.splice(found, 1)
    const shown = meant.map((one) => one.text).join('\n  ') || 'nothing that was to be sent'
    fault ??= wrong(`The cloud got\n  ${text}\nbut the screen showed\n  ${shown}`)
  }

  /** what the list on the screen would show further down */
  let query: { name: EndpointName; ask: Record<string, unknown> } | undefined
  let below = new Set<string>()
  async function lookBelow() {
    if (!query) return
    const { data } = await asked(query.name, { ...query.ask, pageIndex: 1, pageSize: 1000 }, user)
    for (const { nid } of data ?? []) below.add(nid)
  }

  let lost = false
  const asks = new Map<string, number>()
  await begin(user, site, equipment.kind, dice.of(equipment.starts), equipment.nid, {
    does(name) {
      // each question has dice of its own: what an earlier run has left in memory is not asked again
      const turn = (asks.get(name) ?? 0) + 1
      asks.set(name, turn)
      const own = diceOf(chance(seed, name, turn) * 2 ** 32)
      const slow = () => own.below(own.happens(0.05) ? 3000 : 300)
      const fails = own.happens(COMMANDS.includes(name) ? 0.05 : 0.01)
      lost ||= fails
      return { there: slow(), back: slow(), trouble: fails ? own.of(['there', 'back', 'refused']) : undefined }
    },
    heard: (name, ask) => COMMANDS.includes(name) && judge(ask),
    asked(name, ask) {
      if (!LISTS.includes(name) || Number(ask.pageSize) >= 1000 || Number(ask.pageIndex) > 1) return undefined
      const before = below
      const mine = (query = { name, ask })
      below = new Set()
      return () => query === mine && before.forEach((nid) => below.add(nid)) // the list stays as it was
    },
  })
  const building = buildingOf(site)
  const units = [...building.units.values()]
  const world = others(building, dice)
  const screen = meanings(building, () => below)

  async function answer() {
    const buttons = near('.btn')
    const piece = dice.happens(0.8) ? buttons.at(-1) : buttons[0]
    if (!piece) return goBack()
    const sends = piece === buttons.at(-1) && screen.question()
    if (sends) meant.push(sends)
    story.push(`dialog "${near('h2')[0]?.textContent ?? ''}": ${piece.textContent.trim()}`)
    await tap(piece, dice.happens(0.2) ? () => dice.of(near('button')) : undefined)
  }

  async function touch() {
    const able = HABITS.map(({ weight, find }) => ({ weight, pieces: find() })).filter(({ pieces }) => pieces.length)
    const piece = dice.of(dice.weighed(able)?.pieces ?? [])
    if (!piece) return
    const waits = () => one('.btn.wide')?.getAttribute('aria-busy') === 'true'
    const twice = !waits() && dice.happens(0.08)
    const sends = screen.meaning(piece)
    if (sends) meant.push(sends)
    const words = [route(), twice && 'twice', screen.nameOf(piece), `"${piece.textContent.trim().slice(0, 30)}"`]
    story.push(
      [...words, piece.closest('[data-nid]')?.dataset.nid, sends && `=> ${sends.text}`].filter(Boolean).join(' '),
    )
    const heed = screen.watch(piece)
    if (piece.localName === 'input') await slide(piece, dice)
    else await tap(piece, twice ? () => dice.of(near('button')) : undefined)
    heed()
    // a command that still waits goes with what is set meanwhile
    const later = !sends && waits() && screen.meaning(one('.btn.wide')!)
    if (later) meant.push(later)
  }

  async function act() {
    if (overlay()) return answer()
    const field = one('input')
    if (field?.getAttribute('type') === 'search') {
      const name = dice.of(units).name.slice(0, 3 + dice.below(9))
      story.push(`looks for "${name}"`)
      return type(field, name)
    }
    const cards = one('.sweep') && dice.happens(0.1) ? all('[data-nid]') : []
    if (cards.length) {
      const [from, to] = [dice.below(cards.length), dice.below(cards.length)]
      story.push(`a finger moves from card ${from} to ${to}`)
      return sweep(cards[from]!, cards[to]!)
    }
    if (dice.happens(0.03)) {
      story.push('pulls the page down')
      await pull()
      return screen.renewed()
    }
    if (!/batch|control|device|lift/i.test(route()!) || dice.happens(0.05)) {
      story.push('back')
      return void goBack()
    }
    return touch()
  }

  for (let step = 0; step < STEPS && !fault; step++) {
    await pass(dice.happens(0.06) ? 5000 : 1 + dice.below(700))
    // a question may wait on a page beneath the one in front
    if (!open && !layers.length && one('.btn.wide')?.getAttribute('aria-busy') !== 'true') meant = []
    if (dice.happens(0.15)) story.push(world.meddle(dice.of(units)))
    await lookBelow()
    screen.forget(told, lost)
    await act()
  }
  leave()
  await pass(8000)
  if (fault) throw fault
  const change = world.unexplained(told)
  if (change) throw wrong(change)
  return told.length
}
