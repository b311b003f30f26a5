/** Lets a mouse drag what a finger can swipe sideways. The click at the end of a drag is dropped. */
export function dragSideways(event: PointerEvent, el: HTMLElement) {
  if (event.pointerType !== 'mouse' || (event.target as Element).closest('input, textarea')) return
  const [from, at] = [event.clientX, el.scrollLeft]
  const stop = (click: Event) => {
    click.stopPropagation()
    click.preventDefault()
  }
  const move = (next: PointerEvent) => {
    if (Math.abs(next.clientX - from) > 6) el.classList.add('dragged')
    if (el.classList.contains('dragged')) el.scrollLeft = at + from - next.clientX
  }
  const end = () => {
    removeEventListener('pointermove', move)
    if (!el.classList.contains('dragged')) return
    el.classList.remove('dragged')
    el.addEventListener('click', stop, true)
    setTimeout(() => el.removeEventListener('click', stop, true))
  }
  addEventListener('pointermove', move)
  addEventListener('pointerup', end, { once: true })
}
