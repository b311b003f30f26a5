import { createHash, randomBytes, scryptSync, timingSafeEqual } from 'node:crypto'
import type { Permission, UserCard, Verification } from '../src/api/calls/account'
import type { Account } from '../src/api/calls/user'
import type { KindId } from '../src/config/kinds'
import { rights, type Right } from '../src/config/rights'
import { now } from './core/clock'

export interface Tenant {
  id: string
  name: string
  /** whether it has proved who it is; those of the seed have */
  verification?: Verification
  /** made when somebody first asks for them */
  roles?: Role[]
}

export interface Role {
  id: string
  name: string
  note: string
  /** name and note for Chinese readers, of roles that come with the application */
  cn?: readonly [name: string, note: string]
  code?: string
  /** comes with the application and stays as it is */
  fixed: boolean
  /** ids of menu items */
  menus: ReadonlySet<number>
}

/** What a person holds in one project under one role. */
export interface Place {
  id: string
  siteId: string
  roleId: string
  on: boolean
  outdoor: boolean
  /** the devices; without them the whole project */
  units?: ReadonlySet<string>
}

/** What a person may do in a tenant. */
export interface Membership {
  tenantId: string
  admin: boolean
  kinds: readonly KindId[]
  /** the owner of a project has them all */
  rights: readonly Right[]
  /** once somebody has been given roles, kinds and rights follow from these alone */
  places?: Place[]
}

export interface Person {
  id: string
  name: string
  phone: string
  email: string
  password: string
  memberships: Membership[]
  currentTenantId: string
  /** versions of the privacy policy that were accepted */
  agreed: Set<string>
  /** by tenant and kind */
  lastProjects: Map<string, string>
  /** has used the app for long, and needs no guide to its shortcuts */
  versed?: boolean
  /** looks around without an account */
  visitor?: boolean
  /** has asked for a company of their own, and nobody has let them in yet */
  applied?: 'waiting' | 'refused'
  /** the same of the last project that they have asked for */
  asks?: 'waiting' | 'refused'
}

export interface Session {
  token: string
  personId: string
  centre: string
}

export const tenants = new Map<string, Tenant>()
export const people = new Map<string, Person>()
const sessions = new Map<string, Session>()
/** by the id of a person or, for an account that nobody has, by its name */
const wrongPasswords = new Map<string, { count: number; until: number }>()
const A_MINUTE = 60_000

/** Five wrong passwords, then a minute's wait. Phone and e-mail address of one person count together. */
export function passwordTries(account: string) {
  const key = findPerson(account)?.id ?? account.toLowerCase()
  const last = wrongPasswords.get(key)
  const count = last && last.until > Date.now() ? last.count : 0
  return {
    used: count >= 5,
    wrong() {
      forgetOld(wrongPasswords, Date.now())
      wrongPasswords.set(key, { count: count + 1, until: Date.now() + A_MINUTE })
    },
    right: () => wrongPasswords.delete(key),
  }
}
/** Anybody can fill these maps without an account, so what has run out is removed. */
function forgetOld(map: Map<string, { until: number }>, time: number) {
  for (const [key, { until }] of map) if (until < time) map.delete(key)
}

const hashed = (password: string, salt: string) => scryptSync(password, salt, 32, { N: 1024 }).toString('hex')
export function seal(password: string): string {
  const salt = randomBytes(8).toString('hex')
  return `${salt}:${hashed(password, salt)}`
}
export function opens(sealed: string, password: string): boolean {
  const [salt = '', hash] = sealed.split(':')
  if (!hash) return false // none has been chosen yet
  return timingSafeEqual(Buffer.from(hashed(password, salt)), Buffer.from(hash))
}

export const findPerson = (account: string) =>
  [...people.values()].find(
    ({ phone, email }) => account && (phone === account || email.toLowerCase() === account.toLowerCase()),
  )

export function startSession(person: Person, centre: string): string {
  const token = randomBytes(24).toString('hex')
  sessions.set(createHash('sha256').update(token).digest('hex'), { token: '', personId: person.id, centre })
  return token
}
export function findSession(token: string, centre: string): [Session, Person] | undefined {
  const session = token ? sessions.get(createHash('sha256').update(token).digest('hex')) : undefined
  const person = session && people.get(session.personId)
  return session && person && session.centre === centre ? [session, person] : undefined
}
export function endSessions(personId: string) {
  for (const [key, session] of sessions) if (session.personId === personId) sessions.delete(key)
}
export function forgetAll() {
  sessions.clear()
  people.clear()
  tenants.clear()
  codes.clear()
  wrongPasswords.clear()
  mailbox.length = 0
}

export const membershipOf = (person: Person) =>
  person.memberships.find(({ tenantId }) => tenantId === person.currentTenantId)

/** The companies that somebody works for. */
export const tenantsOf = ({ memberships }: Person): UserCard['userTenants'] =>
  memberships.flatMap(({ tenantId }) => {
    const tenant = tenants.get(tenantId)
    return tenant ? [{ tenantId, tenantName: tenant.name, authenticationStatus: tenant.verification ?? 1 }] : []
  })

export const userOf = (person: Person): Account => ({
  userId: person.id,
  userName: person.email || person.phone,
  realName: person.name,
  phone: person.phone,
  personalEmail: person.email,
  currentTenantId: person.currentTenantId,
  currentTenantName: tenants.get(person.currentTenantId)?.name,
  tenantList: tenantsOf(person),
})

export const permissionTree = (held: readonly Right[]): Permission[] =>
  held.flatMap((right) => rights[right].codes).map((url) => ({ url, name: url, subList: [] }))

/** Codes sent by text message or e-mail. They are read in the mailbox page, never in an answer. */
interface Code {
  code: string
  /** the code is valid until then; a new one before that brings neither more tries nor more messages */
  until: number
  tries: number
  sent: number
  checked?: boolean
}
const VALID = 5 * A_MINUTE
const MOST_CODES = 5
const keyOf = (to: string, purpose: string) => `${purpose} ${to.toLowerCase()}`
const codes = new Map<string, Code>()
export const mailbox: { to: string; purpose: string; code: string; at: number }[] = []

/** False when too many were sent lately. Without a `known` account nothing is sent, but the answer is the same. */
export function sendCode(to: string, purpose: string, known: boolean): boolean {
  forgetOld(codes, now())
  const last = codes.get(keyOf(to, purpose))
  if (last && (last.tries <= 0 || last.sent >= MOST_CODES)) return false
  const code = String(100000 + (randomBytes(4).readUInt32BE() % 900000))
  codes.set(keyOf(to, purpose), {
    code,
    until: now() + VALID,
    tries: last?.tries ?? 5,
    sent: (last?.sent ?? 0) + 1,
  })
  if (known) mailbox.unshift({ to, purpose, code, at: now() })
  mailbox.length = Math.min(mailbox.length, 50)
  return true
}

/** The phone number at which somebody wants to be called who applies for a project: their code went there. */
export const applicants = new WeakMap<Person, string>()

/** True once for the right code; a code ends with its use, its time or its fifth wrong try. */
export function checkCode(to: string, purpose: string, code: string, use = true): boolean {
  const key = keyOf(to, purpose)
  const sent = codes.get(key)
  if (!sent || sent.until < now() || sent.tries <= 0) return false
  if (sent.code !== code) {
    sent.tries--
    return false
  }
  sent.checked = true
  if (use) codes.delete(key)
  return true
}

/** For a step that follows the check of a code, and does not send the code again: true once. */
export function codeWasChecked(to: string, purpose: string): boolean {
  const sent = codes.get(keyOf(to, purpose))
  return !!sent?.checked && sent.until >= now() && codes.delete(keyOf(to, purpose))
}
