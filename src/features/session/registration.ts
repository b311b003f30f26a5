import { api, CallError, quietly } from '@/api/client'
import { build, isDomestic } from '@/config/build'
import { getDESPasswordAndKey, getPasswordByRSA } from '@/utils/password'
import { forgetCodes } from './codes'

interface NewPassword {
  account: string
  code: string
  countryCode?: string
  /** a forgotten password; otherwise a new account */
  reset: boolean
  password: string
}

/** Makes the account, or gives it another password. The code is used up, even if this fails. */
export async function savePassword({ account, code, countryCode = '', reset, password }: NewPassword) {
  const common = { agree: true, verificationCode: code }
  try {
    if (isDomestic) {
      const form = { ...getDESPasswordAndKey(password), ...common, phone: account }
      return await quietly(() => (reset ? api.retrievePassword(form) : api.register(form)))
    } else {
      const form = {
        ...getPasswordByRSA(password, build.RSA_PUBLIC_KEY),
        ...common,
        personalEmail: account,
        countryCode,
      }
      return await quietly(() => (reset ? api.retrievePasswordByEmail(form) : api.registerByEmail(form)))
    }
  } finally {
    forgetCodes(reset ? 'forget' : 'register')
  }
}

/** Whether the account opens with this password, as it does once the password was saved. */
export async function isPassword({ account, password }: Pick<NewPassword, 'account' | 'password'>): Promise<boolean> {
  try {
    if (isDomestic) await api.loginByPhonePwd({ ...getDESPasswordAndKey(password), phone: account })
    else await api.loginByAccount({ ...getPasswordByRSA(password, build.RSA_PUBLIC_KEY), personalEmail: account })
    return true
  } catch (error) {
    if (error instanceof CallError && error.answer) return false
    throw error
  }
}
