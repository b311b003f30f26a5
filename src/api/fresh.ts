import { hasInjectionContext, inject, onScopeDispose, watch } from 'vue'
import { appEvent } from '@/shell/events'
import { pageKey, usePage } from '@/shell/page'
import { painted } from '@/shell/quiet'
import { whenMoved } from '@/store/place'
import { lookAtClock, projectDay } from '@/utils/time'
import { CallError, quietly, unanswered } from './client'

/** ms after which machines that were told something are looked at: most have obeyed by the first time, all by the last */
export const LOOKS = [4000, 8000, 16_000, 32_000] as const
const RETRY = 5000

const changed = appEvent<{ machines: boolean }>()
let looks: ReturnType<typeof setTimeout>[] = []

/**
 * Says that this phone has changed something, or may have: pages ask again for what they show. With `obeyed` they
 * follow machines that take a while to do what they were told.
 */
export function tellChange({ obeyed = false } = {}) {
  if (!obeyed) return changed.emit({ machines: false })
  looks.forEach(clearTimeout)
  looks = LOOKS.map((ms) => setTimeout(() => changed.emit({ machines: true }), ms))
}

/**
 * Asks the cloud again, quietly, whenever the last answer may be out of date: somebody comes back to the page from
 * another page, pane or app; something was changed; a new day begins in the project, or the user stands in another one;
 * no answer came. This begins with
 * the first call of the function given back. `useLoad` and `usePagedList` contain it. `missed` has to be called for
 * lost answers that `ask` catches itself.
 */
export function keepFresh<R>(
  /** calls after the first `await` go through `further`, which makes them as quiet as the first */
  ask: (again: boolean, further: <T>(ask: () => T) => T) => R,
  /** the caller listens to changes of single machines itself */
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
    if (!begun || !page?.shown.value) return // it is asked anyway once the page is seen again
    lookAtClock()
    due = true
    await painted() // the page is drawn first
    if (!due || !page.shown.value) return // it was asked meanwhile
    due = false
    try {
      await quietly(() => look(true))
    } catch (error) {
      if (!(error instanceof CallError)) throw error
    }
  }
  function later() {
    clearTimeout(timer)
    timer = setTimeout(turn, RETRY)
  }
  if (page) {
    lookAtClock() // sets `projectDay` before it is watched
    watch([page.shown, projectDay], turn)
    whenMoved(turn)
    changed.on(({ machines }) => void ((machines || !apart) && turn()))
    unanswered.on(() => void (asking && later()))
    onScopeDispose(() => clearTimeout(timer), true)
  }
  const run = () => {
    begun = true
    due = false
    return look(false)
  }
  return Object.assign(run, { missed: () => void (page && later()) })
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
