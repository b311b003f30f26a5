/**
 * Writes placeholders that are too long for their field smaller, down to 70 %. look.css gives a field the animation
 * `hint` whenever its placeholder appears, which is the signal here.
 */
export function fitHints() {
  const pen = document.createElement('canvas').getContext('2d')
  addEventListener('animationstart', ({ animationName, target }) => {
    if (!pen || animationName !== 'hint' || !(target instanceof HTMLInputElement)) return
    target.style.removeProperty('--hint')
    const { fontSize, fontFamily } = getComputedStyle(target, '::placeholder')
    pen.font = `${fontSize} ${fontFamily}`
    const part = (target.clientWidth - 2) / pen.measureText(target.placeholder).width
    if (part < 1) target.style.setProperty('--hint', String(Math.max(0.7, part)))
  })
}
