import { needed, useChange } from '@/api/change'
import { api } from '@/api/client'
import { build, isDomestic } from '@/config/build'
import { kinds, type KindId } from '@/config/kinds'
import { loading } from '@/shell/notices'
import { pushClientId } from '@/shell/phone/push'
import { tabs } from '@/shell/stack'
import { session } from '@/store/session'
import { moveToTenant } from './tenant'

/** A message of the cloud that was tapped: it belongs to a tenant, a project and a kind of equipment. */
export interface PushPayload {
  type: string
  tenantId: string
  projectId: string
}

/**
 * Where each type of message leads, and to which kind it belongs; `shared` ones are also sent for projects of other
 * kinds.
 */
const TARGETS: Readonly<Record<string, { page: string; kind?: KindId; shared?: boolean }>> = {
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
    const record = JSON.parse(text ?? '') as Partial<PushPayload> | null
    return record && typeof record === 'object' && record.type && Object.hasOwn(TARGETS, record.type)
      ? (record as PushPayload)
      : undefined
  } catch {
    return undefined
  }
}

async function kindOf(projectId: string): Promise<KindId | undefined> {
  const type = String((await api.queryProjectById({ projectId })).data?.projectType)
  return (Object.keys(kinds) as KindId[]).find((id) => kinds[id].codes.includes(type))
}

/** Changes to the tenant and the project of a message. Returns the page to open after landing. */
export async function followPush({ type, tenantId, projectId }: PushPayload): Promise<string> {
  const { page, kind: told, shared } = TARGETS[type]!
  const user = session.user.value
  try {
    if (String(tenantId) !== String(user?.currentTenantId)) {
      await moveToTenant(tenantId)
      tabs.badge(3)
    }
    const kind = (shared && (await kindOf(projectId))) || told
    const mode = kinds[kind ?? session.kind.value ?? 'water'].codes[0] ?? ''
    const ask = { projectId, mode, userId: user?.userId, tenantId }
    if (projectId) needed(await useChange(api.saveLastProject, { again: true }).run(ask))
    if (kind) session.setKind(kind)
  } catch {
    // the user has been told, and stays where they are
  }
  return page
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
