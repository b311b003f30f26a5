import { layers } from './layers'
import { top } from './stack'

const SOON = 400
const NEAR = 30

const TAPPED = 'button, a, label, input, [role]'

/**
 * Drops the second tap of a double tap if the first has opened or closed a page, a dialog or a panel, or has moved or
 * removed what was tapped: it would hit what is now under the finger, perhaps a button that commands machines.
 */
export function ignoreEchoes() {
  let last = { at: -SOON, x: 0, y: 0, on: {} as unknown, isGone: () => false }
  addEventListener(
    'click',
    (event) => {
      const { timeStamp: at, clientX: x, clientY: y } = event
      if (!event.detail) return // the keyboard
      const on = layers.at(-1) ?? top()
      if (at - last.at < SOON && Math.hypot(x - last.x, y - last.y) < NEAR && (on !== last.on || last.isGone())) {
        event.preventDefault()
        event.stopPropagation()
      } else last = { at, x, y, on, isGone: watched((event.target as Element).closest(TAPPED)) }
    },
    true,
  )
}

function watched(tapped: Element | null) {
  const was = tapped?.getBoundingClientRect()
  return () => {
    if (!tapped || !was) return false
    const is = tapped.getBoundingClientRect()
    return !tapped.isConnected || Math.hypot(is.x - was.x, is.y - was.y) > NEAR
  }
}
