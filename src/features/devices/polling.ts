import { onScopeDispose, watch } from 'vue'
import { CallError } from '@/api/client'
import { usePage } from '@/shell/page'

/**
 * Asks again and again while the page, or its pane, is in front: the pause begins when the answer is there, so slow
 * answers never pile up. The function it gives asks at once.
 */
export function usePolling(ask: () => Promise<unknown>, pause = 2000) {
  const { shown } = usePage()
  let timer: ReturnType<typeof setTimeout> | undefined
  let latest = 0

  async function turn() {
    clearTimeout(timer)
    if (!shown.value) return
    const mine = ++latest
    try {
      await ask()
    } catch (error) {
      // what was seen last stays, and the next turn tries again
      if (!(error instanceof CallError)) throw error
    } finally {
      if (mine === latest && shown.value) timer = setTimeout(turn, pause)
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
