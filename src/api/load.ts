import { ref, shallowRef } from 'vue'
import { same } from '@/utils/same'
import type { Envelope } from './calls'
import { CallError } from './client'
import { keepFresh } from './fresh'

interface Options {
  /** asked only when the page says so: somebody fills in what it has begun with */
  once?: boolean
}

/**
 * One answer of the cloud and what is known of it, asked for again by itself as `keepFresh` says, once `run` was called.
 * Only the latest question counts. What was answered before stays on screen, unless `about` says that it tells of
 * something else, or the cloud that it is there no longer: then it goes as soon as the new question fails.
 */
export function useLoad<T>(ask: () => Promise<Envelope<T>>, about: () => string = () => '', { once }: Options = {}) {
  const data = shallowRef<T>()
  const busy = ref(false)
  const failed = ref(false)
  /** why there is no use in trying again, in the cloud's words */
  const gone = ref<string>()
  let latest = 0
  let of = ''

  async function look(quiet: boolean) {
    const mine = ++latest
    const now = about()
    if (!quiet) {
      busy.value = true
      failed.value = false
    }
    try {
      const answer = await ask()
      if (mine !== latest) return
      if (!same(data.value, answer.data)) data.value = answer.data
      of = now
      failed.value = false
      gone.value = undefined
    } catch (error) {
      if (!(error instanceof CallError)) throw error
      if (mine !== latest) return
      if (!error.answer) fresh.missed()
      const stays = of === now && !error.gone
      if (!stays) data.value = undefined
      if (!quiet || data.value === undefined) failed.value = true
      gone.value = error.gone ? error.answer?.errorMsg : undefined
    } finally {
      if (mine === latest) busy.value = false
    }
  }
  const fresh = keepFresh(look)
  return { data, busy, failed, gone, run: once ? () => look(false) : () => fresh() }
}
