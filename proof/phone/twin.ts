import { markRaw, shallowReactive } from 'vue'
import { shell, top, type OpenPage } from '@/shell/stack'
import { overlay, pass } from './phone'
import type { Piece } from './screen'

/** What can be read in a piece of the screen besides its words. */
const SIGNS = ['aria-checked', 'aria-pressed', 'aria-valuetext', 'aria-disabled', 'data-glyph', 'value']

/** All that a page tells, line by line. */
export function read(page: Piece): string[] {
  const lines: string[] = []
  const walk = (piece: Piece) => {
    // what is hidden from screen readers is decoration, and may move; an alert comes once
    if (piece.style.display === 'none' || piece.matches('[aria-hidden=true], [role=alert]')) return
    const signs = SIGNS.flatMap((name) => piece.getAttribute(name) ?? [])
    if (signs.length) lines.push(`${piece.getAttribute('aria-label') ?? ''} ${signs.join(' ')}`.trim())
    for (const bit of piece.childNodes)
      if (bit.nodeType === 1) walk(bit as Piece)
      else if (bit.textContent.trim()) lines.push(bit.textContent.trim())
  }
  walk(page)
  return lines
}

/** all that the page in front tells */
export const front = () => read(document.querySelector('.frame.front') as unknown as Piece)
/** the same of the dialog or sheet above it, if there is one */
export const uppermost = () => (overlay() ? read(overlay()!) : front())

/** What no page should ever say. A unit behind a word, "Room ℃", has lost its figure. */
const NONSENSE = /undefined|NaN|\bnull\b|\[object|Invalid Date|\p{L}:? *℃/u
export function nonsenseIn(lines: readonly string[]): string | undefined {
  const told = lines.join(' ')
  const at = told.search(NONSENSE)
  return at < 0 ? undefined : told.slice(Math.max(0, at - 30), at + 30)
}

let next = -1
/** How the page in front differs from the same page opened anew; nothing if it does not. */
export async function differenceFromNew(): Promise<string | undefined> {
  const shown = front()
  const { route, query, component } = top()!
  const twin = shallowReactive<OpenPage>({
    id: next--,
    route,
    query,
    isTab: false,
    state: 'ready',
    component: markRaw(component!),
  })
  shell.stack.push(twin)
  shell.drawn.push(twin)
  await pass(3000)
  const anew = front()
  shell.stack.splice(shell.stack.indexOf(twin), 1)
  shell.drawn.splice(shell.drawn.indexOf(twin), 1)
  const [mine, theirs] = [
    [...shown, 'the end'],
    [...anew, 'the end'],
  ]
  const at = theirs.findIndex((line, i) => line !== mine[i])
  const near = (lines: string[]) => lines.slice(Math.max(0, at - 3), at + 5).join(' | ')
  return at < 0
    ? undefined
    : `${route} shows\n  ${near(mine)}\nto somebody who comes back, and to others\n  ${near(theirs)}`
}
