import { onScopeDispose, watch } from 'vue'
import { CallError, type CallOptions } from './client'
import { newest } from './newest'
import { usePage } from '@/shell/page'

const LIMIT = 15_000

/**
 * Asks again and again while the page, or its pane, is in front. The pause begins when the answer is there, so slow
 * answers never pile up. `ask` has to pass its options on to its calls: so the user is told only once that no answer
 * comes, and a lost call ends after `LIMIT`. `take` gets the answer to the newest question, and `ask` itself writes
 * nothing. If `take` gives false, the asking ends. The function given back asks at once.
 */
export function usePolling<T>(
  ask: (options: CallOptions) => Promise<T>,
  take: (answer: T) => unknown = (answer) => answer,
  pause = 2000,
) {
  const { shown } = usePage()
  let timer: ReturnType<typeof setTimeout> | undefined
  const latest = newest()
  let quiet = false

  async function turn() {
    clearTimeout(timer)
    if (!shown.value) return
    const counts = latest.begin()
    let goesOn = true
    try {
      const answer = await ask({ quiet, limit: LIMIT })
      if (!counts()) return
      goesOn = take(answer) !== false
      quiet = false
    } catch (error) {
      // the last answer stays, and the next turn tries again
      if (!(error instanceof CallError)) throw error
      quiet = true
    } finally {
      if (goesOn && counts() && shown.value) timer = setTimeout(turn, pause)
    }
  }
  function stop() {
    latest.begin()
    clearTimeout(timer)
  }
  watch(shown, (now) => (now ? void turn() : stop()), { immediate: true })
  onScopeDispose(stop)
  return turn
}
