/*
 * Answers the calls about accounts: signing in and up, codes, passwords, agreements, rights and
 * closing an account. The handlers given to `serveOpen` can do without a signed-in person, those
 * given to `serve` rely on one. Password and code sign-ins both end in `admit`, which opens the
 * session. People, tenants and tries are shared state kept by `people`, and handlers change a
 * person's record in place. A failed check ends the call through `refuse`, and the lines after it
 * count on its not returning.
 */
import { randomBytes } from 'node:crypto'
import type { Texts } from '../src/api/calls/account'
import { kinds, type KindId } from '../src/config/kinds'
import { refuse, say, serve, serveOpen, type Call } from './core/serve'
import { dictionaries } from './dictionaries'
import { passwordIn } from './passwords'
import {
  applicants,
  checkCode,
  codeWasChecked,
  endSessions,
  findPerson,
  membershipOf,
  opens,
  passwordTries,
  people,
  permissionTree,
  seal,
  sendCode,
  startSession,
  tenants,
  tenantsOf,
  userOf,
  type Person,
} from './people'
import { manages, visible } from './projects'
import { menusOf, menuTree } from './roles'
import { agreements, GUEST, PASSWORD } from './seed'
import { freeGateways } from './setup'
import { welcome } from './visitors'

type Told = Record<string, unknown>
/**
 * Reads one field of a request as trimmed text: a missing or null field gives an empty string, and
 * the number 12 gives "12". The request itself must be an object.
 */
const field = (ask: unknown, name: string) => String((ask as Told)[name] ?? '').trim()
/**
 * The account that a form names. Anybody can send one and it is kept to count wrong tries, so its length is limited.
 */
function accountIn(ask: unknown, call: Call, ...names: ('phone' | 'personalEmail' | 'email')[]): string {
  // The first field that is not blank wins, so the order of the names matters: with
  // "personalEmail" before "phone", the phone counts only if the address is empty. With none
  // filled in, the account is an empty string.
  const account = names.map((name) => field(ask, name)).find(Boolean) ?? ''
  return account.length > 100 ? refuse(say(call, 'This is no account.', '账号无效')) : account
}

/** called when a person switches to another tenant */
const listeners = new Set<(personId: string, record: { currentTenantId: string; currentTenantName: string }) => void>()
/**
 * Returns the function that ends the subscription. The listeners are a set, so adding the same
 * function twice still calls it once.
 */
export function tenantChanged(listener: Parameters<typeof listeners.add>[0]) {
  listeners.add(listener)
  return () => void listeners.delete(listener)
}
/**
 * Does not check that the person belongs to the tenant; the caller has to. Choosing the current
 * tenant again tells nobody.
 */
export function changeTenant(person: Person, tenantId: string) {
  if (person.currentTenantId === tenantId) return
  // Set before the listeners run, so one that looks at the person already finds the new tenant.
  person.currentTenantId = tenantId
  const record = { currentTenantId: tenantId, currentTenantName: tenants.get(tenantId)?.name ?? '' }
  for (const listener of listeners) listener(person.id, record)
}

/** Opens a session for a person whose password or code was right. */
function admit(person: Person, call: Call): string {
  // A membership outweighs an application: whoever belongs to a company already gets in, however a
  // further application stands.
  if (person.applied && !person.memberships.length)
    refuse(
      person.applied === 'waiting'
        ? say(call, 'Your application is still under review.', '您的申请正在审核中，请耐心等待')
        : say(call, 'Your application was refused. You can sign up again.', '您的申请未通过审核，可重新注册'),
    )
  // The guest account is only a door: each sign-in with it gets the person that `welcome` returns,
  // not the guest's own record.
  return startSession(person.id === GUEST ? welcome(call.centre) : person, call.centre)
}

/** Wrong passwords count for unknown accounts too: otherwise the limit would tell which accounts exist. */
function signIn(account: string, ask: unknown, call: Call): string {
  const tries = passwordTries(account)
  // Comes before the password is looked at, so once the tries are used up even the right one is
  // refused.
  if (tries.used) refuse(say(call, 'Too many attempts. Wait a minute and try again.', '尝试次数过多，请一分钟后再试'))
  const person = findPerson(account)
  const password = passwordIn(ask as Told)
  // An unknown account, an account that has no password yet and a wrong password all lead to the
  // same answer.
  if (!person || !password || !opens(person.password, password)) {
    tries.wrong()
    return refuse(say(call, 'The account or the password is wrong.', '账号或密码错误'))
  }
  tries.right()
  return admit(person, call)
}

/** What codes are for. Others are not kept: anybody may ask for one. */
const PURPOSES = ['SMS_CODE_LOGIN', 'USER_REGISTER', 'RETRIEVE_PASSWORD', 'USER_LOGOFF', 'TENANT_VERIFY']
/**
 * Sends a code after checking where it goes and what it is for. TENANT_VERIFY counts as an
 * application only when somebody is signed in; otherwise it is treated like a code for any
 * account.
 */
const codeFor = (to: string, ask: unknown, call: Call) => {
  if (!to) refuse(say(call, 'Where should the code go?', '请输入账号'))
  const purpose = field(ask, 'purpose')
  if (!PURPOSES.includes(purpose)) refuse(say(call, 'What is the code for?', '验证码用途无效'))
  const applies = purpose === 'TENANT_VERIFY' && call.person
  // Remembers where this person's code goes; asking again with another address replaces the
  // earlier one.
  if (applies) applicants.set(call.person, to)
  // unknown accounts get the same answer, so nobody learns here who has one
  const known = purpose === 'USER_REGISTER' || !!applies || !!findPerson(to)
  // Nothing comes back from `sendCode` when the limit is reached, for instance after five wrong
  // guesses.
  return (
    sendCode(to, purpose, known) ||
    refuse(say(call, 'Too many tries. Ask for a new code in five minutes.', '尝试次数过多，请五分钟后重新获取验证码'))
  )
}
const codeWrong = (call: Call) =>
  refuse(say(call, 'The code is wrong or too old. Ask for a new one.', '验证码错误或已过期，请重新获取'))
/**
 * Takes the purpose from the request. With `use` false the code is checked but not spent, so that
 * a later step can still rely on it.
 */
const useCode = (to: string, ask: unknown, call: Call, use = true) =>
  checkCode(to, field(ask, 'purpose'), field(ask, 'verificationCode'), use) || codeWrong(call)

/**
 * Measures the password as `passwordIn` returns it: 7 characters are refused, 8 are enough.
 */
function chosenPassword(ask: unknown, call: Call): string {
  const password = passwordIn(ask as Told)
  return password.length < 8 ? refuse(say(call, 'Choose a longer password.', '密码过短')) : password
}

function newPassword(to: string, ask: unknown, call: Call) {
  const password = chosenPassword(ask, call) // first, so that a refused password does not use up the code
  // The purpose is fixed here, not read from the request, so a code sent for signing in cannot
  // change a password.
  if (!checkCode(to, 'RETRIEVE_PASSWORD', field(ask, 'verificationCode'))) codeWrong(call)
  // A missing account is reported as a wrong code, which keeps it from showing who has an account.
  const person = findPerson(to) ?? codeWrong(call)
  person.password = seal(password)
  // Whoever was signed in with the old password has to sign in again.
  endSessions(person.id)
  return true
}

/** A new account belongs to no company, and sees nothing until a manager adds it to one. */
function signUp(to: string, ask: unknown, call: Call, way: Pick<Person, 'phone' | 'email'>) {
  const password = chosenPassword(ask, call)
  if (!checkCode(to, 'USER_REGISTER', field(ask, 'verificationCode'))) codeWrong(call)
  // Looked up only after the code was right, so that an existing account is revealed just to
  // somebody who received the code.
  const known = findPerson(to)
  if (known?.password)
    refuse(say(call, 'This account exists already. Sign in, or ask for a new password.', '该账号已注册，请直接登录'))
  // a manager has added this person, who chooses a password now
  if (known) return !!(known.password = seal(password))
  // Four random bytes give eight hexadecimal digits after the "u".
  const id = `u${randomBytes(4).toString('hex')}`
  people.set(id, {
    ...way,
    id,
    name: to.split('@')[0]!,
    password: seal(password),
    memberships: [],
    currentTenantId: '',
    agreed: new Set(),
    lastProjects: new Map(),
  })
  return true
}

// A handler here must not count on `call.person`. What limits these calls instead are the checks
// on length, tries and purpose above.
serveOpen({
  getIPRegion: () => ({ regionCode: 'us' }),
  getLocationList: () => [
    { code: 'AF', name: 'Afghanistan', phoneCode: '93' },
    { code: 'CN', name: 'China', phoneCode: '86' },
    { code: 'DE', name: 'Germany', phoneCode: '49' },
    { code: 'ES', name: 'Spain', phoneCode: '34' },
    { code: 'FR', name: 'France', phoneCode: '33' },
    { code: 'US', name: 'United States', phoneCode: '1' },
  ],
  loginByPhonePwd: (ask, call) => signIn(accountIn(ask, call, 'phone'), ask, call),
  loginByAccount: (ask, call) => signIn(accountIn(ask, call, 'personalEmail', 'phone'), ask, call),
  login(ask, call) {
    const to = accountIn(ask, call, 'phone', 'personalEmail')
    // The code is spent before `admit` decides, so somebody whose application is still waiting
    // needs a new one for the next attempt.
    if (!checkCode(to, 'SMS_CODE_LOGIN', field(ask, 'verificationCode'))) codeWrong(call)
    return admit(findPerson(to) ?? codeWrong(call), call)
  },
  visitorLogin: (_ask, call) => ({ ssoSession: startSession(welcome(call.centre), call.centre) }),
  getCheckCode: (ask, call) => codeFor(accountIn(ask, call, 'phone'), ask, call),
  getCheckEmailCode: (ask, call) => codeFor(accountIn(ask, call, 'personalEmail', 'email'), ask, call),
  // Leaves the code unspent: `logoff` later asks whether it was checked, and `retrievePassword`
  // checks it again itself.
  checkPhoneCode: (ask, call) => useCode(field(ask, 'phone'), ask, call, false),
  checkEmailCode: (ask, call) => useCode(field(ask, 'email') || field(ask, 'personalEmail'), ask, call, false),
  retrievePassword: (ask, call) => newPassword(field(ask, 'phone'), ask, call),
  retrievePasswordByEmail: (ask, call) => newPassword(field(ask, 'personalEmail') || field(ask, 'email'), ask, call),
  register: (ask, call) => signUp(field(ask, 'phone'), ask, call, { phone: field(ask, 'phone'), email: '' }),
  registerByEmail: (ask, call) =>
    signUp(field(ask, 'personalEmail'), ask, call, { phone: '', email: field(ask, 'personalEmail') }),
  // Signing in with this account leads through `admit` to a visitor's session, as `visitorLogin`
  // does directly.
  getDemoUser: () => ({
    'biz.ignore.demo.account': people.get(GUEST)!.phone,
    'biz.ignore.demo.password': PASSWORD,
  }),
  // one endpoint for all dictionaries
  getDeviceOfflineFaultMap(ask) {
    // Searches the dictionary's own entries instead of indexing by the code, so a code such as
    // "constructor" finds nothing. An unknown code gives an empty list.
    const [, wanted] =
      Object.entries<Record<string, Texts>>(dictionaries).find(([code]) => code === field(ask, 'code')) ?? []
    return Object.entries(wanted ?? {}).map(([value, i18nValue]) => ({ value, i18nValue }))
  },
  getProtocolPermission: (ask) => ({ content: agreements.user(field(ask, 'language')) }),
  getProtocolDetail(ask) {
    // An unknown or missing id gets the first version in the list.
    const wanted = agreements.versions.find(({ id }) => id === field(ask, 'id')) ?? agreements.versions[0]!
    return { id: wanted.id, title: wanted.title, content: agreements.privacy(field(ask, 'language'), wanted.title) }
  },
  getProtocolAftersale: (ask) => ({ content: agreements.aftersale(field(ask, 'language')) }),
  getProtocolDestory: (ask) => ({ content: agreements.closing(field(ask, 'language')) }),
  appUseGetLatest: () => ({ externalVersion: '1.25.0', internalVersion: 201, upgrade: '0' }),
})

const kindsOf = (person: Person): readonly KindId[] => membershipOf(person)?.kinds ?? []

/** The user as seen in the project that they have chosen last. */
function userIn(call: Call) {
  const { person } = call
  // The last project is kept for each tenant: for a tenant "t1" the key is "t1 last".
  const last = person.lastProjects.get(`${person.currentTenantId} last`)
  // Searched among the visible projects only, so a project that the person can no longer see makes
  // `isManager` 0.
  const site = visible(call).find(({ id }) => id === last)
  return { ...userOf(person), isManager: site && manages(person, site) ? 1 : 0 }
}

serve({
  getUserInfo: (_ask, call) => userIn(call),
  getUserMessage: (_ask, { person }) => userOf(person),
  getUserSensitiveInfo: (_ask, { person }) => ({ phone: person.phone, personalEmail: person.email }),
  updateUserMessage(ask, { person, language }) {
    const name = field(ask, 'realName')
    // The length is counted after trimming, so "Li" passes and a single letter between spaces does
    // not.
    if (name.length < 2 || name.length > 20)
      refuse(say({ language }, 'A name has 2 to 20 characters.', '请设置2-20个字符'))
    person.name = name
    return true
  },
  userCard(_ask, call) {
    const { person } = call
    const admin = membershipOf(person)?.admin ?? false
    return {
      userTenants: tenantsOf(person),
      currentTenantId: person.currentTenantId,
      isAppAdmin: admin,
      isTenantAdmin: admin,
      projectApplication: person.asks,
    }
  },
  changeTenant({ tenantId }, { person, language }) {
    // The id is compared as text, so a number in the request works too. This is the check that the
    // function `changeTenant` leaves to its caller.
    if (!person.memberships.some((one) => one.tenantId === String(tenantId)))
      refuse(say({ language }, 'You do not belong to this company.', '您不属于该企业'), 403)
    changeTenant(person, String(tenantId))
    return null
  },
  logoff(_ask, { person, language }) {
    // A checked code for either the phone or the address is enough; an empty one is skipped, since
    // an account may have just one of them.
    if (![person.phone, person.email].some((to) => to && codeWasChecked(to, 'USER_LOGOFF')))
      refuse(say({ language }, 'Enter the code that was sent to you first.', '请先输入验证码'), 403)
    endSessions(person.id)
    // Has to come before `managed` is asked, or the person who leaves would still count as running
    // the company.
    people.delete(person.id)
    const managed = (tenantId: string) =>
      [...people.values()].some(({ memberships }) => memberships.some((one) => one.admin && one.tenantId === tenantId))
    // With two managers, the gateways stay bound when one of them leaves and become free when the
    // second does.
    for (const { tenantId } of person.memberships) if (!managed(tenantId)) freeGateways(tenantId)
    return true
  },
  getUserPermission: (ask, { person, language }) =>
    // both calls have this address: with a `type` it lists what the caller can allow others, without one their own
    // rights
    field(ask, 'type')
      ? menuTree(language, menusOf(...(membershipOf(person)?.rights ?? [])))
      : permissionTree(membershipOf(person)?.rights ?? []),
  // Every kind gets its flag, true or false, so somebody without a membership receives them all as
  // false.
  getProjectPermission: (_ask, { person }) =>
    Object.fromEntries((Object.keys(kinds) as KindId[]).map((id) => [kinds[id].flag, kindsOf(person).includes(id)])),
  helpApplicationConfig: () => ({ enabled: true, enableFeedback: true }),
  getProperty: () => ({
    'biz.tenant.authentication.remind': '0',
    'biz.tenant.authentication.remind.closed': '1',
    'biz.tenant.authentication.deadline': '2027-12-31',
  }),
  getProtocolList: (_ask, { person }) =>
    agreements.versions.map(({ id, title }) => ({ id, title, readStatus: person.agreed.has(id) ? 1 : 0 })),
  saveLatestVersion(ask, { person, language }) {
    const id = field(ask, 'serviceAgreementId')
    // Only ids from the list are stored, so the set cannot grow beyond the known versions;
    // `getProtocolList` reads it to mark what was agreed to.
    if (!agreements.versions.some((one) => one.id === id))
      refuse(say({ language }, 'There is no such version.', '版本不存在'))
    person.agreed.add(id)
    return true
  },
  checkUserHasProject: (_ask, call) => visible(call).length > 0,
  saveOrUpdateClientId: () => true,
  deleteClientId: () => true,
})
