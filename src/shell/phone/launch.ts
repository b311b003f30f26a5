import { App } from '@capacitor/app'

/**
 * What the app was started with: a shortcut on the phone's home screen, or an address of the app's own scheme, names a
 * quick control. Any web page can open such an address, so only plain numbers count, and whoever reads it asks first.
 */
const readId = (address: string) => /[?&]quickControlId=(\d{1,18})(?:[&#]|$)/.exec(address)?.[1]

let waiting = readId(location.search)
if (waiting) {
  // a reload is no second tap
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

/** It waits until the user has seen what it is, however often the line breaks before. */
export const waitingShortcut = () => waiting
/** Each tap is acted on once; a newer one goes on waiting. */
export function shortcutTaken(id: string) {
  if (waiting === id) waiting = undefined
}
/** A shortcut was tapped while the app was running, or just before. */
export const onShortcut = (fn: () => void) => void heard.add(fn)
