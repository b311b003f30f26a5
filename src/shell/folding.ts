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
        box.style.overflow = '' // a second tap may have come before the first had ended
        if (box.offsetHeight === from) return
        Object.assign(box.style, { height: `${from}px`, overflow: 'clip' })
        // new rows of a long list know their height one frame later
        requestAnimationFrame(() => {
          box.style.height = ''
          const grows = box.animate([{ height: `${from}px` }, { height: `${box.offsetHeight}px` }], {
            id: 'fold',
            duration: 240,
            easing: getComputedStyle(box).getPropertyValue('--ease'),
          })
          grows.onfinish = () => (box.style.overflow = '')
        })
      })
    },
    true,
  )
}
