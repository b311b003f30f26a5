import { onScopeDispose, shallowRef, watch, type WatchSource } from 'vue'
import { usePage } from '@/shell/page'
import { painted } from '@/shell/quiet'

const REST = 400

/**
 * A style for buttons that change their meaning in place, such as "Next step" to "Done": after the change they take no
 * taps for a moment, so that the second of two quick ones is lost. The focus goes to the top of the page: whoever listens
 * hears that another part of the form is there.
 */
export function useRest(change: WatchSource | WatchSource[]) {
  const { scroller } = usePage()
  const style = shallowRef<{ pointerEvents: 'none' }>()
  let timer: ReturnType<typeof setTimeout> | undefined
  watch(change, () => {
    clearTimeout(timer)
    style.value = { pointerEvents: 'none' }
    timer = setTimeout(() => (style.value = undefined), REST)
    void painted().then(() => scroller.value?.focus({ preventScroll: true }))
  })
  onScopeDispose(() => clearTimeout(timer))
  return style
}
