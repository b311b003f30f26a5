/*
 * Both ways of signing in turn the password into the fields that the cloud takes, send them with
 * the phone number, and give the token from the answer to `openSession`. They differ in where the
 * credentials come from and in what follows a session that is open.
 */
import { api } from '@/api/client'
import { t } from '@/locale'
import { toast } from '@/shell/notices'
import { relaunch } from '@/shell/stack'
import { getDESPasswordAndKey } from '@/utils/password'
import { failed, greet, openSession, signedIn } from './signIn'

/** By mobile number and password. */
export async function signInDomestic(phone: string, password: string): Promise<void> {
  try {
    const { data } = await api.loginByPhonePwd({ ...getDESPasswordAndKey(password), phone })
    openSession({ token: data!, account: phone })
  } catch (error) {
    return failed(phone, error)
  }
  // Stands after the try, so that an error in here goes to the caller and is not reported through
  // `failed`.
  await signedIn()
}

/** The demonstration has an account of its own, which the cloud names. */
export async function signInToDemo(): Promise<void> {
  const { data } = await api.getDemoUser()
  const phone = data?.['biz.ignore.demo.account']
  const password = data?.['biz.ignore.demo.password']
  if (!phone || !password) return toast(t('page.login.noDemo'))
  try {
    const { data: token } = await api.loginByPhonePwd({ ...getDESPasswordAndKey(password), phone })
    openSession({ token: token!, demo: true })
  } catch (error) {
    return failed(phone, error)
  }
  await greet()
  relaunch('pages/virtualGuide/step1')
}
