import { Capacitor } from '@capacitor/core'
import { LocalNotifications } from '@capacitor/local-notifications'

/** Whether the phone lets this app show messages. */
export async function mayNotify(): Promise<boolean> {
  const state = await LocalNotifications.checkPermissions().catch(() => undefined) // a browser may know none
  return state?.display === 'granted'
}

/** Brings the user to where messages are allowed: the phone's settings, or the browser's question. False: refused there. */
export async function openNotificationSettings(): Promise<boolean> {
  if (!Capacitor.isNativePlatform()) return (await LocalNotifications.requestPermissions()).display === 'granted'
  const { AndroidSettings, IOSSettings, NativeSettings } = await import('capacitor-native-settings')
  await NativeSettings.open({ optionAndroid: AndroidSettings.AppNotification, optionIOS: IOSSettings.App })
  return true
}
