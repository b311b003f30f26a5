import { api } from '@/api/client'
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

/** Makes the account, or gives it another password. An answer uses the code up, whatever it says. */
export async function savePassword({ account, code, countryCode = '', reset, password }: NewPassword): Promise<void> {
  const common = { agree: true, verificationCode: code }
  try {
    if (isDomestic) {
      const form = { ...getDESPasswordAndKey(password), ...common, phone: account }
      await (reset ? api.retrievePassword(form) : api.register(form))
    } else {
      const form = {
        ...getPasswordByRSA(password, build.RSA_PUBLIC_KEY),
        ...common,
        personalEmail: account,
        countryCode,
      }
      await (reset ? api.retrievePasswordByEmail(form) : api.registerByEmail(form))
    }
  } finally {
    forgetCodes(reset ? 'forget' : 'register')
  }
}
