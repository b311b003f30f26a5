import type { ControlItem } from '@/api/calls/control'
import { t } from '@/locale'
import { top } from '@/shell/stack'
import { families, type Building } from '../../cloud/model/machines'
import type { Asked, Command, Touch } from '../moments'
import { all, near, one, route } from '../phone/phone'
import type { Piece } from '../phone/screen'
import { chosen, scaleOf, shownCommands, waits, type Shown } from './seen'
import type { Names } from './names'
import { just, type Chosen, type ticksOf } from './ticks'

/** What a tap may command, by what the screen shows at that moment. */
export interface Meant {
  /** in words */
  text: string
  /** where it was tapped */
  page?: number
  fits(nids: readonly string[], controls: readonly ControlItem[]): boolean
  /** all settings that the screen shows, also those that are not sent: the units have them once they have obeyed */
  shown: readonly ControlItem[]
  /** others that the screen says will do the same */
  also?: readonly string[]
  /** what was asked before many machines get it */
  asked?: Asked
  /** it only switches them on, or off */
  on?: boolean
}

/** The commands that choose a mode. */
export const MODES: readonly string[] = ['runMode', 'modeSetting']

/** Commands that may be sent though nobody has set them, each with those beside which it may be sent. */
const GOES_WITH: Readonly<Record<string, readonly string[]>> = {
  tempSetting: MODES,
  fan7SpeedSetting: ['runMode'],
  lockOn: ['lockOff'],
  lockOff: ['lockOn'],
}

export const sorted = (controls: readonly ControlItem[]) =>
  controls
    .map(({ name, value }) => `${name}=${value}`)
    .sort()
    .join(' ')

/** Just these commands to just these units. */
const exactly = (units: Chosen, controls: readonly ControlItem[]): Meant => ({
  text: `${sorted(controls)} to ${units.count}: ${units.surely.join(' ')}`,
  fits: (nids, told) => sorted(told) === sorted(controls) && !units.wrong(nids),
  shown: controls,
})

/** Reads the screen of somebody who uses the app in this building. */
export function meanings(building: Building, ticks: ReturnType<typeof ticksOf>, { called }: Names) {
  const power = families.get(building.main)!.abilities.acStatus ? 'acStatus' : 'onOff'
  const settings = () => {
    const isHeatPumps =
      /heatpump/i.test(route()!) || !!one('[data-command=modeSetting], [data-command=waterLevelSetting]')
    return shownCommands(families.get(isHeatPumps ? 'commercialHeatPump' : building.main)!)
  }
  /** the page from which that of commands was opened */
  let from: number | undefined
  /** the question before the last command from that page, once it was read */
  let asked: { text: string; here: Asked['here'] } | undefined
  /** what was set by hand on this page, and what was touched at all */
  let byHand = new Set<string>()
  let touched = new Set<string>()
  /** settings that a new mode has brought to its lowest value, though it allows the old one */
  let lost = new Set<string>()
  /** the values that were shown before somebody set others */
  let first = new Map<string, string>()
  /** the last value of each command that was sent from this page */
  let sent = new Map<string, string>()
  let page: number | undefined

  /** the unit that the page in front is about, by its title */
  const alone = () => {
    const title = one('h1')?.textContent
    const { nid = '' } = top()?.query ?? {}
    // whoever has opened its page may not have heard of a new name
    return [...building.units.values()].find(({ name }) => name === title) ?? building.units.get(nid)
  }
  const nameOf = (piece: Piece) =>
    piece.closest('[data-command]')?.getAttribute('data-command') ??
    (piece.matches('.power') ? power : piece.matches('.step') ? 'tempSetting' : '')

  /** The command of a page that shows how units are now: what was set by hand, and what belongs to it. */
  function changes(units: Chosen, shown: readonly Shown[]): Meant {
    const wanted = shown.filter(({ name }) => byHand.has(name))
    const tapped = new Set([...byHand, ...touched])
    const boxes = new Map(shown.map(({ name, inside }) => [name, inside]))
    const allowed = (name?: string): boolean =>
      !!name &&
      !lost.has(name) &&
      (tapped.has(name) || allowed(boxes.get(name)) || (GOES_WITH[name] ?? []).some((other) => tapped.has(other)))
    const now = units.count === 1 ? building.units.get(units.surely[0] ?? '')?.settings : undefined
    // set back to what it was before: it need not be sent
    const isBack = ({ name, value }: Shown) => !sent.has(name) && first.get(name) === value
    /** one unit need not be told again what it was told, also if somebody else has set it since */
    const isTold = ({ name, value }: Shown) => !!now && sent.get(name) === value
    const needed = wanted.filter((one) => now?.[one.name] !== one.value && !isBack(one) && !isTold(one))
    // where heat pumps are shown as on, but one of them is off or on standby, every command switches them on too
    const pumps = /heatpump/i.test(route()!)
    const on = shown.find(({ name, value }) => pumps && name === 'onOff' && value === '1')
    const list = one('details')
    const rests =
      one('.water')?.textContent.includes(t('pages.heatpump-remote-control.control.hotWater.正在待机中')) ||
      (!!list && all('.row', list).some((row) => row.textContent.endsWith(t('page.task.detail.off'))))
    if (rests && on) needed.push(on)
    return {
      text: `${sorted(wanted)} to ${units.count}: ${units.surely.join(' ')}`,
      page,
      shown,
      fits: (nids, told) =>
        !units.wrong(nids) &&
        // else it was sent from another part of the page, before they came to this one
        told.some(({ name }) => shown.some((one) => one.name === name)) &&
        told.every(({ name, value }) => {
          const seen = shown.find((one) => one.name === name)
          return (allowed(name) || (on && seen === on)) && (!seen || String(value) === seen.value)
        }) &&
        needed.every(({ name }) => told.some((one) => one.name === name)),
    }
  }

  /** what a tap on the card of a unit commands */
  function onCard(piece: Piece, card: Piece): Meant | undefined {
    if (piece.className !== 'switch') return undefined
    // on standby: a tap starts it
    const waits = card.textContent.includes(t('pages.heatPump-device.deviceCard.index.待机中'))
    const value = piece.getAttribute('aria-checked') === 'true' && !waits ? '0' : '1'
    return exactly(just(card.dataset.nid!), [{ name: power, value }])
  }
  /** what is commanded by whoever agrees to the question about the chosen units */
  function ofChosen(): Meant | undefined {
    const [title = '', text = ''] = [near('h2')[0], near('p')[0]].map((piece) => piece?.textContent)
    const n = Number(/\d+/.exec(title)?.[0])
    const value = [
      [t('page.device.edit.isClose', { n }), t('lift.airOff', { n })],
      [t('page.device.edit.isOpen', { n }), t('lift.airOn', { n })],
    ].findIndex((titles) => titles.includes(title))
    if (value < 0 || !one('.select-all')) return undefined
    const here = ticks.listed()
    return { ...exactly(ticks.now(n), [{ name: power, value: String(value) }]), asked: { text, here }, on: value === 1 }
  }

  /** nothing is set yet on a page that has just come to the front */
  function isNewPage(): boolean {
    if (page === top()?.id) return false
    byHand = new Set()
    touched = new Set()
    sent = new Map()
    first = new Map()
    lost = new Set()
    page = top()?.id
    return true
  }

  return {
    nameOf,
    settings,

    meaning(piece: Piece): Meant | undefined {
      const card = piece.closest('[data-nid]')
      if (card) return onCard(piece, card)
      if (one('.select-all')) return void (from = top()!.id)
      // for chillers a dialog asks first: `question` reads the command there
      if (!piece.matches('.btn.wide') || building.main === 'chiller') return undefined
      const unit = alone()
      if (unit) return changes(just(unit.nid), settings())
      if (from === undefined) return undefined
      // while it waits, its question was answered already
      if (!asked || !waits()) asked = { text: '', here: ticks.listed() }
      return { ...(one('.dial') ? changes : exactly)(ticks.now(chosen().count, from), settings()), asked }
    },

    /** what is commanded by whoever agrees to a question about chosen units, or about a chiller */
    question(): Meant | undefined {
      const many = ofChosen()
      if (many) return many
      const title = near('h2')[0]?.textContent ?? ''
      if (asked && title.startsWith(t('page.device.edit.selectedNum')))
        asked.text = near('p')
          .map(({ textContent }) => textContent)
          .join('\n')
      const unit = called(title)
      const [named = ''] = t('control.followers', { names: '\n' }).split('\n')
      const [text = '', others = ''] = (near('p')[0]?.textContent ?? '').split(`\n${named}`)
      if (building.main !== 'chiller' || !unit) return undefined
      const also = others.split(', ').flatMap((name) => called(name)?.nid ?? [])
      const told = { tip1: 'w_reset', tip2: 'i_start', tip3: 'i_stop', tip4: 'control_mode' } as const
      for (const [tip, name] of Object.entries(told))
        if (text === t(`page.water.device.control.${tip as keyof typeof told}`))
          return { ...exactly(just(unit.nid), [{ name, value: tip === 'tip4' ? '4' : '1' }]), also }
      const controls = Object.entries(unit.family.abilities).flatMap(([name, { title }]) => {
        const [before = ''] = t('page.water.device.control.otherLabel', { name: title[0], value: '\n' }).split('\n')
        const at = text.indexOf(before)
        return at < 0 ? [] : [{ name, value: String(parseFloat(text.slice(at + before.length))) }]
      })
      return controls.length ? { ...exactly(just(unit.nid), controls), also } : undefined
    },

    /** To be called before a tap, and the function given back after it: what the tap has changed was set by hand. */
    watch(piece: Piece): () => Touch | undefined {
      isNewPage()
      const name = nameOf(piece)
      const before = new Map(settings().map((one) => [one.name, one.value]))
      return () => {
        if (isNewPage()) return undefined
        touched.add(name)
        const after = new Map(settings().map((shown) => [shown.name, shown.value]))
        for (const [one, value] of after) {
          const old = before.get(one)
          if (old === undefined ? one !== name : old === value) continue
          const scale = one !== name && GOES_WITH[one]?.includes(name) ? scaleOf(one) : undefined
          if (scale && old !== undefined && scale.takes(old) && Number(value) === scale.min) {
            lost.add(one)
            continue
          }
          lost.delete(one)
          byHand.add(one)
          if (old !== undefined && !first.has(one)) first.set(one, old)
        }
        return { name, nid: alone()?.nid, before, after }
      }
    },

    /** What a single unit has carried out need not be sent again from its page. If an answer was lost, it may be. */
    forget(told: readonly Command[], lost: boolean) {
      for (const { controls, meant } of told)
        if (meant?.page === page) for (const { name, value } of controls) sent.set(name, String(value))
      // one that has not arrived yet may still change what the unit has
      const unit = byHand.size && !waits() ? alone() : undefined
      if (!unit) return
      const shown = new Map(settings().map(({ name, value }) => [name, value]))
      const last = new Map<string, string>()
      for (const { nids, controls, meant } of told)
        if (meant?.page === page && nids[0] === unit.nid)
          for (const { name, value } of controls) last.set(name, String(value))
      for (const [name, value] of last) {
        if ((shown.get(name) ?? value) !== value || unit.settings[name] !== value) continue
        byHand.delete(name)
        if (lost || !shown.has(name)) touched.add(name)
        else touched.delete(name)
      }
    },
  }
}
