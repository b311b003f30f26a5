import { expect, test } from 'vitest'
import { html } from './markdown'

test('the cursor stands at the end of what is typed, and nowhere that the text names', () => {
  const drawn = document.createElement('div')
  drawn.innerHTML = html('- one\n- [see](https://a.example "\uE000<img src=x onerror=alert(1)>")', true)
  const cursors = drawn.querySelectorAll('.cursor')
  expect([cursors.length, drawn.textContent?.trim()]).toEqual([1, 'one\nsee|'])
  // older browsers do not escape "<" in attributes, so that our own markup must never get into one
  expect(drawn.querySelector('a')!.title).not.toContain('cursor')
  expect(html('done')).not.toContain('cursor')
})
