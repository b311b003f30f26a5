import { hasInjectionContext, inject, onScopeDispose, watch } from 'vue'
import { appEvent } from '@/shell/events'
import { pageKey, usePage } from '@/shell/page'
import { painted } from '@/shell/quiet'
import { lookAtClock, projectDay } from '@/utils/time'
import { CallError, quietly, unanswered } from './client'

/** by then most machines have done what they were told */
const OBEYED = 4000
const RETRY = 5000

const changed = appEvent<number>()
let settled = -Infinity

/**
 * Something was changed from this phone, or may have been: whatever shows it is asked for again. Machines take a moment
 * until they have `obeyed`: then once more.
 */
export function tellChange({ obeyed = false } = {}) {
  if (obeyed) settled = Date.now() + OBEYED
  changed.emit(obeyed ? OBEYED : 0)
}

/**
 * Makes a question to the cloud one that is asked again, quietly, whenever its answer may be true no longer: somebody
 * comes back to the page, from another page, pane or app; something was changed; a new day begins in the project; no
 * answer came, whatever `ask` makes of that. It begins with the first call of the function given back. `useLoad` and
 * `usePagedList` do it by themselves. `missed` says that no answer came to what was asked beside it.
 */
export function keepFresh<R>(
  /** `further` puts its later questions as quietly as the first */
  ask: (again: boolean, further: <T>(ask: () => T) => T) => R,
  /** hears of a change to a single machine by itself */
  { apart = false } = {},
): { (): R; missed(): void } {
  const page = hasInjectionContext() ? inject(pageKey, undefined) : undefined
  let begun = false
  let due = false
  let timer: ReturnType<typeof setTimeout> | undefined
  let asking = 0

  function look(again: boolean): R {
    asking++
    const answer = ask(again, (one) => (again ? quietly(one) : one()))
    const over = () => void asking--
    void Promise.resolve(answer).then(over, over)
    return answer
  }
  async function turn() {
    if (!begun || !page?.shown.value) return // it is due anyway once the page is seen again
    lookAtClock()
    due = true
    await painted() // the page is seen before anything is asked for it
    if (!due || !page.shown.value) return // asked meanwhile
    due = false
    try {
      await quietly(() => look(true))
    } catch (error) {
      if (!(error instanceof CallError)) throw error
    }
  }
  function later(ms: number) {
    clearTimeout(timer)
    timer = setTimeout(turn, ms)
  }
  if (page) {
    lookAtClock() // the first day that it knows is no new one
    watch([page.shown, projectDay], turn)
    changed.on((ms) => (ms ? later(ms) : apart || void turn()))
    unanswered.on(() => void (asking && later(RETRY)))
    // a page opened right after a command sees the machines in the middle of it
    if (settled > Date.now()) later(settled - Date.now())
    onScopeDispose(() => clearTimeout(timer), true)
  }
  const run = () => {
    begun = true
    due = false
    return look(false)
  }
  return Object.assign(run, { missed: () => void (page && later(RETRY)) })
}

/** For a pane, or a page under another one: asks for the first time when it is first seen. */
export function whenFirstShown(load: () => unknown) {
  const { shown } = usePage()
  if (shown.value) return void load()
  const stop = watch(shown, () => {
    stop()
    load()
  })
}
