import type { User, UserCard } from '@/api/calls/account'
import { api, type CallOptions } from '@/api/client'
import { isDomestic } from '@/config/build'
import { kinds, type KindId } from '@/config/kinds'
import type { Route } from '@/config/pages'
import { permittedKinds } from '@/features/account/permittedKinds'
import { getPermissionList } from '@/utils/permissions'
import { whenQuiet } from '@/shell/quiet'
import { stored } from '@/shell/storage'
import { homeOf, session } from '@/store/session'
import type { Project } from '@/store/keys'
import { registerPhone } from './push'
import { moveToTenant } from './tenant'

const reminder = stored<unknown>('authentication_remind')

const kindIds = Object.keys(kinds) as KindId[]
const kindOfCode = (code?: string | number) => kindIds.find((id) => kinds[id].codes.includes(String(code)))

export interface Found {
  /** chosen elsewhere just now */
  wanted?: string
  /** the type of the last project; none when there is no last project */
  lastType?: string | number
  /** the kind that was shown last */
  stored?: KindId
  permitted: readonly KindId[]
}

/** Which kind of equipment the user sees first, or nothing: then they choose. */
export function decide({ wanted, lastType, stored, permitted }: Found): KindId | undefined {
  const asked = kindIds.find((id) => id === wanted)
  if (asked) return asked
  if (lastType === undefined || lastType === '') return undefined
  const ofProject = kindOfCode(lastType)
  if (ofProject) return ofProject
  if (stored && permitted.includes(stored)) return stored
  return permitted.length === 1 ? permitted[0] : undefined
}

const CHOOSER: Route = 'pages/water/select-type/index'

/** Thrown if the user's tenant is gone: another one was taken, and the app has to land again. */
class TenantChanged extends Error {}

/** Who the user is, and what they are in their companies. */
export const askUser = () => Promise.all([api.getUserInfo(), api.userCard()])

export const managed = (card?: Partial<UserCard> | null) => ({
  isAppManager: !!(card?.isAppAdmin || card?.isTenantAdmin),
  isTenantAdmin: !!card?.isTenantAdmin,
})

async function loadUser() {
  const [{ data: user }, { data: card }] = await askUser()
  session.forgetOthers(user?.userId)
  const tenants = card?.userTenants ?? []
  const current = tenants.find(({ tenantId }) => tenantId === card?.currentTenantId)
  session.setUser({ ...(user as User), ...(current && managed(card)) })
  if (current || !tenants[0]) return
  await moveToTenant(tenants[0].tenantId)
  throw new TenantChanged()
}

export async function loadRights(options?: CallOptions) {
  const token = session.token()
  const { data } = await api.getUserPermission(undefined, options)
  // nothing is stored for somebody who has signed out meanwhile
  if (session.token() === token) session.setPermissions(getPermissionList(data))
}

interface Last {
  id?: string
  type?: string | number
}
async function lastProject(): Promise<Last> {
  if (isDomestic) {
    const { data } = await api.getAllLastProject()
    return { id: data?.id, type: data?.projectType }
  }
  const { userId, currentTenantId: tenantId } = session.user.value ?? {}
  const { data } = await api.getLastProject({ mode: 'vrf', userId, tenantId })
  return { id: data?.projectId, type: data?.mode }
}

/** Where the user was last: that project, or the first of its type when it is gone. */
async function findPlace(): Promise<{ type?: string | number; project?: Project }> {
  // asks at once for the project that the phone remembers, which is most often the last one
  const known = session.project.value?.id
  const asked = known ? api.queryProjectById({ projectId: known }, { quiet: true }) : undefined
  asked?.catch(() => undefined)
  const { id, type } = await lastProject()
  if (type === undefined || type === '') return {}
  const { data } = await (asked && id === known ? asked : api.queryProjectById({ projectId: id }))
  const project = data?.id
    ? data
    : (await api.getProjectList({ pageIndex: 1, pageSize: 10, projectType: String(type) })).data?.[0]
  return { type, project }
}
const whoAndWhere = () => {
  const { userId, currentTenantId } = session.user.value ?? {}
  return userId && `${userId} ${currentTenantId}`
}

async function remember() {
  const token = session.token()
  const { data } = await api.getProperty(undefined, { quiet: true })
  if (session.token() === token) reminder.set(data)
}

/** Finds out who the user is, what they may see and where they were last; gives the page to open. */
export async function land(wanted?: string): Promise<Route> {
  // looks for the project before the user is known, who is most often the same as last time
  const before = whoAndWhere()
  const early = before ? findPlace() : undefined
  early?.catch(() => undefined) // waited for below, unless something else fails first
  const [permitted] = await Promise.all([permittedKinds(), loadUser(), loadRights()])
  whenQuiet(() => remember().catch(() => undefined))
  whenQuiet(() => registerPhone().catch(() => undefined)) // it is tried again with the next start
  const { type, project } = await (early && before === whoAndWhere() ? early : findPlace())
  if (type !== undefined || before !== whoAndWhere()) session.setProject(project)
  // a type without a project counts as none, since there would be nothing to see
  const kind = decide({ wanted, lastType: project && type, stored: session.kind.value, permitted })
  if (!kind) return CHOOSER
  session.setKind(kind)
  return homeOf(kind)
}

export const isTenantChange = (error: unknown) => error instanceof TenantChanged
