import { vi } from 'vitest'
import type { Route } from '@/config/pages'
import { goBack } from '@/shell/layers'
import { relaunch, top, type OpenPage } from '@/shell/stack'
import { session } from '@/store/session'
import { all, near, one, overlay, pass, route, tap } from '../phone/phone'
import type { Piece } from '../phone/screen'

/** What a form or a sheet is finished with. */
export const end = () => (overlay() ? near('.ok')[0] : all('.btn').findLast((piece) => piece.closest('.foot')))
/** The title of the page or sheet in front. */
export const title = () => (overlay() ? near('h2')[0] : one('h1'))?.textContent.trim() ?? ''

/** whether it answers what is in front, instead of choosing something there */
const isAnswer = (piece: Piece) => !!piece.closest('.sheet-head, .btn-row')
export const wordsOf = (piece: Piece) => (piece.getAttribute('aria-label') ?? piece.textContent).trim()

/** Opens a page, and taps what these words lead to on it. */
export async function openPage(page: Route, query: Record<string, string>, opens: readonly RegExp[] = []) {
  relaunch(page, query)
  await pass(300)
  await vi.dynamicImportSettled()
  await pass(1500)
  for (const words of opens) {
    const button = near('button').find((piece) => words.test(wordsOf(piece)))
    if (button) await tap(button)
    await pass(700)
  }
}
/** the same for all rows of a list */
const lookOf = (piece: Piece | null, up = 3): string =>
  piece ? `${piece.className}<${up ? lookOf(piece.parentNode, up - 1) : ''}` : ''

/** Says no to the question or sheet in front, and gives the button that did it. */
export async function sayNo(): Promise<Piece | undefined> {
  const no = near('.sheet-head')[0]?.children[0] ?? near('.btn.line')[0]
  if (no) await tap(no)
  else void goBack()
  await pass(600)
  return no
}

/** What whoever makes the tour does on the way. */
interface Guest {
  /** comes to a page to which nothing has led */
  come(route: Route): Promise<void>
  /** sees what a tap has changed */
  see(): void | Promise<void>
  /** a tap on these words has brought up a form or sheet in which nothing is touched yet; it may close it */
  begin(words: string): Promise<void>
  /** closes the question or sheet in front without agreeing to it */
  decline(): Promise<void>
}

/** so many rows of a list are tapped, so many things on a page, and so many pages followed one behind the other */
const [ALIKE, TAPS, DEEP] = [12, 80, 6]

/** Taps everything on these pages, and on those to which they lead. */
export async function tour(routes: readonly Route[], { come, see, begin, decline }: Guest) {
  const known = new Set<string>()
  const isNew = (what: string) => !known.has(what) && !!known.add(what)
  const place = () => `${top()!.id} ${title()}`

  async function returnTo(page: OpenPage): Promise<OpenPage> {
    for (let i = 0; i < DEEP && top() !== page; i++) {
      if (overlay()) await decline()
      void goBack()
      await pass(400)
      if (!overlay()) continue
      if (!near('button').length) await pass(1000) // a question that came up by itself
      await tap(near('.btn').at(-1) ?? near('button')[0]!) // what was filled in may be lost
      await pass(400)
    }
    if (top() === page) return page
    relaunch(page.route, page.query)
    await pass(1500)
    return top()!
  }

  async function look(depth: number) {
    let page = top()!
    const project = session.project.value
    const tapped = new Map<string, Set<string>>()
    const likeIt = (piece: Piece) => {
      const look = lookOf(piece)
      if (!tapped.has(look)) tapped.set(look, new Set())
      return tapped.get(look)!
    }
    const isFresh = (piece: Piece) => likeIt(piece).size < ALIKE && !likeIt(piece).has(wordsOf(piece))
    /** a menu closes after each choice */
    let reopen = () => false

    for (let taps = 0; taps < TAPS; taps++) {
      const piece = (overlay() ? near('button').filter((one) => !isAnswer(one)) : all('button')).find(isFresh)
      if (!piece && !overlay()) return
      if (!piece) await decline()
      else {
        const [before, words, alike] = [place(), wordsOf(piece), likeIt(piece)]
        alike.add(words)
        const isChoice = piece.getAttribute('role') === 'menuitem'
        if (piece.hasAttribute('aria-haspopup')) reopen = () => alike.delete(words)
        if (isChoice) reopen()
        await tap(piece)
        await pass(top() === page ? 400 : 1500)
        await see()
        if (end() && place() !== before && isNew(`${route()} ${top()!.query.mode} ${title()}`)) {
          await begin(words)
          if (!isChoice) alike.delete(words) // it is opened again, to look at the rest of it
        } else if (top() !== page && depth < DEEP && isNew(route()!)) await look(depth + 1)
      }
      if (top() !== page) page = await returnTo(page)
      if (session.project.value?.id !== project?.id) session.setProject(project) // another one was chosen
    }
  }

  for (const one of routes)
    if (isNew(one)) {
      await come(one)
      await see()
      await look(0)
    }
}
