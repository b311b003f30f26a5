import { open } from './stack'

/** For taps on texts from outside: a web address opens in a page of the app, anything else does nothing. True when it opened. */
export function followLink(event: MouseEvent): boolean {
  const link = (event.target as Element).closest('a')
  if (!link) return false
  event.preventDefault()
  if (!/^https?:\/\//i.test(link.getAttribute('href') ?? '')) return false
  open('pages/wb-layout/index', { url: link.href, title: link.textContent ?? '' })
  return true
}
