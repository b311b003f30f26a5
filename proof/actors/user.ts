import { underway } from '../../cloud/building/commands'
import { goBack, layers } from '@/shell/layers'
import { t } from '@/locale'
import { notices } from '@/shell/notices'
import { top } from '@/shell/stack'
import type { Actor, Command, Judge, World } from '../moments'
import {
  all,
  near,
  one,
  overlay,
  pull,
  route,
  slide,
  settled,
  sweep,
  tap,
  type,
  unanswered,
  write,
} from '../phone/phone'
import type { Piece } from '../phone/screen'
import type { meanings } from '../reading/meanings'
import { pictureOf } from '../picture'
import { leavers } from '../reading/leavers'
import { besides, chosen, named, waits } from '../reading/seen'
import type { ticksOf } from '../reading/ticks'

/** What people tap, and how often. */
const HABITS: readonly { weight: number; find(): Piece[] }[] = [
  { weight: 9, find: () => all('[data-nid]') },
  { weight: 3, find: () => all('.switch').filter((piece) => piece.closest('[data-nid]')) },
  { weight: 3, find: () => all('.select-all') },
  { weight: 2, find: () => all('.chip') },
  // whoever gathers machines by their names searches again and again
  { weight: 4, find: () => (one('.select-all') ? all('.search') : []) },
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
  { weight: 9, find: () => all('.pick-units').flatMap((tree) => all('button', tree)) },
  { weight: 1, find: () => all('.more-line').flatMap((line) => all('button', line)) },
]

/** The user, who taps at random. */
export function user(
  { building, dice, tell }: World,
  judge: Required<Judge>,
  screen: ReturnType<typeof meanings>,
  {
    told,
    renewed,
    lost,
    ticks,
  }: { told: readonly Command[]; renewed(): boolean; lost(): boolean; ticks: ReturnType<typeof ticksOf> },
): Actor {
  /** what was done last may have taken ticks away */
  let ticking = false
  async function answer() {
    ticking = true
    const [field, ok] = [near('input')[0], near('.ok')[0]]
    ticks.asks()
    if (field && ok && one('.select-all')) {
      const name = `Room ${dice.below(1000)}`
      tell(`calls them "${name}"`)
      await write(field, name)
      return tap(ok)
    }
    const buttons = near('.btn')
    const piece = dice.happens(0.8) ? buttons.at(-1) : buttons[0]
    if (!piece) {
      tell('back')
      return void goBack()
    }
    const question = screen.question()
    const { ticked, count, away } = chosen()
    // a card keeps its tick where its machine is left out
    if (question?.on !== undefined && !away && ticked.length === count && !one('.missed'))
      judge.questioned({ text: question.asked!.text, on: question.on, ...besides(standsBy) })
    const sends = piece === buttons.at(-1) && question
    if (sends) judge.tapped(sends)
    const title = near('h2')[0]?.textContent ?? ''
    tell(`dialog "${title}": ${piece.textContent.trim()}`)
    await tap(piece, dice.happens(0.2) ? () => dice.of(near('button')) : undefined, secondTap)
    if (title === t('control.oneType')) ticks.changed()
  }

  /** still on standby, and not told otherwise a moment ago */
  function standsBy(nid: string): boolean {
    const unit = building.units.get(nid)!
    return !!pictureOf(unit).standsBy && !underway(unit)
  }

  /** if the first of two quick taps was refused at once, the second sends the command again */
  function secondTap(piece: Piece) {
    const sends = piece.matches('.btn.wide') && !waits() && screen.meaning(piece)
    if (sends) judge.tapped(sends)
  }

  async function touch() {
    const able = HABITS.map(({ weight, find }) => ({ weight, pieces: find() })).filter(({ pieces }) => pieces.length)
    const piece = dice.of(dice.weighed(able)?.pieces ?? [])
    if (!piece) return
    const twice = !waits() && dice.happens(0.08)
    const sends = screen.meaning(piece)
    if (sends) judge.tapped(sends)
    const words = [route(), twice && 'twice', screen.nameOf(piece), `"${piece.textContent.trim().slice(0, 30)}"`]
    tell([...words, piece.closest('[data-nid]')?.dataset.nid, sends && `=> ${sends.text}`].filter(Boolean).join(' '))
    const heed = screen.watch(piece)
    const picks = piece.closest('.pick-units') && piece.getAttribute('role') === 'checkbox'
    const heedTicks = ticks.watch(piece)
    ticking = twice || !!piece.closest('[data-nid]') || !!piece.closest('.select-all')
    const [before, names] = picks ? [chosen().count, named(piece)] : [0, 0]
    if (piece.localName === 'input') await slide(piece, dice)
    else await tap(piece, twice ? () => dice.of(near('button')) : undefined, secondTap)
    heedTicks(twice)
    const change = heed()
    if (change) judge.set(change)
    if (picks && !twice) judge.picked({ units: Math.abs(chosen().count - before), named: names })
    // a command that still waits will also carry what is set meanwhile
    const later = !sends && waits() && screen.meaning(one('.btn.wide')!)
    if (later) judge.tapped(later)
  }

  async function use() {
    if (overlay()) return answer()
    if (notices.loading.some(({ mask }) => mask)) return // nothing can be tapped
    const field = one('input')
    if (field?.getAttribute('type') === 'search') {
      const { name: whole } = dice.of([...building.units.values()])
      const name = dice.happens(0.5) ? whole : whole.slice(0, 3 + dice.below(9))
      tell(`looks for "${name}"`)
      return type(field, name)
    }
    const cards = one('.sweep') && dice.happens(0.1) ? all('[data-nid]') : []
    if (cards.length) {
      const [from, to] = [dice.below(cards.length), dice.below(cards.length)]
      tell(`a finger moves from card ${from} to ${to}`)
      const heedTicks = ticks.watch()
      ticking = true
      await sweep(cards[from]!, cards[to]!)
      return heedTicks(false)
    }
    if (dice.happens(0.03)) {
      tell('pulls the page down')
      return pull()
    }
    if (!/batch|control|device|lift|topology|group/i.test(route()!) || dice.happens(0.05)) {
      tell('back')
      void goBack()
      return settled() // what they see next is the page beneath
    }
    return touch()
  }

  const choice = leavers()
  /** Only taps on ticks take units out of a choice without a word, a new name or place, and commands to heat pumps. */
  function see() {
    const anew = renewed() || (told.length && /heatpump/i.test(route()!))
    const drop = anew ? undefined : choice.look()
    if (drop) judge.dropped(drop)
  }

  return {
    async act() {
      see()
      const page = top()?.id
      // `layers` has the dialogs of all pages, also of those beneath the one in front
      if (!unanswered && !layers.length && !waits()) judge.quiet()
      screen.forget(told, lost())
      ticking = false
      await use()
      if (ticking && top()?.id !== page) choice.forget(page) // it was left before anybody saw what the tap has done
      if (!ticking || top()?.id !== page) see()
      choice.keep()
    },
  }
}
