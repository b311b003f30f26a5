import { ref, shallowRef } from 'vue'
import { same } from '@/utils/same'
import type { Envelope } from './calls'
import { CallError } from './client'
import { keepFresh } from './fresh'
import { newest } from './newest'
import { whenMoved } from '@/store/place'

interface Options<T> {
  /** never asked again by itself: the user edits what was loaded */
  once?: boolean
  /** hears each answer that counts, for what follows from it outside `data`: `ask` itself writes nothing */
  take?(data: T | undefined): void
}

/**
 * One answer of the cloud with its states. Once `run` was called, it is asked for again as `keepFresh` describes; only
 * the latest question counts. If that fails, the last answer stays, unless the cloud says that it is gone or `about`
 * has changed, which names what the answer is about.
 */
export function useLoad<T>(
  ask: () => Promise<Envelope<T>>,
  about: () => string = () => '',
  { once, take }: Options<T> = {},
) {
  const data = shallowRef<T>()
  const busy = ref(false)
  const failed = ref(false)
  /** why there is no use in trying again, in the cloud's words */
  const gone = ref<string>()
  const latest = newest()
  let knownAbout = ''

  async function look(quiet: boolean): Promise<void> {
    const counts = latest.begin()
    const now = about()
    if (!quiet) {
      busy.value = true
      failed.value = false
    }
    try {
      const answer = await ask()
      if (!counts()) return
      if (!same(data.value, answer.data)) data.value = answer.data
      take?.(answer.data)
      knownAbout = now
      failed.value = false
      gone.value = undefined
    } catch (error) {
      if (!(error instanceof CallError)) throw error
      if (!counts()) return
      if (!error.answer) fresh.missed()
      const stays = knownAbout === now && !error.gone
      if (!stays) data.value = undefined
      if (!quiet || data.value === undefined) failed.value = true
      gone.value = error.gone ? error.answer?.errorMsg : undefined
    } finally {
      if (counts()) busy.value = false
    }
  }
  const fresh = keepFresh(look)
  if (once) whenMoved(() => busy.value && look(false)) // its answer does not count any more
  return {
    data,
    busy,
    failed,
    gone,
    run: once ? () => look(false) : () => fresh(),
    /** What somebody has just made of it here. What was asked before is older. */
    put(changed: T) {
      latest.begin()
      busy.value = false
      data.value = changed
    },
  }
}
