import { onScopeDispose, watch } from 'vue'
import { CallError, type CallOptions } from './client'
import { usePage } from '@/shell/page'

const LIMIT = 15_000

/**
 * Asks again and again while the page, or its pane, is in front. The pause begins when the answer is there, so slow
 * answers never pile up. `ask` has to pass its options on to its calls: so the user is told only once that no answer
 * comes, and a lost call ends after `LIMIT`. If it gives false, the asking ends. The function given back asks at once.
 */
export function usePolling(ask: (options: CallOptions) => Promise<unknown>, pause = 2000) {
  const { shown } = usePage()
  let timer: ReturnType<typeof setTimeout> | undefined
  let latest = 0
  let quiet = false

  async function turn() {
    clearTimeout(timer)
    if (!shown.value) return
    const mine = ++latest
    let goesOn = true
    try {
      goesOn = (await ask({ quiet, limit: LIMIT })) !== false
      quiet = false
    } catch (error) {
      // the last answer stays, and the next turn tries again
      if (!(error instanceof CallError)) throw error
      quiet = true
    } finally {
      if (goesOn && mine === latest && shown.value) timer = setTimeout(turn, pause)
    }
  }
  function stop() {
    latest++
    clearTimeout(timer)
  }
  watch(shown, (now) => (now ? void turn() : stop()), { immediate: true })
  onScopeDispose(stop)
  return turn
}
