import { Capacitor } from '@capacitor/core'
import { Share } from '@capacitor/share'
import { android } from './android'

/** The chat that reports are passed on to. Its own cards take a program of its maker; it makes one from the link. */
const CHAT = 'com.tencent.mm'

/** Passes a link on to the chat, or to an app that the user picks. False if there is none, but not if the user cancels. */
export async function share({ title, about, url }: { title: string; about: string; url: string }): Promise<boolean> {
  const text = `${title}\n${about}`
  if (Capacitor.getPlatform() === 'android') {
    await android.share({ title, text: `${text}\n${url}`, picture: '/static/images/guide-logo.png', app: CHAT })
    return true
  }
  const { value } = await Share.canShare()
  if (value) await Share.share({ title, text, url }).catch(() => undefined)
  return value
}
