import Sortable from 'sortablejs'
import { nextTick, onScopeDispose, watch, type Ref } from 'vue'
import { announce } from '@/shell/notices'

/** ms that a finger rests on a grip before it moves the row: else it only scrolls */
const HOLD = 250

const STEPS: Readonly<Record<string, number>> = { ArrowUp: -1, ArrowDown: 1 }

/**
 * Lets rows be dragged by their `.grip`, or moved by its arrow keys. `moved` gets places among the drawn rows and has to
 * move the record.
 */
export function useDragSort(list: Readonly<Ref<HTMLElement | null>>, moved: (from: number, to: number) => void) {
  let sortable: Sortable | undefined
  const stop = () => {
    sortable?.destroy()
    sortable = undefined
  }
  async function key(event: KeyboardEvent) {
    const step = STEPS[event.key]
    const grip = (event.target as Element).closest('.grip')
    const rows = [...(event.currentTarget as Element).children]
    const from = rows.findIndex((row) => row.contains(grip))
    if (!step || !grip || !rows[from + step]) return
    event.preventDefault()
    moved(from, from + step)
    announce(`${from + step + 1} / ${rows.length}`)
    await nextTick()
    ;(grip as HTMLElement).focus() // its row was taken out and put in again
  }
  watch(
    list,
    (element) => {
      stop()
      if (!element) return
      element.addEventListener('keydown', (event) => void key(event))
      let held = false
      // else the page would be pulled down, too
      element.addEventListener('touchmove', (event) => held && event.cancelable && event.preventDefault(), {
        passive: false,
      })
      sortable = new Sortable(element, {
        handle: '.grip',
        animation: 150,
        forceFallback: true, // a phone's own dragging would begin, too, and end this one
        delay: HOLD,
        delayOnTouchOnly: true,
        touchStartThreshold: 5,
        onChoose: () => void (held = true),
        onUnchoose: () => void (held = false),
        onEnd({ item, from, oldIndex = 0, newIndex = 0 }) {
          if (oldIndex === newIndex) return
          // puts the element back where Vue expects it: Vue moves it once the records have their new order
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

/** A copy of the list with one record at another place. */
export function moveTo<T>(list: readonly T[], from: number, to: number): T[] {
  const next = [...list]
  next.splice(to, 0, ...next.splice(from, 1))
  return next
}
