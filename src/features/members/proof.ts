/*
 * Keeps the two texts of a proof and uploads the pictures for it. `sendPicture` passes the chosen
 * file through `fitting` first, so type and size are checked on the result and not on the
 * original.
 */
import type { Proof } from '@/api/calls/members'
import { CallError, upload } from '@/api/client'
import { t } from '@/locale'
import { toast } from '@/shell/notices'
import { fitting, MOST_BYTES, PICTURES } from '@/shell/phone/picture'

export const noProof = (): Proof => ({ businessLicense: '', vomContract: '' })
/**
 * One of the two is enough.
 */
export const hasProof = ({ businessLicense, vomContract }: Proof) => !!(businessLicense || vomContract)

export interface Picture {
  fileName: string
  fileLink: string
}

/** Uploads a picture. Returns nothing if that fails; the user has been told why. */
export async function sendPicture(chosen: File): Promise<Picture | undefined> {
  const file = await fitting(chosen)
  if (!PICTURES.includes(file.type)) return void toast(t('page.auth.apply.wrongType'))
  if (file.size > MOST_BYTES) return void toast(t('page.auth.apply.tooLarge'))
  const form = new FormData()
  form.append('file', file)
  try {
    return (await upload<Picture>('/apps-permission/v1/common/file/upload', form)).data
  } catch (error) {
    // Only a failed call ends in undefined; any other error goes on to the caller.
    if (!(error instanceof CallError)) throw error
    return undefined
  }
}
