import { Capacitor } from '@capacitor/core'
import { android, type SettingsPage } from './android'

/** Opens the phone's settings of this app. Android has a page for messages alone, iPhones have one for everything. */
export function openSettings(about: SettingsPage) {
  if (Capacitor.getPlatform() === 'android') void android.openSettings({ about })
  else location.href = 'app-settings:'
}
