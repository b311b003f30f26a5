import { Capacitor } from '@capacitor/core'
import { LocalNotifications } from '@capacitor/local-notifications'
import { openSettings } from './settings'

/** Whether the phone lets this app show messages. */
export async function mayNotify(): Promise<boolean> {
  const state = await LocalNotifications.checkPermissions().catch(() => undefined) // a browser may know none
  return state?.display === 'granted'
}

/** Asks the user to allow messages; who has refused is led to the phone's settings. False: a browser that blocks them. */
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
