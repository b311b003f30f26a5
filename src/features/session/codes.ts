import { api, CallError } from '@/api/client'
import { usage } from '@/api/usage'
import { isDomestic } from '@/config/build'
import { stored } from '@/shell/storage'

/** What codes are sent for. Each purpose has its own record of when a code was last sent to which account. */
const purposes = {
  login: { purpose: 'SMS_CODE_LOGIN', sent: stored<Record<string, number>>('send_sms_code_info') },
  register: { purpose: 'USER_REGISTER', sent: stored<Record<string, number>>('register_sms_code_info') },
  forget: { purpose: 'RETRIEVE_PASSWORD', sent: stored<Record<string, number>>('forget_passwd_sms_code_info') },
  destory: { purpose: 'USER_LOGOFF', sent: stored<Record<string, number>>('destory_sms_code_info') },
} as const
export type Purpose = keyof typeof purposes

const VALID = 300_000

/** Whether the last code that went to this account can still be used. */
export function isCodeGood(account: string, forWhat: Purpose): boolean {
  const last = purposes[forWhat].sent.get()?.[account]
  return last !== undefined && Date.now() - last <= VALID
}

/** Sends a code unless the last one is still good; tells whether a new one went out. */
export async function requestCode(account: string, forWhat: Purpose, again = false): Promise<boolean> {
  const { purpose, sent } = purposes[forWhat]
  if (!again && isCodeGood(account, forWhat)) return false
  const ask = { purpose, applicationId: 1004 }
  try {
    if (isDomestic && !account.includes('@')) await api.getCheckCode({ ...ask, phone: account })
    else await api.getCheckEmailCode({ ...ask, personalEmail: account })
  } catch (error) {
    countRefusal(account, forWhat, error)
    throw error
  }
  sent.set({ ...sent.get(), [account]: Date.now() })
  return true
}

function countRefusal(account: string, forWhat: Purpose, error: unknown) {
  const { errorCode, errorMsg } = (error instanceof CallError && error.answer) || {}
  if (forWhat === 'login') usage.signInFailed(account, errorCode, errorMsg)
  const event = { forget: 'retrieve_password_fail', destory: 'destory_account_fail' }[forWhat as string]
  if (event) usage.record(event, { error_user: account, error_code: errorCode, error_info: errorMsg })
}

/** Throws if a code is wrong. Not needed for signing in, where the call itself checks it. */
export async function checkCode(account: string, forWhat: Purpose, verificationCode: string): Promise<void> {
  const { purpose } = purposes[forWhat]
  if (isDomestic && !account.includes('@')) await api.checkPhoneCode({ purpose, verificationCode, phone: account })
  else await api.checkEmailCode({ purpose, verificationCode, email: account })
}

/** A code that was used, or refused, is no longer "still good". */
export const forgetCodes = (forWhat: Purpose) => purposes[forWhat].sent.remove()
