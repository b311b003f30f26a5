/**
 * Words in an empty field that are too long for it are written smaller, down to seven tenths of their size. The style
 * sheet gives a field an animation when such words come into sight, which is heard here.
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
