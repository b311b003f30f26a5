/*
 * Sends clicks with made-up times and places through the filter and counts those that reach the
 * button.
 */
import { expect, test, vi } from 'vitest'
import { ignoreEchoes } from './echo'
import { layers } from './layers'

test('a double tap does not answer the question that its first half has asked', () => {
  ignoreEchoes()
  const button = document.body.appendChild(document.createElement('button'))
  const heard = vi.fn()
  button.addEventListener('click', heard)
  let now = 1000
  // `later` is the time in ms since the previous event, whether that one was heard or dropped.
  const event = (later: number, x: number, detail = 1) => {
    const click = new MouseEvent('click', { bubbles: true, cancelable: true, clientX: x, clientY: 100, detail })
    return Object.defineProperty(click, 'timeStamp', { value: (now += later) })
  }
  const tap = (later: number, x = 100, detail = 1) => {
    button.dispatchEvent(event(later, x, detail))
    return heard.mock.calls.length
  }
  expect(tap(0)).toBe(1)
  expect(tap(200), 'the same page still listens').toBe(2)
  layers.push({ page: undefined, close() {} })
  expect(tap(200)).toBe(2)
  // A dropped click is not remembered: this one, at 1500, is measured against the tap at 1200, and
  // 300 ms is still too soon.
  expect(tap(100), 'nor does a third one').toBe(2)
  expect(tap(200, 200), 'another place is meant').toBe(3)
  layers.pop()
  expect(tap(100, 200), 'nor what is beneath a question that went away').toBe(3)
  expect(tap(100, 0, 0), 'a key is no finger').toBe(4)
  expect(tap(500, 200)).toBe(5)

  const bin = document.body.appendChild(document.createElement('button'))
  bin.addEventListener('click', () => bin.remove())
  bin.dispatchEvent(event(500, 200))
  // The layers are the same as at the tap before; what drops this click is that the tapped button
  // is no longer in the document.
  expect(tap(200, 200), 'nor does what has taken the place of a button that is gone').toBe(5)
  expect(tap(400, 200)).toBe(6)
})
