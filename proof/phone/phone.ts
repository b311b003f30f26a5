import type { Dice } from '../dice'
import { Piece, Tap } from './screen'
import { vi } from 'vitest'
import { createApp } from 'vue'
import { CallError } from '@/api/client'
import type { EndpointName } from '@/api/endpoints'
import type { Route } from '@/config/pages'
import { allTexts, switchLang } from '@/locale'
import { openDialogs } from '@/shell/dialogs'
import { ignoreEchoes } from '@/shell/echo'
import { forgetHandovers } from '@/shell/events'
import { loadPagesWith, relaunch, shell, top } from '@/shell/stack'
import ShellHost from '@/shell/ShellHost.vue'
import { session } from '@/store/session'
import { getPermissionList } from '@/utils/permissions'
import { settle } from '../../cloud/building/commands'
import { forgetBuildings } from '../../cloud/building/units'
import { setClock } from '../../cloud/core/clock'
import { answer, findRoute } from '../../cloud/core/serve'
import '../../cloud/main'
import { permissionTree, type Person } from '../../cloud/people'
import type { Site } from '../../cloud/model/machines'
import { projectRow } from '../../cloud/projects'
import type { KindId } from '@/config/kinds'
import { guideSeen as compressorGuideSeen } from '@/kinds/air-compressor/guide'
import { guideSeen as chillerGuideSeen } from '@/kinds/water/guide'

/** The app on a phone whose time passes as fast as the machine can, with the local cloud at the other end of its line. */

const START = Date.parse('2026-12-23T10:00:00Z')
const restOfMacrotask = setImmediate
/** Waits until the app has done all that needs no time, loading the code of pages included. */
export async function settled() {
  seen = undefined
  do await new Promise<void>((resolve) => restOfMacrotask(resolve))
  while (shell.drawn.some(({ state }) => state === 'loading'))
}

export async function pass(milliseconds: number) {
  let over = false
  setTimeout(() => (over = true), milliseconds)
  await settled()
  while (!over) {
    vi.advanceTimersToNextTimer()
    await settled()
  }
}

/** What happens to the calls of the phone, and who hears of them. */
export interface Line {
  /** ms that the question and its answer take, and whether one of them is lost or the cloud refuses */
  does(name: EndpointName): { there: number; back: number; trouble?: 'there' | 'back' | 'refused' }
  /** the phone calls; the function given back is called if no answer comes */
  asked?(name: EndpointName, ask: Record<string, unknown>): (() => void) | undefined
  /** the cloud hears it */
  heard?(name: EndpointName, ask: Record<string, unknown>): void
  /** it has an answer, which may still get lost */
  answered?(
    name: EndpointName,
    ask: Record<string, unknown>,
    answer: { success: boolean; data?: unknown; errorCode?: number | string; errorMsg?: string },
  ): void
}

let line: Line = { does: () => ({ there: 0, back: 0 }) }
let caller: Person
/** calls without an answer yet */
export let unanswered = 0

const rest = (milliseconds: number) =>
  milliseconds ? new Promise((resolve) => setTimeout(resolve, milliseconds)) : undefined

async function ask(url: string, { method = 'GET', headers, body }: RequestInit = {}) {
  const { pathname, searchParams } = new URL(url, location.href)
  const route = findRoute(method, pathname.replace(/^\/(test\/)?api/, ''))
  if (!route) return { ok: false, status: 404, json: async () => ({ success: false }) }
  const name = route.names[0]!
  const { does, asked, heard, answered } = line
  const { there, back, trouble } = does(name)
  const given = body ? (JSON.parse(String(body)) as Record<string, unknown>) : undefined
  const sent = Array.isArray(given) ? (given as never) : { ...Object.fromEntries(searchParams), ...given }
  const lost = asked?.(name, sent)
  unanswered++
  try {
    await rest(there)
    if (trouble === 'there') throw new TypeError('the line is gone')
    settle()
    heard?.(name, sent)
    const { language, 'Project-Type': projectType } = headers as Record<string, string>
    const record =
      trouble === 'refused'
        ? { success: false, errorCode: 400, errorMsg: name.length % 2 ? 'Not now' : '' } // many clouds say no more
        : await answer(route, sent, {
            centre: 'main',
            language: language!.startsWith('zh') ? 'cn' : 'en',
            person: caller,
            session: { token: '', personId: caller.id, centre: 'main' },
            projectType,
          })
    if (trouble !== 'refused') answered?.(name, sent, record as { success: boolean })
    const text = JSON.stringify(record)
    await rest(back)
    if (trouble === 'back') throw new TypeError('the line is gone')
    if (trouble) lost?.()
    return { ok: true, status: 200, json: async () => JSON.parse(text) as unknown }
  } catch (error) {
    lost?.()
    throw error
  } finally {
    unanswered--
  }
}

const files = import.meta.glob<{ default: never }>(['../../src/pages/**/*.vue', '!../../src/pages/**/components/**'])

/** what went wrong in the app */
export const failures: Error[] = []

let ready = false
let main: Piece | undefined
async function switchOn() {
  if (ready) return
  ready = true
  vi.useFakeTimers({
    toFake: ['setTimeout', 'clearTimeout', 'setInterval', 'clearInterval', 'Date', 'performance'],
    now: START,
  })
  vi.stubGlobal('fetch', ask)
  vi.stubGlobal('AbortSignal', { timeout: () => ({ aborted: false, addEventListener: () => undefined }) })
  await switchLang('en')
  await allTexts()
  const routes = Object.entries(files).map(([file, load]) => {
    let page: ReturnType<typeof load> | undefined
    return [file.slice('../../src/'.length, -'.vue'.length), () => (page ??= load())] as const
  })
  loadPagesWith(Object.fromEntries(routes))
  const root = document.createElement('div')
  document.body.appendChild(root)
  ignoreEchoes()
  const app = createApp(ShellHost)
  app.config.warnHandler = () => undefined
  app.config.errorHandler = (error) => {
    if (!(error instanceof CallError)) failures.push(error as Error)
  }
  app.mount(root)
  main = root.querySelector('main') as unknown as Piece
}

/** Closes all pages and dialogs. Calls that were sent go on. */
export function leave() {
  shell.stack.splice(0)
  shell.drawn.splice(0)
  for (const dialog of [...openDialogs]) dialog.answer('closed')
}

/** Begins anew: the same moment, an empty phone, and this person in this project. */
export async function begin(who: Person, site: Site, kind: KindId, route: Route, nid: string | undefined, given: Line) {
  await switchOn()
  leave()
  await pass(130_000) // until nothing of the sequence before is on its way
  vi.clearAllTimers()
  vi.setSystemTime(START)
  setClock(START, 1)
  forgetBuildings()
  localStorage.clear()
  forgetHandovers()
  for (const seen of [chillerGuideSeen, compressorGuideSeen]) seen.set(true) // else their homes lead to the guides
  line = given
  caller = who
  session.setToken('signed in')
  session.setProject(projectRow({ person: who }, site))
  session.setKind(kind)
  session.setPermissions(getPermissionList(permissionTree(who.memberships[0]!.rights)))
  relaunch(route, { nid })
}

let above: Piece | undefined
/** A dialog or sheet above the page. */
export function overlay(): Piece | undefined {
  above ??= document.querySelector('#overlays') as unknown as Piece
  return above.children.findLast(({ className }) => className.startsWith('overlay'))
}
const page = () => main!.querySelector('.frame.front') as unknown as Piece
export const route = () => top()?.route

const isHidden = ({ inert, disabled, style }: Piece) =>
  inert || disabled || style.display === 'none' || style.pointerEvents === 'none'
/** Everything in it that a finger could reach, as it is at this moment. */
function reachable(within: Piece): Piece[] {
  const found: Piece[] = []
  const walk = (piece: Piece) => {
    if (isHidden(piece)) return
    found.push(piece)
    for (let bit = piece.firstChild; bit; bit = bit.nextSibling) if (bit.nodeType === 1) walk(bit as Piece)
  }
  walk(within)
  return found
}
let seen: Piece[] | undefined
/** what is seen of the page in front, also beneath a dialog */
export const all = (selector: string, within?: Piece) =>
  (seen ??= reachable(page())).filter((piece) => piece.matches(selector) && (!within || within.contains(piece)))
export const one = (selector: string) => (seen ??= reachable(page())).find((piece) => piece.matches(selector))
/** what a finger can tap now */
export const near = (selector: string) => reachable(overlay() ?? page()).filter((piece) => piece.matches(selector))

const places = new WeakMap<Piece, number>()
let placed = 0
/**
 * Taps a piece of the screen; with `next`, twice and quickly. The second tap hits what has come into the place of the
 * first, or `next()` if another page or dialog has opened. `again` is told what it hits.
 */
export async function tap(piece: Piece, next?: () => Piece | undefined, again?: (on: Piece) => void) {
  if (!places.has(piece)) places.set(piece, ++placed * 100)
  const touch = (on: Piece) =>
    on.dispatchEvent(
      new Tap('click', {
        isTrusted: true,
        detail: 1,
        clientX: places.get(piece),
        clientY: 0,
        timeStamp: performance.now(),
      }),
    )
  const parent = piece.parentNode!
  const at = parent.children.indexOf(piece)
  const [layer, front] = [overlay(), top()]
  touch(piece)
  await settled()
  if (!next) return
  await pass(80)
  const same = overlay() === layer && top() === front
  const second = !same ? next() : near('*').includes(piece) ? piece : (parent.children[at] ?? parent)
  if (second) {
    again?.(second)
    touch(second)
  }
  await settled()
}

export async function write(field: Piece, text: string) {
  field.value = text
  field.dispatchEvent(new Tap('input'))
  await settled()
}

/** Writes into the field of a search page, and searches. */
export async function type(field: Piece, text: string) {
  await write(field, text)
  await pass(300)
  field.closest('form')!.dispatchEvent(new Tap('submit'))
  await settled()
}

/** Moves the handle of a slider. */
export async function slide(slider: Piece, dice: Dice) {
  const [min, max, step] = ['min', 'max', 'step'].map((name) => Number(slider.getAttribute(name)))
  slider.value = String(min! + step! * dice.below(1 + Math.floor((max! - min!) / step!)))
  slider.dispatchEvent(new Tap('input'))
  slider.dispatchEvent(new Tap('change'))
  await settled()
}

/** Cards stand two in a row, so that `sweep` can move over them. */
Piece.prototype.getBoundingClientRect = function () {
  const at = this.matches('[data-nid]') ? all('[data-nid]').indexOf(this) : 0
  const [left, top] = [(at % 2) * 180, 240 + Math.floor(at / 2) * 50]
  return { left, top, width: 170, height: 45, right: left + 170, bottom: top + 45 }
}
/** A finger that moves sideways over the cards, and on to another one. */
export async function sweep(from: Piece, to: Piece) {
  const at = (piece: Piece, aside = 0) => {
    const { left, top } = piece.getBoundingClientRect()
    return { clientX: left + 20 + aside, clientY: top + 20, isPrimary: true, buttons: 1 }
  }
  from.dispatchEvent(new Tap('pointerdown', at(from)))
  for (const place of [at(from, 100), at(to)]) {
    from.dispatchEvent(new Tap('pointermove', place))
    await pass(20)
  }
  from.dispatchEvent(new Tap('pointerup', at(to)))
  from.dispatchEvent(new Tap('click', { ...at(to), detail: 1, timeStamp: performance.now() }))
  await settled()
}

export async function pull() {
  const touches = (clientY: number) => ({ touches: [{ clientX: 0, clientY }] })
  page().dispatchEvent(new Tap('touchstart', touches(0)))
  page().dispatchEvent(new Tap('touchmove', touches(20)))
  page().dispatchEvent(new Tap('touchmove', touches(400)))
  page().dispatchEvent(new Tap('touchend', touches(0)))
  await settled()
}
