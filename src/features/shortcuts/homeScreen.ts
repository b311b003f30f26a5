import type { QuickControl } from '@/api/calls/shortcuts'
import { build } from '@/config/build'
import { shortcutPictures } from '@/config/shortcutPictures'
import { t } from '@/locale'
import { toast } from '@/shell/notices'
import { canPin, pin } from '@/shell/phone/homeScreen'
import { iconOf, shortcutName } from './shortcut'

/** Puts a shortcut on the home screen of the phone; the entry starts the app with its id. */
export async function toHomeScreen(shortcut: QuickControl) {
  if (!canPin()) return openPage(shortcut)
  const picture = shortcutPictures.findIndex((one) => iconOf(shortcut).endsWith(one)) + 1
  const asked = await pin(String(shortcut.id), shortcutName(shortcut), `/static/shortcut/${picture}.png`)
  if (!asked) toast(t('page.phone.noHomeScreen'))
}

/** Where the app itself cannot do it: opens a web page from which the phone's browser can. */
function openPage(shortcut: QuickControl) {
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
