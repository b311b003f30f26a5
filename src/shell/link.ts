import { Capacitor } from '@capacitor/core'
import { open } from './stack'

const WEB = /^https?:\/\//i

/**
 * Opens any web page in a page of the app. On an iPhone the browser does so, since there a page inside the app could
 * call the phone as the app itself does. True if the app has opened it.
 */
export function openWeb(url: string, title = '', page: 'common' | 'agreement' = 'common'): boolean {
  const outside = Capacitor.getPlatform() === 'ios' && WEB.test(url)
  if (outside) window.open(url, '_blank')
  else open(page === 'common' ? 'pages/web-view/common' : 'pages/wb-layout/index', { url, title })
  return !outside
}

/** For taps in texts from the cloud: opens a web address, and nothing else. True if the app has opened it. */
export function followLink(event: MouseEvent): boolean {
  const link = (event.target as Element).closest('a')
  if (!link) return false
  event.preventDefault()
  return WEB.test(link.getAttribute('href') ?? '') && openWeb(link.href, link.textContent ?? '', 'agreement')
}
