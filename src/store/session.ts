import { isSameId } from '@/utils/same'
import { computed, ref, shallowRef } from 'vue'
import type { User } from '@/api/calls/account'
import { kinds, type KindId } from '@/config/kinds'
import { rights, type Right } from '@/config/rights'
import { lang, rememberLang } from '@/locale'
import { appEvent, forgetHandovers } from '@/shell/events'
import { tabs } from '@/shell/stack'
import { clearStorage, stored } from '@/shell/storage'
import { toSignIn } from '@/shell/start'
import { keepTimeOf, lookAtClock } from '@/utils/time'
import { currentProject, kindKey, modelKey, passRefusedKey, sessionToken, userRecord, type Project } from './keys'

/** Who is signed in, in which project, with which kind of equipment: the copy in memory of what the phone stores. */
const permissionCodes = stored<string[]>('permissions', Array.isArray)

const user = shallowRef(userRecord.get())
const permissions = shallowRef(new Set(permissionCodes.get()))
const project = shallowRef(currentProject.get())
keepTimeOf(() => project.value)
lookAtClock()
const kind = ref(kindKey.get())
const model = ref(modelKey.get() === 'nhmodel' ? ('nhmodel' as const) : ('ywmodel' as const))

passRefusedKey.remove() // an older start may have left it behind

/** Emitted when somebody has signed out, before the sign-in page opens. */
export const signedOut = appEvent()

/** What a sign-out keeps: settings of the phone, nothing of the user. */
const KEPT = [
  'storageStateStatus',
  'phoneStateStatus',
  'permissionLocationState',
  'permissionCallPhoneState',
  'hasShortcutPermission',
  'stelvane-dicts',
  'theme',
  'openDebuger',
] as const

/** What the sign-in has just stored for the new user. */
const FRESH = [
  'LANG',
  'Sso-Session',
  'Sso-Session-en',
  'Sso-Session-eu',
  'currentServiceCenter',
  'user_account',
  'isVirtualExperience',
  'permissions',
] as const

function forget(kept: readonly string[]) {
  clearStorage(kept)
  forgetHandovers()
  user.value = project.value = kind.value = undefined
  model.value = 'ywmodel'
}

const isAmong = (right: Right, codes?: readonly string[]) =>
  codes && rights[right].codes.some((code) => codes.includes(code))
/** Whether to offer what needs a right, in the current project or for one of its units. The cloud checks it again. */
const can = (right: Right, unit?: { readonly rights?: readonly string[] }) =>
  rights[right].codes.some((code) => permissions.value.has(code)) &&
  (isAmong(right, unit?.rights ?? project.value?.rights) ?? true)
/** The same, but for all devices of the project; undefined if the cloud does not say. */
const canForAll = (right: Right) => isAmong(right, project.value?.rightsForAll)

export const session = {
  /** empty when nobody is signed in; not kept in memory, since a refused call removes it from the storage */
  token: () => sessionToken.get() ?? '',
  user: computed(() => user.value),
  project: computed(() => project.value),
  kind: computed(() => kind.value),
  /** what `config/kinds.ts` says of the current kind */
  row: computed(() => kind.value && kinds[kind.value]),
  /** "nhmodel" shows the energy home of the ZEF kind, "ywmodel" the operation home */
  model: computed(() => (can('openEnergyHome') ? model.value : 'ywmodel')),

  setToken: (token: string) => sessionToken.set(token),

  setUser(record: User) {
    user.value = record
    userRecord.set(record)
  },
  /** for a record that does not tell `isAppManager` and `isTenantAdmin`: both are kept */
  refreshUser(record: User) {
    const { isAppManager, isTenantAdmin } = user.value ?? {}
    session.setUser({ ...record, isAppManager, isTenantAdmin })
  },
  /**
   * Whether the user manages the current project, whatever they are elsewhere: what is set once for everybody is offered
   * only to them. Some clouds tell it of the project, others of the user.
   */
  manages: computed(
    () => canForAll('managePeople') ?? (!!user.value?.isAppManager || Number(user.value?.isManager) === 1),
  ),
  setPermissions(codes: readonly string[]) {
    permissions.value = new Set(codes)
    permissionCodes.set([...codes])
  },
  can,
  canForAll,

  setProject(record: Project | undefined) {
    project.value = record
    lookAtClock() // it may be another day there
    if (record) currentProject.set(record)
    else currentProject.remove()
  },
  setKind(id: KindId | undefined) {
    kind.value = id
    if (id) kindKey.set(id)
    else kindKey.remove()
    showTabs()
  },
  setModel(name: 'ywmodel' | 'nhmodel') {
    model.value = name
    modelKey.set(name)
    showTabs()
  },

  /** After a session that expired: removes everything of the last user if somebody else has signed in. */
  forgetOthers(userId: string | undefined) {
    if (user.value && !isSameId(user.value.userId, userId)) forget([...KEPT, ...FRESH])
  },
  /** Leaves nothing of the user behind and opens the sign-in page. */
  signOut() {
    const code = lang()
    forget(KEPT)
    rememberLang(code)
    permissions.value = new Set()
    signedOut.emit()
    toSignIn()
  },
}

/** The home in use, and its tabs, of a kind that may have two. */
const homeInUse = (id: KindId) => (session.model.value === 'nhmodel' && kinds[id].energyHome) || kinds[id]
export const homeOf = (id: KindId) => homeInUse(id).home

/** Shows the tab items of the current kind. */
export function showTabs() {
  const id = kind.value
  if (id) tabs.show(homeInUse(id).tabs)
}
