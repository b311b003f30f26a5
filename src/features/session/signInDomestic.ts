import { api } from '@/api/client'
import { demoSession } from '@/features/account/keys'
import { t } from '@/locale'
import { toast } from '@/shell/notices'
import { relaunch } from '@/shell/stack'
import { session } from '@/store/session'
import { getDESPasswordAndKey } from '@/utils/password'
import { account, failed, signedIn } from './signIn'

/** By mobile number and password. */
export async function signInDomestic(phone: string, password: string): Promise<void> {
  try {
    const { data } = await api.loginByPhonePwd({ ...getDESPasswordAndKey(password), phone })
    session.setToken(data!)
    account.set(phone)
  } catch (error) {
    return failed(phone, error)
  }
  await signedIn()
}

/** The demonstration has an account of its own, which the cloud names. */
export async function signInToDemo(): Promise<void> {
  const { data } = await api.getDemoUser()
  const phone = data?.['biz.ignore.demo.account']
  const password = data?.['biz.ignore.demo.password']
  if (!phone || !password) return toast(t('page.login.noDemo'))
  try {
    session.setToken((await api.loginByPhonePwd({ ...getDESPasswordAndKey(password), phone })).data!)
  } catch (error) {
    return failed(phone, error)
  }
  demoSession.set(true)
  relaunch('pages/virtualGuide/step1')
}
