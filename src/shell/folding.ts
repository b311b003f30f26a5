import { still } from './stack'

/**
 * What unfolds grows into its place, and shrinks away again: after a tap on whatever opens or closes something, the card
 * around it takes its new height softly.
 */
export function foldSoftly() {
  addEventListener(
    'click',
    ({ target }) => {
      const box = (target as Element).closest('[aria-expanded], summary')?.closest<HTMLElement>('.card, .drop, .top')
      if (!box || still()) return
      const from = box.offsetHeight
      requestAnimationFrame(() => {
        for (const one of box.getAnimations()) if (one.id === 'fold') one.cancel()
        const to = box.offsetHeight
        if (from === to) return
        const style = getComputedStyle(box)
        const grows = box.animate([{ height: `${from}px` }, { height: `${to}px` }], {
          id: 'fold',
          duration: 240,
          easing: style.getPropertyValue('--ease'),
        })
        box.style.overflow = 'clip'
        grows.onfinish = () => (box.style.overflow = '')
      })
    },
    true,
  )
}
