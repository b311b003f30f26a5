import { Share } from '@capacitor/share'

/** Shares a link through an app that the user picks. False if the phone cannot share, but not if the user cancels. */
export async function share(card: { title: string; text: string; url: string }): Promise<boolean> {
  const { value } = await Share.canShare()
  if (value) await Share.share(card).catch(() => undefined)
  return value
}
