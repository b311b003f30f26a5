import { Capacitor } from '@capacitor/core'
import { android, type SettingsPage } from './android'

/** Opens the phone's settings where they are about this app; iPhones have one page for all of it. */
export function openSettings(about: SettingsPage) {
  if (Capacitor.getPlatform() === 'android') void android.openSettings({ about })
  else location.href = 'app-settings:'
}
