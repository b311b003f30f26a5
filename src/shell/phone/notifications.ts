import { Capacitor } from '@capacitor/core'
import { LocalNotifications } from '@capacitor/local-notifications'
import { openSettings } from './settings'

/** Whether the phone lets this app show messages. */
export async function mayNotify(): Promise<boolean> {
  // some browsers have no notifications
  const state = await LocalNotifications.checkPermissions().catch(() => undefined)
  return state?.display === 'granted'
}

/** Asks the user to allow messages; after a refusal it opens the phone's settings. False if a browser blocks them. */
export async function askToNotify(): Promise<boolean> {
  const isPhone = Capacitor.isNativePlatform()
  // the settings of a phone have no switch for an app that never asked
  if (!isPhone || (await LocalNotifications.checkPermissions()).display !== 'denied') {
    const { display } = await LocalNotifications.requestPermissions()
    return isPhone || display === 'granted'
  }
  openSettings('messages')
  return true
}
