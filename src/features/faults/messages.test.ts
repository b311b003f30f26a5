/*
 * Checks where a text is cut into pieces by joining them again, with brackets around those that
 * can be tapped.
 */
import { expect, test } from 'vitest'
import { aroundLinks, aroundPhones } from './messages'

const marked = (pieces: readonly { text: string; taps: boolean }[]) =>
  pieces.map(({ text, taps }) => (taps ? `[${text}]` : text)).join('')

// A date matches the phone pattern too and is then ruled out; digits without hyphens never match.
test.each([
  [
    'Call 400-123-4567 or 400-765-4321, then 400-123-4567.',
    'Call [400-123-4567] or [400-765-4321], then [400-123-4567].',
  ],
  ['400-123-4567', '[400-123-4567]'],
  ['It ends on 2026-12-21. Call 4001234567.', 'It ends on 2026-12-21. Call 4001234567.'],
])('phone numbers in "%s"', (text, shown) => {
  expect(marked(aroundPhones(text))).toBe(shown)
})

// A path takes no capitals, so `Tips` falls outside the link, while `#Top` may have one.
test.each([
  ['See https://a.example/b-1?c=2&d=%20#Top, please', 'See [https://a.example/b-1?c=2&d=%20#Top], please'],
  ['http://a.example/Tips and https://b.example', '[http://a.example/]Tips and [https://b.example]'],
  ['https://UPPER.example', 'https://UPPER.example'],
])('links in "%s"', (text, shown) => {
  expect(marked(aroundLinks(text))).toBe(shown)
})
