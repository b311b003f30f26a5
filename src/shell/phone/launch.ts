import { App } from '@capacitor/app'

/**
 * What the app was started with: a shortcut on the phone's home screen, or an address of the app's own scheme, names a
 * quick control. Any web page can open such an address, so only plain numbers count, and whoever reads it asks first.
 */
const readId = (address: string) => /[?&]quickControlId=(\d{1,18})(?:[&#]|$)/.exec(address)?.[1]

let waiting = readId(location.search)
if (waiting) {
  // else a reload would run the shortcut again
  const address = new URL(location.href)
  address.searchParams.delete('quickControlId')
  history.replaceState(history.state, '', address)
}

const heard = new Set<() => void>()
// the container keeps the address that started it until somebody listens, and tells it once
void App.addListener('appUrlOpen', ({ url }) => {
  waiting = readId(url)
  if (waiting) for (const fn of heard) fn()
})

/** The tapped shortcut. It stays until `shortcutTaken`, so that a call that fails can be tried again. */
export const waitingShortcut = () => waiting
/** Ends the wait for this shortcut, but not for another one tapped meanwhile. */
export function shortcutTaken(id: string) {
  if (waiting === id) waiting = undefined
}
/** A shortcut was tapped while the app was running, or just before. */
export const onShortcut = (fn: () => void) => void heard.add(fn)
/** Closes the app, which only Android lets it do. */
export const quitApp = () => App.exitApp()
