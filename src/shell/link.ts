import { open } from './stack'

/** For taps in texts from the cloud: opens a web address in a page of the app, and nothing else. True if it did. */
export function followLink(event: MouseEvent): boolean {
  const link = (event.target as Element).closest('a')
  if (!link) return false
  event.preventDefault()
  if (!/^https?:\/\//i.test(link.getAttribute('href') ?? '')) return false
  open('pages/wb-layout/index', { url: link.href, title: link.textContent ?? '' })
  return true
}
