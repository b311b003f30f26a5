import type { Proof } from '@/api/calls/members'
import { CallError, upload } from '@/api/client'
import { t } from '@/locale'
import { toast } from '@/shell/notices'

export const noProof = (): Proof => ({ businessLicense: '', vomContract: '' })
export const hasProof = ({ businessLicense, vomContract }: Proof) => !!(businessLicense || vomContract)

export const PICTURES = ['image/png', 'image/jpeg', 'image/webp']
const MOST = 5_000_000

export interface Picture {
  fileName: string
  fileLink: string
}

/** Sends a picture to the cloud; whatever is wrong with it has been told. */
export async function sendPicture(file: File): Promise<Picture | undefined> {
  if (!PICTURES.includes(file.type)) return void toast(t('page.auth.apply.wrongType'))
  if (file.size > MOST) return void toast(t('page.auth.apply.tooLarge'))
  const form = new FormData()
  form.append('file', file)
  try {
    return (await upload<Picture>('/apps-permission/v1/common/file/upload', form)).data
  } catch (error) {
    if (!(error instanceof CallError)) throw error
    return undefined
  }
}
