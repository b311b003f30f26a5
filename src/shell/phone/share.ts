import { Share } from '@capacitor/share'

/** Hands a link to the app that the user picks. False when the phone has no way to; a change of mind is none. */
export async function share(card: { title: string; text: string; url: string }): Promise<boolean> {
  const { value } = await Share.canShare()
  if (value) await Share.share(card).catch(() => undefined)
  return value
}
