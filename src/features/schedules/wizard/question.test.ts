/*
 * Checks that an answer reaches only the page that asked.
 */
import { effectScope } from 'vue'
import { expect, it } from 'vitest'
import { question } from './question'

it('is answered to the page that asked, as long as it is open', () => {
  const colour = question<string, string>('test_colour')
  const heard: string[] = []
  // Each page has its own scope, so stopping one ends its listening alone.
  const pages = ['first', 'second'].map((page) => {
    const scope = effectScope()
    return { scope, ask: scope.run(() => colour.useAsk((answer) => heard.push(`${page}: ${answer}`)))! }
  })
  pages[0]!.ask('sky?')
  const asked = colour.take()!
  expect(asked.ask).toBe('sky?')
  expect(colour.take(), 'each question is taken once').toBeUndefined()
  asked.answer('blue')
  pages[0]!.scope.stop()
  // The asking scope has stopped, so this must reach nobody.
  asked.answer('grey')
  expect(heard).toEqual(['first: blue'])
})
