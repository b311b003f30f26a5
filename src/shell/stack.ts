import { markRaw, reactive, shallowReactive, type Component } from 'vue'
import { isTab, tabItems } from '@/config/kinds'
import { isRoute, pages, type Route, type Row } from '@/config/pages'
import { t } from '@/locale'
import { openDialogs } from './dialogs'
import { toast } from './notices'

export type Query = Readonly<Record<string, string | undefined>>
type Given = Readonly<Record<string, string | number | boolean | undefined>>

/** One open page. Pages below the top keep their state and are not drawn. */
export interface OpenPage {
  readonly id: number
  readonly route: Route
  readonly query: Query
  readonly isTab: boolean
  component?: Component
  state: 'loading' | 'ready' | 'failed'
  /** on its way in or out */
  moving?: 'in' | 'out'
}

export const shell = reactive({
  /** the open pages, the one in front last */
  stack: shallowReactive<OpenPage[]>([]),
  /** every page that is still in the document: the stack, tab pages that were left, and pages on their way out */
  drawn: shallowReactive<OpenPage[]>([]),
  tabs: { shown: [] as readonly number[], held: 0, badges: {} as Record<number, string | undefined> },
  inFront: true,
})

export const top = () => shell.stack[shell.stack.length - 1]

type Code = { default: Component }
/** gives the code of a page, at once if it is loaded already */
type Loader = () => Code | Promise<Code>
let loaders: Readonly<Record<string, Loader>> = {}
export const loadPagesWith = (given: Readonly<Record<string, Loader>>) => void (loaders = given)

const loaderOf = (route: Route): Loader | undefined => loaders[route]
const FALLBACK: readonly Route[] = ['pages/user/index', 'pages/test/index']

const SLOW = 360
const OUT = 240
export const reducedMotion = () =>
  typeof matchMedia === 'function' && matchMedia('(prefers-reduced-motion: reduce)').matches

/** "/pages/x/index?a=b" as route and query. */
export function parseAddress(address: string): { route: string; query: Query } {
  const [path = '', query = ''] = address.replace(/^[#/]+/, '').split(/\?(.*)/s)
  return { route: path, query: Object.fromEntries(new URLSearchParams(query)) }
}

export function addressOf({ route, query }: Pick<OpenPage, 'route' | 'query'>): string {
  const pairs = Object.entries(query).filter((pair): pair is [string, string] => pair[1] !== undefined)
  return `/${route}${pairs.length ? `?${new URLSearchParams(pairs)}` : ''}`
}

const before = new Set<(address: string) => void>()
/**
 * Called with the address before every page that is opened, redirected to, relaunched or switched to: not for the first
 * page of all, nor on the way back.
 */
export const beforeNavigation = (fn: (address: string) => void) => void before.add(fn)

let nextId = 1

function make(route: Route, given: Given = {}): OpenPage {
  const query = Object.fromEntries(
    Object.entries(given)
      .filter(([, value]) => value !== undefined)
      .map(([key, value]) => [key, String(value)]),
  )
  const page = shallowReactive<OpenPage>({ id: nextId++, route, query, isTab: isTab(route), state: 'loading' })
  void load(page)
  return page
}

/** Loads the code of a page. `again` is a silent retry: the message about the failure stays until it succeeds. */
export async function load(page: OpenPage, again = false) {
  if (!again) page.state = 'loading'
  try {
    const code = loaderOf(page.route)!()
    page.component = markRaw((code instanceof Promise ? await code : code).default)
    page.state = 'ready'
  } catch (error) {
    if (!again) console.error(error)
    page.state = 'failed'
  }
}

/** Loads the code of a page that will probably be opened next. */
export const fetchAhead = (route: Route) => void Promise.resolve(loaderOf(route)?.()).catch(() => undefined)

/** Whether a route has a page; tells the user if not. */
function hasPage(route: Route): boolean {
  if (loaderOf(route)) return true
  toast(t('common.noFunc'))
  return false
}

function announce(page: OpenPage) {
  for (const fn of before) fn(addressOf(page))
}

function arrive(page: OpenPage) {
  if (reducedMotion()) return
  page.moving = 'in'
  setTimeout(() => page.moving === 'in' && (page.moving = undefined), SLOW)
}

function leave(gone: readonly OpenPage[], animated?: OpenPage) {
  for (const page of gone) if (page !== animated) drop(page)
  if (!animated) return
  if (reducedMotion()) return drop(animated)
  animated.moving = 'out'
  setTimeout(() => drop(animated), OUT)
}

function drop(page: OpenPage) {
  const at = shell.drawn.indexOf(page)
  if (at >= 0) shell.drawn.splice(at, 1)
}

let last = { address: '', at: 0 }
/** The second of two quick taps on the same thing must not open the page twice. */
function isEcho(page: Pick<OpenPage, 'route' | 'query'>): boolean {
  const address = addressOf(page)
  const echo = last.address === address && performance.now() - last.at < 500
  last = { address, at: performance.now() }
  return echo
}

/** Puts a page on top of the one in front. */
export function open(route: Route, query?: Given) {
  if (isTab(route)) return switchTab(route)
  if (!hasPage(route)) return
  const page = make(route, query)
  if (isEcho(page)) return
  announce(page)
  shell.stack.push(page)
  shell.drawn.push(page)
  arrive(page)
}

/** Puts a page in the place of the one in front. */
export function redirect(route: Route, query?: Given) {
  if (isTab(route)) return switchTab(route)
  if (!hasPage(route)) return
  const page = make(route, query)
  announce(page)
  const gone = shell.stack.splice(-1, 1, page)
  shell.drawn.push(page)
  leave(gone)
}

/** Closes every page and opens one. */
export function relaunch(route: Route, query?: Given) {
  const target = loaderOf(route) ? route : FALLBACK.find(loaderOf)
  if (!target) return
  if (target !== route) toast(t('common.noFunc'))
  const page = make(target, target === route ? query : undefined)
  last = { address: '', at: 0 }
  const gone = [...shell.drawn]
  if (gone.length) announce(page)
  shell.stack.splice(0, shell.stack.length, page)
  shell.drawn.push(page)
  leave(gone)
}

/** Shows a tab page as it was left, and closes all pages that are no tabs. */
export function switchTab(route: Route, goesBack = false) {
  if (!hasPage(route)) return
  if (top()?.route === route) return
  const page = shell.drawn.find((one) => one.isTab && one.route === route) ?? make(route)
  if (!goesBack) announce(page)
  const gone = shell.drawn.filter((one) => !one.isTab)
  shell.stack.splice(0, shell.stack.length, page)
  if (!shell.drawn.includes(page)) shell.drawn.push(page)
  leave(gone)
}

/** The home tab, if another tab is in front and it has been open: going back leads there before it leaves the app. */
export function homeBeneath(): OpenPage | undefined {
  const home = tabItems[shell.tabs.shown[0] ?? -1]?.page
  const first = shell.stack[0]
  return first?.isTab && first.route !== home ? shell.drawn.find((page) => page.route === home) : undefined
}

/**
 * Closes the page in front, or the last `steps` pages. The first one stays, but other tabs lead back to the home tab.
 */
export function back(steps = 1) {
  const count = Math.min(steps, shell.stack.length - 1)
  if (count <= 0) {
    const home = homeBeneath()
    if (home) switchTab(home.route, true)
    return
  }
  last = { address: '', at: 0 }
  const gone = shell.stack.splice(-count, count)
  leave(gone, gone[gone.length - 1])
}

/** Closes a page, also one that lies below others. */
export function close(page: OpenPage) {
  if (page === top()) return back()
  const at = shell.stack.indexOf(page)
  if (at > 0) leave(shell.stack.splice(at, 1))
}

/** Opens whatever an address names: from the address bar, a push message, a table of routes. */
export function go(address: string, how: 'open' | 'relaunch' = 'open') {
  const { route, query } = parseAddress(address)
  if (!isRoute(route)) return toast(t('common.noFunc'))
  // a question of the page before must not be answered above another one
  for (const dialog of [...openDialogs]) dialog.answer('closed')
  if (how === 'relaunch') relaunch(route, query)
  else open(route, query)
}

/** The title of a page in `config/pages.ts`. */
export function fixedTitle(route: string): string | undefined {
  const [, , key]: Row = isRoute(route) ? pages[route] : ['', '']
  const title = key && t(key).trim()
  return title === key ? undefined : title // its text has not been loaded yet
}

export const marked = (route: Route, mark: string) => pages[route][0].includes(mark)

/** The tab bar: which items it shows, whether it shows at all, and what is marked on it. */
export const tabs = {
  show(shown: readonly number[]) {
    shell.tabs.shown = [...shown, tabItems.length - 1]
  },
  /** hides the bar until the function given back is called */
  hold(): () => void {
    shell.tabs.held++
    let held = true
    return () => {
      if (held) shell.tabs.held--
      held = false
    }
  },
  badge(index: number, text?: string | number) {
    shell.tabs.badges[index] = text === undefined || text === 0 ? undefined : String(text)
  },
}
