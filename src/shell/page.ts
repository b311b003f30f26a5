import {
  computed,
  hasInjectionContext,
  inject,
  onScopeDispose,
  provide,
  shallowReactive,
  watch,
  type InjectionKey,
  type Ref,
} from 'vue'
import { painted } from './quiet'
import type { Query } from './stack'

type Hooks = 'show' | 'hide' | 'pull' | 'bottom' | 'back' | 'hold' | 'unsaved' | 'scroll'

/** What a page, or a pane of it, knows of itself. */
export interface PageContext {
  readonly route: string
  readonly query: Query
  /** in front, and the app is in use: false below another page and while the phone shows another app */
  readonly shown: Readonly<Ref<boolean>>
  /** in front; stays true while the phone shows another app */
  readonly onTop: Readonly<Ref<boolean>>
  /** the element that scrolls */
  readonly scroller: Readonly<Ref<HTMLElement | undefined>>
  readonly hooks: Readonly<Record<Hooks, ((...args: never[]) => unknown)[]>>
  /** takes the whole width on wide screens */
  wide?: Ref<boolean>
  /** closes this page, even from below another one */
  close(): void
  /** false once it was closed */
  isOpen?(): boolean
  /** what a screen reader calls it */
  name?: Ref<string | undefined>
}

export const pageKey: InjectionKey<PageContext> = Symbol('page')

export const newHooks = (): PageContext['hooks'] => ({
  show: [],
  hide: [],
  pull: shallowReactive([]),
  bottom: [],
  back: [],
  hold: [],
  unsaved: [],
  scroll: [],
})

export const providePage = (context: PageContext) => provide(pageKey, context)

/** The page that a component stands in: its query, and whether it is in front. */
export function usePage(): PageContext {
  const page = inject(pageKey)
  if (!page) throw new Error('usePage() was called outside a page')
  return page
}

/** Gives a function that scrolls the page to its top; outside a page it does nothing. */
export function useTop() {
  const page = hasInjectionContext() ? inject(pageKey, undefined) : undefined
  return () => page?.scroller.value?.scrollTo({ top: 0 })
}

function hook(name: Hooks, fn: (...args: never[]) => unknown) {
  const list = usePage().hooks[name]
  list.push(fn)
  onScopeDispose(() => list.splice(list.indexOf(fn), 1))
}

/**
 * Each time the page comes to the front: after opening, after the page above it closed, after the phone was unlocked. What
 * the cloud tells is asked for again without it, by `keepFresh` and all that is made of it.
 */
export function onPageShow(fn: () => void) {
  const { shown } = usePage()
  if (shown.value) fn()
  // waits until the page is drawn: what `fn` does must not delay that
  watch(shown, (now) => now && void painted().then(() => shown.value && fn()))
}

export function onPageHide(fn: () => void) {
  const { shown } = usePage()
  watch(shown, (now) => !now && fn())
}

/** The user pulls the page down: reload. A spinner turns until the promise ends; a `PullEnd` that it gives is shown. */
export const onPullDown = (fn: () => unknown) => hook('pull', fn)
/** The end of the page comes into view: load more. */
export const onReachBottom = (fn: () => void) => hook('bottom', fn)
/**
 * The page is about to be left by the back key or its arrow. Giving true keeps it open: the step before has been shown,
 * or the group above. What would be lost is asked about without it, by `useUnsaved`.
 */
export const onBack = (fn: () => boolean | Promise<boolean>) => hook('back', fn)
/** ms for which people are kept waiting: a line that takes longer swallows answers */
const PATIENCE = 10_000
/**
 * Nobody can go back while `busy` gives true, unless it takes too long. The function given back tells whether the page
 * was left because of that. Outside a page nothing is held.
 */
export function onHold(busy: () => boolean): () => boolean {
  const page = hasInjectionContext() ? inject(pageKey, undefined) : undefined
  if (!page) return () => false
  let since = 0
  watch(busy, (now) => now && (since = performance.now()), { immediate: true, flush: 'sync' })
  hook('hold', () => busy() && performance.now() - since < PATIENCE)
  return () => page.isOpen?.() === false && performance.now() - since >= PATIENCE
}
/** Whether something on a page is on its way that nobody can go back from. */
export const isHeld = ({ hooks }: PageContext) => hooks.hold.some((fn) => (fn as () => boolean)())
/**
 * While `changed` gives true, nobody leaves the page without being asked, whichever way they go. It may give a question
 * of its own, whose answers are to stay and to quit. Outside a page it does nothing.
 */
export function onUnsaved(changed: () => boolean | string) {
  if (hasInjectionContext() && inject(pageKey, undefined)) hook('unsaved', changed)
}

const written = (value: unknown) =>
  JSON.stringify(value, (_, one: unknown) => (one instanceof Set ? [...one].sort() : one))
/**
 * Guards what somebody fills in on a page: `filled` gives all of it. What is there at first can be left without a
 * question, and so can what is there when `stored` is called: it has been loaded, or saved.
 */
export function useUnsaved(filled: () => unknown) {
  let before = written(filled())
  const changed = () => written(filled()) !== before
  onUnsaved(changed)
  return { changed, stored: () => void (before = written(filled())) }
}
export const onPageScroll = (fn: (top: number) => void) => hook('scroll', fn)

/** Gives a part of a page hooks of its own, which are called only while that part is current. */
export function providePane(current: () => boolean) {
  const page = usePage()
  // what was filled in on one pane is lost with the page, whichever is current
  const { hold, unsaved } = page.hooks
  const hooks = { ...newHooks(), hold, unsaved }
  const shown = computed(() => page.shown.value && current())
  for (const name of ['pull', 'bottom', 'back', 'scroll'] as const) {
    const list = hooks[name]
    const pass = (...args: never[]) =>
      current()
        ? name === 'pull'
          ? Promise.all(list.map((fn) => fn(...args)))
          : list.map((fn) => fn(...args)).find(Boolean)
        : undefined
    if (name === 'pull') {
      // the page can be pulled only while a current pane has something to reload
      watch(
        () => current() && list.length > 0,
        (listens) => {
          const at = page.hooks.pull.indexOf(pass)
          if (listens && at < 0) page.hooks.pull.push(pass)
          if (!listens && at >= 0) page.hooks.pull.splice(at, 1)
        },
        { immediate: true },
      )
      onScopeDispose(() => {
        const at = page.hooks.pull.indexOf(pass)
        if (at >= 0) page.hooks.pull.splice(at, 1)
      })
    } else hook(name, pass)
  }
  providePage({ ...page, hooks, shown })
}
