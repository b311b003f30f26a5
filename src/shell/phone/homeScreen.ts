import { Capacitor } from '@capacitor/core'
import { manifest } from '@/config/build'
import { android } from './android'

/** Only Android lets an app put something on the home screen; elsewhere a web page says how the user does it. */
export const canPin = () => Capacitor.getPlatform() === 'android'

/** Asks the phone for an entry that starts a quick control. False when its home screen takes none. */
export async function pin(quickControlId: string, name: string, picture: string): Promise<boolean> {
  const address = `${manifest.scheme}://run?quickControlId=${quickControlId}`
  return (await android.pin({ address, name, picture })).asked
}
