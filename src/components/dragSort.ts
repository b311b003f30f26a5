import Sortable from 'sortablejs'
import { onScopeDispose, watch, type Ref } from 'vue'

/**
 * Lets the rows of a list be dragged by their `.grip`. The places are those that the list has drawn; `moved` puts its
 * own records into that order.
 */
export function useDragSort(list: Readonly<Ref<HTMLElement | null>>, moved: (from: number, to: number) => void) {
  let sortable: Sortable | undefined
  const stop = () => {
    sortable?.destroy()
    sortable = undefined
  }
  watch(
    list,
    (element) => {
      stop()
      if (!element) return
      sortable = new Sortable(element, {
        handle: '.grip',
        animation: 150,
        onEnd({ item, from, oldIndex = 0, newIndex = 0 }) {
          if (oldIndex === newIndex) return
          // the row goes back to where the page has drawn it; the new order then moves it for good
          item.remove()
          from.insertBefore(item, from.children[oldIndex] ?? null)
          moved(oldIndex, newIndex)
        },
      })
    },
    { immediate: true, flush: 'post' },
  )
  onScopeDispose(stop)
}

/** The same records, one of them at another place. */
export function moveTo<T>(list: readonly T[], from: number, to: number): T[] {
  const next = [...list]
  next.splice(to, 0, ...next.splice(from, 1))
  return next
}
