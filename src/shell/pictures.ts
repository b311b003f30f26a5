/*
 * Window-wide listeners note each image that fails and set its `src` again, after a pause or once
 * the phone is online; a load that succeeds forgets it.
 */
import { lineBack } from './phone/network'

const AGAIN = 5000
const TRIES = 3

/** Loads failed pictures again, which no browser does by itself. Until then look.css hides them by `data-broken`. */
export function mendPictures() {
  const broken = new Map<HTMLImageElement, number>()
  function again(picture: HTMLImageElement) {
    if (picture.isConnected) picture.setAttribute('src', picture.getAttribute('src')!)
    else broken.delete(picture)
  }
  // These events do not bubble, so the window hears them only while capturing.
  const heard = (type: 'error' | 'load', act: (picture: HTMLImageElement) => void) =>
    addEventListener(type, ({ target }) => target instanceof HTMLImageElement && act(target), true)
  heard('error', (picture) => {
    const tries = (broken.get(picture) ?? 0) + 1
    broken.set(picture, tries)
    picture.dataset.broken = ''
    // A fourth failure sets no timer, but the picture stays in `broken` for `lineBack`.
    if (tries <= TRIES) setTimeout(() => again(picture), AGAIN)
  })
  heard('load', (picture) => {
    if (broken.delete(picture)) delete picture.dataset.broken
  })
  lineBack.on(() => [...broken.keys()].forEach(again))
}
