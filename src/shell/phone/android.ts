import { registerPlugin, type PermissionState, type PluginListenerHandle } from '@capacitor/core'

/** What can be used only after the user has allowed it. */
export type Guarded = 'call' | 'camera' | 'microphone'
type Allowed = Record<Guarded, PermissionState>
export type SettingsPage = 'app' | 'messages'

/** What an Android phone has and no other plugin brings; its other side is `PhonePlugin.java`. */
interface AndroidPhone {
  pin(entry: { address: string; name: string; picture: string }): Promise<{ asked: boolean }>
  call(who: { number: string }): Promise<void>
  /** `app` is the one that gets it if it is there */
  share(card: { title: string; text: string; picture: string; app: string }): Promise<void>
  paint(ground: { colour: string }): Promise<void>
  openSettings(page: { about: SettingsPage }): Promise<void>
  checkPermissions(): Promise<Allowed>
  requestPermissions(ask: { permissions: Guarded[] }): Promise<Allowed>
  addListener(event: 'darkMode', fn: (phone: { dark: boolean }) => void): Promise<PluginListenerHandle>
}
export const android = registerPlugin<AndroidPhone>('Phone')
