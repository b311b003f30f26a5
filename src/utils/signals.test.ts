/*
 * Checks that the joined signal keeps the reason of whichever source aborts first, and is aborted
 * from the start if a source already was.
 */
import { expect, it } from 'vitest'
import { anySignal } from './signals'

it('ends with the first one, for its reason, and at once when one is over already', () => {
  const [left, right] = [new AbortController(), new AbortController()]
  const any = anySignal(left.signal, right.signal)
  expect(any.aborted).toBe(false)
  right.abort('left the page')
  left.abort('too late')
  expect(any.reason).toBe('left the page')
  expect(anySignal(new AbortController().signal, right.signal).reason).toBe('left the page')
})
