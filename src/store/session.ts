import { computed, ref, shallowRef } from 'vue'
import type { User } from '@/api/calls/account'
import { kinds, type KindId } from '@/config/kinds'
import { rights, type Right } from '@/config/rights'
import { lang, rememberLang } from '@/locale'
import { appEvent } from '@/shell/events'
import { tabs } from '@/shell/stack'
import { clearStorage, stored } from '@/shell/storage'
import { toSignIn } from '@/shell/start'
import { keepTimeOf, lookAtClock } from '@/utils/time'
import { currentProject, kindKey, modelKey, passRefusedKey, sessionToken, userRecord, type Project } from './keys'

/** Who is signed in, where, and with which kind of equipment. The phone remembers it; this is its living copy. */
const permissionCodes = stored<string[]>('permissions', Array.isArray)

const user = shallowRef(userRecord.get())
const permissions = shallowRef(new Set(permissionCodes.get()))
const project = shallowRef(currentProject.get())
keepTimeOf(() => project.value)
lookAtClock()
const kind = ref(kindKey.get())
const model = ref(modelKey.get() === 'nhmodel' ? ('nhmodel' as const) : ('ywmodel' as const))

passRefusedKey.remove() // an older start may have left it behind

/** Told when somebody has signed out, before the sign-in page opens. */
export const signedOut = appEvent()

/** What a sign-out leaves on the phone: the phone's own settings, nothing of the user. */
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

/** What a sign-in has just written: it belongs to whoever signed in. */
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
  user.value = project.value = kind.value = undefined
  model.value = 'ywmodel'
}

const isAmong = (right: Right, codes?: readonly string[]) =>
  codes && rights[right].codes.some((code) => codes.includes(code))
/** Hides what the user may not do in the current project or with one of its units; the cloud refuses it in any case. */
const can = (right: Right, unit?: { readonly rights?: readonly string[] }) =>
  rights[right].codes.some((code) => permissions.value.has(code)) &&
  (isAmong(right, unit?.rights ?? project.value?.rights) ?? true)

export const session = {
  /** empty when nobody is signed in; read afresh, since a refused call removes it */
  token: () => sessionToken.get() ?? '',
  user: computed(() => user.value),
  project: computed(() => project.value),
  kind: computed(() => kind.value),
  /** "nhmodel" shows the energy home of the ZEF kind, "ywmodel" the operation home */
  model: computed(() => (can('openEnergyHome') ? model.value : 'ywmodel')),

  setToken: (token: string) => sessionToken.set(token),

  setUser(record: User) {
    user.value = record
    userRecord.set(record)
  },
  /** the record alone does not say what the user manages */
  refreshUser(record: User) {
    const { isAppManager, isTenantAdmin } = user.value ?? {}
    session.setUser({ ...record, isAppManager, isTenantAdmin })
  },
  /** whether the user acts for the whole project: what is set once for everybody is offered to nobody else */
  manages: computed(() => !!user.value?.isAppManager || Number(user.value?.isManager) === 1),
  setPermissions(codes: readonly string[]) {
    permissions.value = new Set(codes)
    permissionCodes.set([...codes])
  },
  can,
  /** the same for the whole project, not only some of its devices; undefined when the cloud does not tell */
  canForAll: (right: Right) => isAmong(right, project.value?.rightsForAll),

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

  /** Somebody else signed in after a session that had ended by itself: nothing of the last person's waits for them. */
  forgetOthers(userId: string | undefined) {
    if (user.value && user.value.userId !== userId) forget([...KEPT, ...FRESH])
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
