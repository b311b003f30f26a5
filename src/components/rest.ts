import { onScopeDispose, shallowRef, watch, type WatchSource } from 'vue'

const REST = 400

/**
 * A style for buttons that change their meaning in place, such as "Next step" to "Done": after the change they take no
 * taps for a moment, so that the second of two quick ones is lost.
 */
export function useRest(change: WatchSource | WatchSource[]) {
  const style = shallowRef<{ pointerEvents: 'none' }>()
  let timer: ReturnType<typeof setTimeout> | undefined
  watch(change, () => {
    clearTimeout(timer)
    style.value = { pointerEvents: 'none' }
    timer = setTimeout(() => (style.value = undefined), REST)
  })
  onScopeDispose(() => clearTimeout(timer))
  return style
}
