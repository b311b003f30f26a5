import type { User } from '@/api/calls/account'
import { api } from '@/api/client'
import { isDomestic } from '@/config/build'
import { kindIds, kindOfType, type KindId } from '@/config/kinds'
import type { Route } from '@/config/pages'
import { permittedKinds } from '@/features/account/permittedKinds'
import { enter, firstProject } from '@/features/projects/projects'
import { withTexts } from '@/locale'
import { whenQuiet } from '@/shell/quiet'
import { stored } from '@/shell/storage'
import { homeOf, session } from '@/store/session'
import type { Project } from '@/store/keys'
import { askUser, followTenant, leaveProject, loadRights, managed, tellElsewhere, tenantOf } from './place'
import { registerPhone } from './push'
import { moveToTenant } from './tenant'
import { isSameId } from '@/utils/same'

const reminder = stored<unknown>('authentication_remind')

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
  const ofProject = kindOfType(lastType)
  if (ofProject) return ofProject
  if (stored && permitted.includes(stored)) return stored
  return permitted.length === 1 ? permitted[0] : undefined
}

const CHOOSER: Route = 'pages/water/select-type/index'

/** Thrown if the user's tenant is gone: another one was taken, and the app has to land again. */
class TenantChanged extends Error {}

async function loadUser() {
  const [{ data: user }, { data: card }] = await askUser()
  session.forgetOthers(user?.userId)
  const known = session.user.value?.currentTenantId
  const current = tenantOf(card)
  const other = card?.userTenants?.[0]
  if (!current && other) await moveToTenant(other.tenantId)
  const now = current ?? other
  // whoever was here before is told that this is another company
  if (known && now && !isSameId(now.tenantId, known)) await followTenant(now, () => undefined)
  if (!current && other) throw new TenantChanged()
  session.setUser({ ...(user as User), ...(current && managed(card)) })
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

/**
 * The project in which the user stands, if it is still there; `lost` names it if not. Without one it is the last that
 * they chose anywhere, or the first of its type when that is gone.
 */
async function findPlace(): Promise<{ project?: Project; lost?: string }> {
  const here = session.project.value
  const { data } = here ? await api.queryProjectById({ projectId: here.id }, { quiet: true }) : {}
  if (data?.id) return { project: data }
  const lost = here?.name
  const { id, type } = await lastProject()
  if (type === undefined || type === '') return { lost }
  const last = await api.queryProjectById({ projectId: id })
  if (last.data?.id) return { project: last.data, lost }
  return { project: await firstProject(String(type)), lost }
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

async function loadWords() {
  const { loadDictionaries } = await withTexts(() => import('@/api/dictionaries'))
  await loadDictionaries()
}

/** Finds out who the user is, what they may see and where they are; gives the page to open. */
export async function land(wanted?: string): Promise<Route> {
  // looks for the project before the user is known, who is most often the same as last time
  const before = whoAndWhere()
  const early = before ? findPlace() : undefined
  early?.catch(() => undefined) // waited for below, unless something else fails first
  const [permitted] = await Promise.all([permittedKinds(), loadUser(), loadRights()])
  whenQuiet(() => remember().catch(() => undefined))
  whenQuiet(() => registerPhone().catch(() => undefined)) // it is tried again with the next start
  const { project, lost } = await (early && before === whoAndWhere() ? early : findPlace())
  if (lost) await leaveProject(lost, () => undefined)
  const kind = decide({ wanted, lastType: project?.projectType, stored: session.kind.value, permitted })
  // the home of a kind that was chosen just now finds its own project
  if (project && kind && (!wanted || kindOfType(project.projectType) === kind)) await enter(project)
  else session.setProject(undefined)
  whenQuiet(() => loadWords().catch(() => undefined)) // the app has own words
  if (!kind) return CHOOSER
  session.setKind(kind)
  if (!lost) whenQuiet(tellElsewhere)
  return homeOf(kind)
}

export const isTenantChange = (error: unknown) => error instanceof TenantChanged
