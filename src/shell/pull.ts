import { onScopeDispose, ref, watch, type Ref } from 'vue'
import { pulse } from './phone/haptics'
import type { PageContext } from './page'

/** How a reload went, for pages that show it. */
export type PullEnd = 'loaded' | 'failed'

const ENOUGH = 70
const LEAST = 600 // ms; a spinner that is gone sooner looks like a fault
const TOLD = 1000

/** a finger, or a mouse whose button is held down */
const finger = (event: TouchEvent | MouseEvent) =>
  'touches' in event ? event.touches[0] : event.buttons === 1 ? event : undefined

/**
 * Pull-down refresh: the page resists the finger, the phone vibrates once it is far enough, and the spinner stays until
 * all is loaded. Where a hook gives a `PullEnd`, that is shown for a moment.
 */
export function usePull(scroller: Readonly<Ref<HTMLElement | null>>, { hooks }: PageContext) {
  const distance = ref(0)
  const refreshing = ref(false)
  const following = ref(false)
  const loaded = ref<PullEnd>()
  let start: { x: number; y: number } | undefined

  function begin(event: TouchEvent | MouseEvent) {
    const touch = finger(event)
    const alone = !('touches' in event) || event.touches.length === 1
    const ready = touch && alone && !refreshing.value && hooks.pull.length && scroller.value!.scrollTop <= 0
    start = ready ? { x: touch.clientX, y: touch.clientY } : undefined
  }
  function move(event: TouchEvent | MouseEvent) {
    if (!start) return
    const touch = finger(event)
    if (!touch) return void end() // the mouse was let go outside
    const down = touch.clientY - start.y
    if (!following.value) {
      if (down < 0 || Math.abs(touch.clientX - start.x) > Math.abs(down) || scroller.value!.scrollTop > 0)
        return void (start = undefined)
      if (down < 8 || event.defaultPrevented) return
      following.value = true
    }
    if (event.cancelable) event.preventDefault()
    const was = distance.value
    distance.value = Math.max(0, 130 * (1 - Math.exp(-(down - 8) / 180)))
    if (was < ENOUGH && distance.value >= ENOUGH) pulse()
  }
  async function end() {
    start = undefined
    if (!following.value) return
    following.value = false
    const far = distance.value >= ENOUGH
    distance.value = 0
    if (!far) return
    refreshing.value = true
    const ends = await Promise.allSettled([
      ...hooks.pull.map((fn) => (fn as () => unknown)()),
      new Promise((done) => setTimeout(done, LEAST)),
    ])
    refreshing.value = false
    const results = ends.map((end) => end.status === 'fulfilled' && end.value)
    loaded.value = results.includes('failed') ? 'failed' : results.includes('loaded') ? 'loaded' : undefined
    setTimeout(() => (loaded.value = undefined), TOLD)
  }

  watch(scroller, (el) => {
    if (!el) return
    el.addEventListener('touchstart', begin, { passive: true })
    el.addEventListener('touchmove', move, { passive: false })
    el.addEventListener('touchend', end)
    el.addEventListener('touchcancel', end)
    el.addEventListener('mousedown', begin)
    el.addEventListener('mousemove', move)
    el.addEventListener('mouseup', end)
  })
  onScopeDispose(() => (start = undefined))
  return { distance, refreshing, following, loaded }
}
