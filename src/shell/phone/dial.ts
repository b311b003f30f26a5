import { Capacitor } from '@capacitor/core'
import { android } from './android'
import { mayUse } from './permission'

/** Calls a number. Android does so at once, if the user has allowed it; elsewhere the phone asks each time. */
export async function dial(text: string): Promise<void> {
  const number = text.replace(/[^\d+]/g, '')
  const dialler = () => void (location.href = `tel:${number}`)
  if (Capacitor.getPlatform() !== 'android') return dialler()
  if (await mayUse('call')) await android.call({ number }).catch(dialler)
}
