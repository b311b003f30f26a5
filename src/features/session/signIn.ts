import { api, CallError, type CallOptions } from '@/api/client'
import { usage } from '@/api/usage'
import { build } from '@/config/build'
import { otherCentre } from '@/features/account/centres'
import { centreSessions, demoSession } from '@/features/account/keys'
import { t } from '@/locale'
import { toast } from '@/shell/notices'
import { stored, type Stored } from '@/shell/storage'
import { restart } from '@/shell/start'
import { serviceCentre, type Centre } from '@/store/keys'
import { session } from '@/store/session'
import { getPasswordByRSA } from '@/utils/password'

/** the phone number or e-mail address of the last sign-in */
export const account = stored<string>('user_account')

interface Opened {
  token: string
  /** the phone number or e-mail address of whoever has one */
  account?: string
  /** overseas: their sessions at the service centres */
  centres?: Partial<Record<Centre, string>>
  /** they only look around */
  demo?: boolean
}
function put<T>(record: Stored<T>, value: T | undefined) {
  if (value === undefined) record.remove()
  else record.set(value)
}
/** Every way to sign in ends here. What it does not name belonged to whoever used the app before. */
export function openSession({ token, account: who, centres = {}, demo }: Opened) {
  put(account, who)
  put(centreSessions.en, centres.en)
  put(centreSessions.eu, centres.eu)
  put(demoSession, demo)
  session.setToken(token) // eslint-disable-line no-restricted-syntax -- here it belongs
}

/** Records and greets whoever has signed in. */
export async function greet() {
  // if no answer comes, the landing page asks again and offers to retry
  const user = await api.getUserInfo().then(
    ({ data }) => data,
    () => undefined,
  )
  if (user) usage.signedIn(user)
  toast(t('page.login.success'))
}

/** tells the landing page that the terms were accepted just now */
const AGREED = { agreed: '1' }
/** What follows the sign-in of somebody who has agreed to the terms. */
export async function signedIn() {
  await greet()
  restart(AGREED)
}

export function failed(who: string, error: unknown) {
  const answer = error instanceof CallError ? error.answer : undefined
  usage.signInFailed(who, answer?.errorCode, answer?.errorMsg)
}

/** Chooses the service centre of an overseas user by the region of the phone, once. */
export async function findCentre(): Promise<void> {
  if (serviceCentre.get()) return
  const region = (await api.getIPRegion().catch(() => undefined))?.data?.regionCode
  if (region && region !== 'international' && !serviceCentre.get()) serviceCentre.set(region === 'us' ? 'en' : 'eu')
}

const byPassword = (who: string, password: string, options?: CallOptions) =>
  api.loginByAccount(
    {
      ...getPasswordByRSA(password, build.RSA_PUBLIC_KEY),
      ...(who.includes('@') ? { personalEmail: who } : { phone: who }),
    },
    options,
  )

/** A lost answer is asked for once more, and is never taken for "no": only a refusal is. */
async function heard<T>(ask: (options?: CallOptions) => Promise<T>): Promise<T | undefined> {
  const refused = (error: unknown) => {
    if (error instanceof CallError && error.answer) return undefined
    throw error
  }
  return ask({ quiet: true })
    .catch(refused)
    .catch(() => ask().catch(refused))
}
const hasProjects = async (token: string) => {
  const headers = { 'Sso-Session': token }
  return !!(await heard((options) => api.checkUserHasProject(undefined, { ...options, headers })))?.data
}

/**
 * Overseas: signs in at both service centres and stays at the first, unless only the second has projects. A second
 * centre that refuses changes nothing; while nobody knows which of them serves the user, they are not signed in.
 */
export async function signInOverseas(who: string, password: string): Promise<void> {
  const first: Centre = serviceCentre.get() ?? 'en'
  const second = otherCentre(first)
  serviceCentre.set(first)
  try {
    const token = (await byPassword(who, password)).data!
    const here = await hasProjects(token)
    serviceCentre.set(second)
    const there = await heard((options) => byPassword(who, password, { ...options, passRefused: true })).catch(
      (error: unknown) => {
        if (!here) throw error
      },
    )
    const other = there?.success ? there.data : undefined
    if (other && !here && (await hasProjects(other))) {
      openSession({ token: other, account: who, centres: { [second]: other } })
    } else {
      serviceCentre.set(first)
      openSession({ token, account: who, centres: { [first]: token, [second]: other } })
    }
  } catch (error) {
    serviceCentre.set(first)
    return failed(who, error)
  }
  await signedIn()
}

export async function signInByCode(phone: string, verificationCode: string): Promise<boolean> {
  try {
    const { data } = await api.login({ phone, verificationCode })
    openSession({ token: data!, account: phone })
  } catch (error) {
    failed(phone, error)
    return false
  }
  await signedIn()
  return true
}

/** Overseas: lets somebody look around without an account, whatever they have `typed` and ticked. */
export async function signInAsVisitor(typed = '', agreed = false): Promise<void> {
  try {
    const { data } = await api.visitorLogin()
    openSession({ token: data!.ssoSession, demo: true })
  } catch (error) {
    return failed(typed, error)
  }
  await greet()
  restart(agreed ? AGREED : undefined)
}
