import { t } from '@/locale'
import { top } from '@/shell/stack'
import type { Building } from '../../cloud/model/machines'
import type { Asked } from '../moments'
import { near, one } from '../phone/phone'
import type { Piece } from '../phone/screen'
import { controlPage } from './controlPage'
import { exactly, type Meant } from './meant'
import type { Names } from './names'
import { chosen, waits } from './seen'
import { just, type ticksOf } from './ticks'

/** What a chiller is told by whoever agrees to these questions. */
const CHILLER_DEEDS = [
  ['page.water.device.control.tip1', { name: 'w_reset', value: '1' }],
  ['page.water.device.control.tip2', { name: 'i_start', value: '1' }],
  ['page.water.device.control.tip3', { name: 'i_stop', value: '1' }],
  ['page.water.device.control.tip4', { name: 'control_mode', value: '4' }],
] as const

/** Reads the screen of somebody who uses the app in this building: what will their next tap command? */
export function meanings(building: Building, ticks: ReturnType<typeof ticksOf>, { called }: Names) {
  const page = controlPage(building)
  const { power } = page
  /** the page on which units were chosen last: the one on which they are commanded opens from it */
  let chosenOn: number | undefined
  /** what was asked before the last command from there, once it was read */
  let asked: { text: string; here: Asked['here'] } | undefined

  /** the switch on the card of a unit */
  function onCard(piece: Piece, card: Piece): Meant | undefined {
    if (piece.className !== 'switch') return undefined
    // on standby: a tap starts it
    const rests = card.textContent.includes(t('pages.heatPump-device.deviceCard.index.待机中'))
    const value = piece.getAttribute('aria-checked') === 'true' && !rests ? '0' : '1'
    return exactly(just(card.dataset.nid!), [{ name: power, value }])
  }

  /** the question whether to switch the chosen units on, or off */
  function aboutChosen(title: string, text: string): Meant | undefined {
    const n = Number(/\d+/.exec(title)?.[0])
    const value = [
      [t('page.device.edit.isClose', { n }), t('lift.airOff', { n })],
      [t('page.device.edit.isOpen', { n }), t('lift.airOn', { n })],
    ].findIndex((titles) => titles.includes(title))
    if (value < 0 || !one('.select-all')) return undefined
    const here = ticks.listed()
    return { ...exactly(ticks.now(n), [{ name: power, value: String(value) }]), asked: { text, here }, on: value === 1 }
  }

  /** the question before a chiller is told something; others may follow it */
  function aboutChiller(title: string, text: string): Meant | undefined {
    const unit = called(title)
    if (!unit) return undefined
    const before = (words: string) => words.split('\n')[0]!
    const [told = '', others = ''] = text.split(`\n${before(t('control.followers', { names: '\n' }))}`)
    const deed = CHILLER_DEEDS.find(([key]) => told === t(key))?.[1]
    const figures = Object.entries(unit.family.abilities).flatMap(
      ([
        name,
        {
          title: [label],
        },
      ]) => {
        const words = before(t('page.water.device.control.otherLabel', { name: label, value: '\n' }))
        const at = told.indexOf(words)
        return at < 0 ? [] : [{ name, value: String(parseFloat(told.slice(at + words.length))) }]
      },
    )
    const controls = deed ? [deed] : figures
    const also = others.split(', ').flatMap((name) => called(name)?.nid ?? [])
    return controls.length ? { ...exactly(just(unit.nid), controls), also } : undefined
  }

  return {
    nameOf: page.nameOf,
    settings: page.settings,
    watch: page.watch,
    forget: page.forget,

    /** what a tap on this piece of a page commands */
    meaning(piece: Piece): Meant | undefined {
      const card = piece.closest('[data-nid]')
      if (card) return onCard(piece, card)
      if (one('.select-all')) return void (chosenOn = top()!.id)
      // for chillers a dialog asks first: `question` reads the command there
      if (!piece.matches('.btn.wide') || building.main === 'chiller') return undefined
      const unit = page.unit()
      if (unit) return page.sends(just(unit.nid))
      if (chosenOn === undefined) return undefined
      // while it waits, its question was answered already
      if (!asked || !waits()) asked = { text: '', here: ticks.listed() }
      const units = ticks.now(chosen().count, chosenOn)
      // without a dial the page has only what somebody has added to it, and sends all of that
      return { ...(one('.dial') ? page.sends(units) : exactly(units, page.settings())), asked }
    },

    /** what is commanded by whoever agrees to the question in front */
    question(): Meant | undefined {
      const title = near('h2')[0]?.textContent ?? ''
      const lines = near('p').map(({ textContent }) => textContent)
      const switches = aboutChosen(title, lines[0] ?? '')
      if (switches) return switches
      if (asked && title.startsWith(t('page.device.edit.selectedNum'))) asked.text = lines.join('\n')
      return building.main === 'chiller' ? aboutChiller(title, lines[0] ?? '') : undefined
    },
  }
}
