import { Capacitor } from '@capacitor/core'
import { Haptics, ImpactStyle } from '@capacitor/haptics'

/** A short vibration, where the phone has one. */
export function pulse() {
  const done = Capacitor.getPlatform() === 'ios' ? Haptics.impact({ style: ImpactStyle.Medium }) : vibrate()
  void done.catch(() => undefined)
}
const vibrate = () => Haptics.vibrate({ duration: 150 })
