import type { QuickControl } from '@/api/calls/shortcuts'
import { build } from '@/config/build'
import { iconOf, shortcutName } from './shortcut'

/** Opens the web page from which the phone puts a shortcut on its home screen; the entry starts the app with its id. */
export function toHomeScreen(shortcut: QuickControl) {
  const address = new URL(build.SHORTCUT_URL, location.href)
  const query = {
    isAddShortcut: 'true',
    icon: iconOf(shortcut),
    quickControlId: String(shortcut.id),
    title: shortcutName(shortcut),
  }
  // a blank as "%20": not every page reads "+"
  address.search = Object.entries(query)
    .map(([name, value]) => `${name}=${encodeURIComponent(value)}`)
    .join('&')
  window.open(address, '_blank', 'noopener')
}
