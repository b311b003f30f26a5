import type { QuickControl } from '@/api/calls/shortcuts'
import { build } from '@/config/build'
import { shortcutPictures } from '@/config/shortcutPictures'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { loading, toast } from '@/shell/notices'
import { canPin, pin } from '@/shell/phone/homeScreen'
import { openSettings } from '@/shell/phone/settings'
import { stored } from '@/shell/storage'
import { iconOf, shortcutName } from './shortcut'

/** Set once the user has been to the phone's settings, where some phones hold the right to make such entries back. */
const mayPin = stored<boolean>('hasShortcutPermission')

/** Puts a shortcut on the home screen of the phone; the entry starts the app with its id. */
export async function toHomeScreen(shortcut: QuickControl) {
  if (!canPin()) return openPage(shortcut)
  if (!mayPin.get()) {
    const answer = await dialogs.confirm({
      content: t('page.shortcut.noShortcutAuth'),
      cancelText: t('common.notNow'),
      confirmText: t('page.phone.settings'),
    })
    if (answer !== 'confirm') return
    mayPin.set(true)
    return openSettings('app')
  }
  const picture = shortcutPictures.findIndex((one) => iconOf(shortcut).endsWith(one)) + 1
  const done = loading(t('page.shortcut.creatting'))
  const asked = await pin(String(shortcut.id), shortcutName(shortcut), `/static/shortcut/${picture}.png`).finally(done)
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
