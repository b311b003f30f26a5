import { layers } from './layers'
import { top } from './stack'

const SOON = 400
const NEAR = 30

/**
 * The second half of a double tap is not meant for what the first half has brought under the finger, another page, a
 * question or what lay beneath a panel: there it might command machines.
 */
export function ignoreEchoes() {
  let last = { at: -SOON, x: 0, y: 0, on: {} as unknown }
  addEventListener(
    'click',
    (event) => {
      const { timeStamp: at, clientX: x, clientY: y } = event
      if (!event.detail) return // a key
      const on = layers.at(-1) ?? top()
      if (at - last.at < SOON && Math.hypot(x - last.x, y - last.y) < NEAR && on !== last.on) {
        event.preventDefault()
        event.stopPropagation()
      } else last = { at, x, y, on }
    },
    true,
  )
}
