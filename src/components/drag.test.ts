/*
 * Plays a press, a move, a release and a click on a button in a strip, and compares how far the
 * strip scrolled and how often the button was opened.
 */
import { expect, it, vi } from 'vitest'
import { dragSideways } from './drag'

it('moves what is dragged, and takes the end of a drag for no click', async () => {
  const strip = document.createElement('div')
  const card = strip.appendChild(document.createElement('button'))
  const opened = vi.fn()
  card.onclick = opened
  strip.addEventListener('pointerdown', (event) => dragSideways(event, strip))
  const pull = (by: number, pointerType = 'mouse') => {
    // Moving left from 200 to 120 scrolls by 80.
    const at = (clientX: number) => ({ clientX, pointerType, bubbles: true })
    strip.scrollLeft = 0
    card.dispatchEvent(new PointerEvent('pointerdown', at(200)))
    window.dispatchEvent(new PointerEvent('pointermove', at(200 - by)))
    window.dispatchEvent(new PointerEvent('pointerup', at(200 - by)))
    card.click()
    return [strip.scrollLeft, opened.mock.calls.length]
  }
  expect(pull(80)).toEqual([80, 0])
  // The click blocker goes in a timeout; without this wait it would swallow the next click, too.
  await new Promise((done) => setTimeout(done))
  expect(pull(3)).toEqual([0, 1]) // a hand that shakes
  expect(pull(80, 'touch')).toEqual([0, 2]) // the browser scrolls by itself
})
