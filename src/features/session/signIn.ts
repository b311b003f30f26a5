import { api, CallError, type CallOptions } from '@/api/client'
import { usage } from '@/api/usage'
import { build } from '@/config/build'
import { otherCentre } from '@/features/account/centres'
import { centreSessions, demoSession } from '@/features/account/keys'
import { t } from '@/locale'
import { toast } from '@/shell/notices'
import { stored } from '@/shell/storage'
import { restart } from '@/shell/start'
import { serviceCentre, sessionToken, type Centre } from '@/store/keys'
import { session } from '@/store/session'
import { getPasswordByRSA } from '@/utils/password'

/** the phone number or e-mail address of the last sign-in */
export const account = stored<string>('user_account')

/** What follows every successful sign-in. */
export async function signedIn() {
  // if no answer comes, the landing page asks again and offers to retry
  const user = await api.getUserInfo().then(
    ({ data }) => data,
    () => undefined,
  )
  if (user) usage.signedIn(user)
  toast(t('page.login.success'))
  restart({ agreed: '1' })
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

const openSession = (who: string, password: string, options?: CallOptions) =>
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
const hasProjects = async () => !!(await heard((options) => api.checkUserHasProject(undefined, options)))?.data

/**
 * Overseas: signs in at both service centres and stays at the first, unless only the second has projects. A second
 * centre that refuses changes nothing; while nobody knows which of them serves the user, they are not signed in.
 */
export async function signInOverseas(who: string, password: string): Promise<void> {
  const first: Centre = serviceCentre.get() ?? 'en'
  const second = otherCentre(first)
  const use = (centre: Centre, token: string) => {
    serviceCentre.set(centre)
    session.setToken(token)
  }
  let token: string
  try {
    token = (await openSession(who, password)).data!
  } catch (error) {
    return failed(who, error)
  }
  centreSessions[second].remove() // it may be somebody else's
  account.set(who)
  use(first, token)
  centreSessions[first].set(token)
  try {
    const here = await hasProjects()
    serviceCentre.set(second)
    const there = await heard((options) => openSession(who, password, { ...options, passRefused: true })).catch(
      (error: unknown) => {
        if (!here) throw error
      },
    )
    const secondToken = there?.success ? there.data : undefined
    if (secondToken) {
      use(second, secondToken)
      centreSessions[second].set(secondToken)
    }
    if (secondToken && !here && (await hasProjects())) centreSessions[first].remove()
    else use(first, token)
  } catch (error) {
    serviceCentre.set(first)
    for (const one of [sessionToken, ...Object.values(centreSessions)]) one.remove()
    return failed(who, error)
  }
  await signedIn()
}

export async function signInByCode(phone: string, verificationCode: string): Promise<boolean> {
  try {
    const { data } = await api.login({ phone, verificationCode })
    session.setToken(data!)
    account.set(phone)
  } catch (error) {
    failed(phone, error)
    return false
  }
  await signedIn()
  return true
}

/** Overseas: lets somebody look around without an account. Nobody has agreed to anything yet. */
export async function signInAsVisitor(): Promise<void> {
  try {
    const { data } = await api.visitorLogin()
    session.setToken(data!.ssoSession)
  } catch (error) {
    return failed('', error)
  }
  for (const one of Object.values(centreSessions)) one.remove() // they may belong to whoever used the app before
  demoSession.set(true)
  toast(t('page.login.success'))
  restart()
}
