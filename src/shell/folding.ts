import { reducedMotion } from './stack'

interface Place {
  top: number
  height: number
}
/** By element or, where Vue replaces the element of something that looks the same, by its `data-same`. */
type Places = Map<unknown, Place>

const RIGID = 'button, svg, p, h2, h3' // moved as a whole, never animated inside
const TOGETHER = { outlineOffset: ['0px', '1px'] }
const STEPS = [0, 0.1, 0.2, 0.3, 0.4, 0.5, 0.6, 0.7, 0.8, 0.9, 1]

const nameOf = (el: Element) => (el as HTMLElement).dataset.same ?? el
const partsOf = (el: Element) => [...el.children].filter((part) => !(part as HTMLElement).inert)
/** cuts off the lowest `height` px; the 99 px leave room for shadows at the other sides */
const cut = (height: number) => `inset(-99px -99px ${height}px)`

function placesIn(box: HTMLElement): Places {
  const places: Places = new Map()
  const origin = box.getBoundingClientRect().top
  const look = (el: Element) => {
    const { top, height } = el.getBoundingClientRect()
    if (height) places.set(nameOf(el), { top: top - origin, height })
    if (!el.matches(RIGID)) partsOf(el).forEach(look)
  }
  look(box)
  return places
}

/** Moves the parts of `whole` from their old places to the new ones, and uncovers new parts as the others make way. */
function glide(whole: Element, before: Places, now: Places, timing: KeyframeAnimationOptions) {
  const parts = partsOf(whole)
    .flatMap((part) => {
      const is = now.get(nameOf(part))
      return is ? [{ part, is, was: before.get(nameOf(part)) }] : []
    })
    .sort((a, b) => a.is.top - b.is.top)
  const first = parts.find(({ was }) => was)
  // px from the new place back to the old one, of the last part that was there before
  let shift = first ? first.was!.top - first.is.top : 0
  const frame = now.get(nameOf(whole))!
  let end = frame.top // lower edge of that part
  parts.forEach(({ part, is, was }, i) => {
    const grown = was ? is.height - was.height : 0
    const changed = Math.abs(grown) > 1 || part.scrollHeight > part.clientHeight + 1
    if (!was && part.querySelector('[data-same]')) glide(part, before, now, timing)
    else if (was && changed && part.childElementCount && !part.matches(RIGID)) {
      glide(part, before, now, timing)
      const { overflowY, marginBlockEnd } = getComputedStyle(part)
      if (grown > 1) part.animate({ clipPath: [cut(grown), cut(0)], ...TOGETHER }, timing)
      // it shrinks slowly, so that its content is seen until the parts below cover it; the margin keeps those in place
      else if (grown < -1 && overflowY !== 'visible')
        part.animate(
          {
            height: [`${was.height}px`, `${is.height}px`],
            marginBlockEnd: [`calc(${marginBlockEnd} + ${grown}px)`, marginBlockEnd],
          },
          timing,
        )
      shift = was.top + was.height - is.top - is.height
    } else {
      if (was) shift = was.top - is.top
      if (Math.abs(shift) > 1) part.animate({ translate: [`0 ${shift}px`, '0 0'], ...TOGETHER }, timing)
      if (!was) {
        const next = parts.slice(i).find((one) => one.was)
        const [from, to] = [next ? next.was!.top : end + shift, next ? next.is.top : frame.top + frame.height]
        const hidden = STEPS.map((p) => is.top + is.height + shift * (1 - p) - from - (to - from) * p)
        if (hidden[0]! > 1)
          part.animate(
            { clipPath: hidden.map((below) => cut(Math.min(is.height, Math.max(0, below)))), ...TOGETHER },
            timing,
          )
        return
      }
    }
    end = is.top + is.height
  })
}

/** Animates the next change in the card or panel around `part`: its height, and the way of what stands below. */
export function foldNext(part: Element | null) {
  const box = part?.closest<HTMLElement>('.card, .drop, .top')
  if (!box?.animate || reducedMotion()) return
  const before = placesIn(box)
  const grown = () => {
    for (const one of box.getAnimations({ subtree: true })) if (one.id === 'fold') one.cancel()
    box.style.overflow = '' // an earlier animation may still have been running
    const now = placesIn(box)
    const [from, to] = [before.get(box)?.height, now.get(box)?.height]
    if (!from || !to) return
    const timing = { id: 'fold', duration: 240, easing: getComputedStyle(box).getPropertyValue('--ease') }
    glide(box, before, now, timing)
    if (from === to) return
    box.style.overflow = 'clip'
    box.animate({ height: [`${from}px`, `${to}px`] }, timing).onfinish = () => (box.style.overflow = '')
  }
  // the newest observer is called last: after long lists have measured their rows, and before anything is drawn
  requestAnimationFrame(() =>
    new ResizeObserver((_, observer) => {
      observer.disconnect()
      grown()
    }).observe(box),
  )
}

/** Animates the card around whatever a tap opens or closes, but for menus: they float, and are there at once. */
export function foldSoftly() {
  const folds = '[aria-expanded]:not([aria-haspopup]), summary'
  addEventListener('click', ({ target }) => foldNext((target as Element).closest(folds)), true)
}
