import { computed, shallowReactive } from 'vue'
import type { ProjectRow, StatusCount } from '@/api/calls/home'
import { needed, useChange } from '@/api/change'
import { api } from '@/api/client'
import { suitsEnergyHome } from '@/features/account/energyHome'
import { t } from '@/locale'
import { toast } from '@/shell/notices'
import { stored } from '@/shell/storage'
import type { Project } from '@/store/keys'
import { session } from '@/store/session'

/** The codes by which the cloud knows the projects of a kind of equipment. */
export interface ProjectKind {
  /** the project types in its list, separated by commas */
  filter: string
  /** the code under which the cloud remembers the user's last project */
  mode: string
}

/** Whether a project has other machines beside its indoor units. Neither shortcuts nor the meter cover those. */
export const isMixed = ({ collectionTypeList = [] }: Partial<Project> = session.project.value ?? {}) =>
  collectionTypeList.length > 1

/** How many units of the current project are in each state, as its home has last seen them. */
export const currentCounts = stored<StatusCount[]>('curProjectDeviceStatus')

type Meter = NonNullable<Awaited<ReturnType<typeof api.postIsV4ProjectWithAmmeter>>['data']>
const meters = shallowReactive(new Map<string, Meter>())
/** What is known of the current project's meter: nothing before its home has called `askMeter`. */
export const meter = computed(() => meters.get(session.project.value?.id ?? ''))

export async function askMeter(projectId: string) {
  const { data } = await api.postIsV4ProjectWithAmmeter({ projectId })
  if (data) meters.set(projectId, data)
  return data
}

const who = () => ({ userId: session.user.value?.userId, tenantId: session.user.value?.currentTenantId })

/**
 * The last project of the user, else the first of the list. If it is the one that the caller was `told`, that is used
 * and not loaded again.
 */
export async function resolveProject({ mode, filter }: ProjectKind, told?: Project): Promise<Project | undefined> {
  const { data: last } = await api.getLastProject({ mode, ...who() })
  if (told?.rights && String(told.id) === String(last?.projectId)) return told
  const { data } = await api.queryProjectById({ projectId: last?.projectId })
  if (data?.id) return data
  const first = await api.getProjectList({ pageIndex: 1, pageSize: 10, projectType: filter })
  return first.data?.[0]
}

/**
 * Loads the current project again, and stays in it as long as it exists: if another one was chosen on another phone,
 * the user is only told so.
 */
export async function stayIn(projectId: string, kind: ProjectKind): Promise<Project | undefined> {
  const [{ data: here }, last] = await Promise.all([
    api.queryProjectById({ projectId }),
    api.getLastProject({ mode: kind.mode, ...who() }),
  ])
  if (!here?.id) return resolveProject(kind)
  const other = last.data?.projectId
  if (other && String(other) !== String(projectId)) {
    const { data } = await api.queryProjectById({ projectId: other })
    if (data?.name) toast(t('home.otherProject', { name: data.name, here: here.name ?? '' }), 4000)
  }
  return here
}

/** Changes the current project. If the cloud refuses, nothing changes on the phone. */
export function useProjectSwitch({ mode }: ProjectKind) {
  const { run } = useChange(api.saveLastProject, { again: true })
  return async (project: ProjectRow): Promise<void> => {
    needed(await run({ projectId: project.id, mode, ...who() }))
    if (session.row.value?.energyHome && !(await canHaveEnergyHome(project))) session.setModel('ywmodel')
    currentCounts.remove()
    session.setProject(project)
  }
}

const canHaveEnergyHome = async ({ id, projectScene }: ProjectRow) =>
  suitsEnergyHome(projectScene) && suitsEnergyHome(projectScene, await askMeter(id))
