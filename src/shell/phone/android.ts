import { registerPlugin, type PermissionState } from '@capacitor/core'

/** What can be used only after the user has allowed it. */
export type Guarded = 'camera' | 'microphone'
type Allowed = Record<Guarded, PermissionState>

/** What an Android phone has and no other plugin brings; its other side is `PhonePlugin.java`. */
interface AndroidPhone {
  pin(entry: { address: string; name: string; picture: string }): Promise<{ asked: boolean }>
  paint(bars: { colour: string; dark: boolean }): Promise<void>
  checkPermissions(): Promise<Allowed>
  requestPermissions(ask: { permissions: Guarded[] }): Promise<Allowed>
}
export const android = registerPlugin<AndroidPhone>('Phone')
