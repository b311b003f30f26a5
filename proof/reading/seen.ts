import type { ControlItem } from '@/api/calls/control'
import type { Commands } from '@/features/control/spec'
import { commands as fanCoils } from '@/kinds/fengjipanguan/commands'
import { rows as heatPumps } from '@/kinds/heatPump/commands'
import { commands as cars } from '@/kinds/lift/commands'
import { rows as rooms } from '@/kinds/zef/rows'
import { t } from '@/locale'
import type { Family, FamilyId } from '../../cloud/model/machines'
import { all, one } from '../phone/phone'
import type { Piece } from '../phone/screen'

/**
 * Reads the screen as a person does. Of the app it takes only the words of the tiles: with the code that makes commands
 * it would share the faults of that.
 */

const checked = (piece?: Piece) => piece?.getAttribute('aria-checked') === 'true'
const barred = (piece?: Piece) => piece?.getAttribute('aria-disabled') === 'true'
const figure = (piece?: Piece) => String(parseFloat(piece?.textContent ?? ''))

/** Whether a command is on its way, or waits for the end of the one before. */
export const waits = () => one('.btn.wide')?.getAttribute('aria-busy') === 'true'

/** The cards with a tick, how many the page says that there are in all, and how many of them out of sight. */
export function chosen(): { ticked: string[]; drawn: string[]; count: number; away: number } {
  const cards = all('[data-nid]')
  const isTicked = (card: Piece) => checked(card.querySelector('[role=checkbox]') ?? undefined)
  const told = one('[data-chosen]')?.textContent.match(/\d+/g) ?? []
  return {
    drawn: cards.map((card) => card.dataset.nid!),
    ticked: cards.filter(isTicked).map((card) => card.dataset.nid!),
    count: Number(told[0] ?? 0),
    away: Number(told[1] ?? 0),
  }
}

/**
 * What the cards with a tick say of machines that wait, and of others that do as they do. A card may be older than the
 * question, so it has to be true.
 */
export function besides(waits: (nid: string) => boolean): { waiting: number; followers: string[] } {
  const cards = all('[data-nid]').filter((card) => checked(card.querySelector('[role=checkbox]') ?? undefined))
  return {
    waiting: cards.filter(
      ({ textContent, dataset }) =>
        textContent.includes(t('pages.heatPump-device.deviceCard.index.待机中')) && waits(dataset.nid!),
    ).length,
    followers: cards.flatMap((card) =>
      all('.behind', card).flatMap((list) => all('.tag', list).map(({ textContent }) => textContent.trim())),
    ),
  }
}

/** How many units a tick in a tree of groups names: those of its row or, above the rows, of all that are listed. */
export function named(tick: Piece): number {
  const row = tick.closest('.pick')
  const totals = (row ? [row] : all('.pick')).map(({ textContent }) => /\/(\d+)\)/.exec(textContent)?.[1] ?? 1)
  return totals.reduce<number>((sum, total) => sum + Number(total), 0)
}

/** The commands whose tiles may have words of the app. */
const ROWS: Partial<Record<FamilyId, Commands>> = {
  indoor: rooms,
  AC_FCU: fanCoils.commands,
  commercialHeatPump: heatPumps,
  elevator: cars.commands,
}
/** The value behind a word on a tile: the app's word for it, else the one in the machine's own list of values. */
function valueOf(family: Family, name: string, word: string): string {
  const own = Object.entries(ROWS[family.id]?.[name]?.words ?? {}).find(([, key]) => t(key) === word)?.[0]
  const label = family.abilities[name]?.labels?.find(([, en]) => en === word || word === `${en}%`)
  return own || label?.[0] || `"${word}"`
}

/** The scale on which the figure of a command stands. */
export function scaleOf(name: string): { min: number; takes(value: string): boolean } | undefined {
  const dial = name === 'tempSetting' && one('.dial')
  const slider =
    dial || all('input').find((piece) => piece.closest('[data-command]')?.getAttribute('data-command') === name)
  if (!slider) return undefined
  const [min, max] = ['min', 'max'].map((end) => Number(slider.getAttribute(dial ? `aria-value${end}` : end)))
  return { min: min!, takes: (value) => Number(value) >= min! && Number(value) <= max! }
}

export interface Shown extends ControlItem {
  value: string
  /** the command in whose box it stands */
  inside?: string
}
/** Every command that the page in front shows as set and possible. */
export function shownCommands(family: Family): Shown[] {
  const items: Shown[] = []
  const power = one('.power')
  const pressed = power?.getAttribute('aria-pressed')
  // of many units some may be on, others off
  if (power && !barred(power) && pressed !== 'mixed')
    items.push({ name: 'onOff', value: pressed === 'true' ? '1' : '0' })
  const dial = one('.dial')
  // a dial without a figure says nothing
  if (dial && !barred(dial) && /\d/.test(dial.getAttribute('aria-valuetext')!)) {
    const value = dial.getAttribute('aria-valuenow')!
    items.push({ name: 'tempSetting', value: scaleOf('tempSetting')!.takes(value) ? value : 'off its scale' })
  }
  // buttons with an icon for their value, such as "control-runMode2"
  for (const sign of all('[data-glyph]')) {
    const [, name, value] = /^control-(.*\D)(\d+)$/.exec(sign.getAttribute('data-glyph')!) ?? []
    const button = sign.closest('[aria-expanded]')
    if (name && value && button && !barred(button)) items.push({ name, value })
  }
  for (const box of all('[data-command]')) {
    const name = box.getAttribute('data-command')!
    const own = (selector: string) => all(selector, box).filter((piece) => piece.closest('[data-command]') === box)
    const isSet = own('.set')[0]?.querySelector('[role=switch]')
    if (isSet && !checked(isSet)) continue
    const value = valueIn(family, name, own) ?? (isSet ? 'set, and pale' : undefined)
    const inside = box.parentNode!.closest('[data-command]')?.getAttribute('data-command') ?? undefined
    if (value !== undefined) items.push({ name, value, inside })
  }
  return items
}

function valueIn(family: Family, name: string, own: (selector: string) => Piece[]): string | undefined {
  const [locked, open] = own('.seg')[0]?.querySelectorAll('[role=radio]') ?? []
  if (locked?.disabled) return undefined
  if (checked(open)) return '0'
  const lock = own('[role=switch]').find((piece) => !piece.closest('.set'))
  if (lock && !checked(lock)) return '0'
  const tiles = own('.options')[0]
  if (tiles) {
    const tile = tiles.querySelectorAll('.option').find(checked)
    return tile && !barred(tiles) ? valueOf(family, name, tile.textContent.trim()) : undefined
  }
  if (checked(locked) || lock) return '1'
  const steps = own('.step')
  return steps.length && !barred(steps[0]) ? figure(own('.fig')[0]) : undefined
}
