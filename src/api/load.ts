import { ref, shallowRef } from 'vue'
import type { Envelope } from './calls'
import { CallError } from './client'

/**
 * One answer of the cloud and what is known of it. Only the latest question counts. What was answered before stays on
 * screen, unless `about` says that it tells of something else: then it goes as soon as the new question fails.
 */
export function useLoad<T>(ask: () => Promise<Envelope<T>>, about: () => string = () => '') {
  const data = shallowRef<T>()
  const busy = ref(false)
  const failed = ref(false)
  let latest = 0
  let of = ''

  async function run() {
    const mine = ++latest
    const now = about()
    busy.value = true
    failed.value = false
    try {
      const answer = await ask()
      if (mine !== latest) return
      data.value = answer.data
      of = now
    } catch (error) {
      if (!(error instanceof CallError)) throw error
      if (mine !== latest) return
      failed.value = true
      if (of !== now) data.value = undefined
    } finally {
      if (mine === latest) busy.value = false
    }
  }
  return { data, busy, failed, run }
}
