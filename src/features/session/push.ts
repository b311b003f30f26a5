import { needed, useChange } from '@/api/change'
import { api, CallError } from '@/api/client'
import { build, isDomestic } from '@/config/build'
import { kindOfType, kinds, type KindId } from '@/config/kinds'
import { t } from '@/locale'
import { loading, toast } from '@/shell/notices'
import { pushClientId } from '@/shell/phone/push'
import { session } from '@/store/session'
import { isSameId } from '@/utils/same'
import { moveToTenant } from './tenant'

/** A message of the cloud that was tapped: it belongs to a tenant, a project and a kind of equipment. */
export interface PushPayload {
  /** none: a task of the grid waits for an answer */
  type?: string
  tenantId?: string
  projectId?: string
}

/**
 * Where each type of message leads, and to which kind it belongs; `shared` ones are also sent for projects of other
 * kinds.
 */
const TARGETS: Readonly<Record<string, { page: string; kind?: KindId; shared?: boolean }>> = {
  '': { page: '/pages/virtual-factory/index' },
  SYHP_FAULT_NOTIFY: { page: '/pages/heatpump-fault/real-time-fault/index', kind: 'heatPump' },
  CHILLER_HEALTH_REPORT_NOTIFY: { page: '/pages/water/healthReport/index', kind: 'water' },
  CHILLER_SIM_TRAFFIC_NOTIFY: { page: '/pages/flow-manage/index', kind: 'water', shared: true },
  CHILLER_FAULT_NOTIFY: { page: '/pages/water-fault/index', kind: 'water' },
  CHILLER_WARNING_INFO_NOTIFY: { page: '/pages/water-fault/index?index=1', kind: 'water' },
  FAULT_NOTIFY: { page: '/pages/water-fault/index' },
  WARNING_INFO_NOTIFY: { page: '/pages/water-fault/index?index=1' },
  COMMERCIALHEATPUMP_OFFLINE_NOTIFY: { page: '/pages/heatPump/index', kind: 'heatPump' },
  COMMERCIALHEATPUMP_OFFLINE_COLD_NOTIFY: { page: '/pages/heatPump/index', kind: 'heatPump' },
}

export function readPayload(text: string | undefined): PushPayload | undefined {
  try {
    const record = JSON.parse(text ?? '') as PushPayload | null
    return record && typeof record === 'object' ? record : undefined
  } catch {
    return undefined
  }
}

/**
 * Changes to the tenant and the project of a message. Returns the page to open after landing; without one the home of
 * the project tells more.
 */
export async function followPush({ type = '', tenantId, projectId }: PushPayload): Promise<string | undefined> {
  const { page, kind: usual, shared } = Object.hasOwn(TARGETS, type) ? TARGETS[type]! : {}
  const before = session.kind.value
  try {
    if (tenantId && !isSameId(tenantId, session.user.value?.currentTenantId)) await moveToTenant(tenantId)
    let kind = usual
    if (projectId) {
      const { data: project } = await api.queryProjectById({ projectId })
      if (!project) return void toast(t('home.messageGone'))
      if (shared) kind = kindOfType(project.projectType) ?? usual
      const mode = kinds[kind ?? before ?? 'water'].codes[0] ?? ''
      const { userId, currentTenantId } = session.user.value ?? {}
      const ask = { projectId, mode, userId, tenantId: currentTenantId }
      needed(await useChange(api.saveLastProject, { again: true }).run(ask))
      session.setProject(project)
    }
    if (kind) session.setKind(kind)
    return page
  } catch (error) {
    if (!(error instanceof CallError)) throw error
    return undefined // the user has been told, and stays where they are
  }
}

/** The cloud sends messages to the phones of the domestic production build only. */
const clientId = async () => (isDomestic && build.PACK_ENV === 'prod' ? await pushClientId() : undefined)

/** Tells the cloud that this phone is the user's. */
export async function registerPhone() {
  const id = await clientId()
  if (id) await api.saveOrUpdateClientId({ clientId: id })
}

/** Signs out, so that this phone gets no more messages for the user either. */
export async function leave() {
  const done = loading()
  try {
    const id = await clientId()
    if (id) await api.deleteClientId({ clientId: id })
  } catch (error) {
    console.warn(error) // the user is signed out all the same
  } finally {
    done()
  }
  session.signOut()
}
