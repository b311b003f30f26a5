import { computed, shallowReactive } from 'vue'
import type { ProjectRow, StatusCount } from '@/api/calls/home'
import { needed, useChange } from '@/api/change'
import { api } from '@/api/client'
import { newest } from '@/api/newest'
import { firstRows } from '@/api/firstRows'
import { suitsEnergyHome } from '@/features/account/energyHome'
import { t } from '@/locale'
import { toast } from '@/shell/notices'
import { appEvent } from '@/shell/events'
import { stored } from '@/shell/storage'
import { modelKey, type Project } from '@/store/keys'
import { session } from '@/store/session'
import { isSameId } from '@/utils/same'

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
export const keepCounts = ({ deviceStatus = [] }: { deviceStatus?: readonly StatusCount[] }) =>
  currentCounts.set([...deviceStatus])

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

export const firstProject = async (projectType: string): Promise<Project | undefined> =>
  (await firstRows(api.getProjectList, { pageIndex: 1, projectType })).data?.[0]

/** The last project of the user, else the first of the list: for somebody who stands in none yet. */
export async function resolveProject({ mode, filter }: ProjectKind): Promise<Project | undefined> {
  const { data: last } = await api.getLastProject({ mode, ...who() })
  const { data } = await api.queryProjectById({ projectId: last?.projectId })
  if (data?.id) return data
  return firstProject(filter)
}

/** Somebody has made a project. It is for indoor units, whatever kind of equipment they were looking at. */
export const projectMade = appEvent()
/** Whoever stands in no project finds the new one as their last. */
export async function tellMade(projectId: string) {
  projectMade.emit()
  if (!session.project.value)
    await useChange(api.saveLastProject, { again: true }).run({ projectId, mode: '129', ...who() })
}

/** Makes a project the current one. Whoever prefers the energy home keeps it only where it fits. */
export async function enter(project: Project): Promise<void> {
  if (modelKey.get() === 'nhmodel' && !(await canHaveEnergyHome(project))) session.setModel('ywmodel')
  session.setProject(project)
}

/** the project chosen elsewhere of which the user has heard */
let heardOf: string | undefined
const looks = newest()
/** another one is being chosen here */
let choosing = false
/** Says once that another project was chosen elsewhere: this phone stays where it is. */
export async function tellOther(mode: string): Promise<void> {
  const here = session.project.value
  if (!here) return
  const counts = looks.begin()
  const { data: last } = await api.getLastProject({ mode, ...who() }, { quiet: true })
  const other = last?.projectId && !isSameId(last.projectId, here.id) ? last.projectId : undefined
  if (!counts()) return
  if (!other || isSameId(other, heardOf)) return void (heardOf = other)
  const { data } = await api.queryProjectById({ projectId: other }, { quiet: true })
  if (!data?.name || !counts() || choosing) return
  heardOf = other
  toast(t('home.otherProject', { name: data.name, here: here.name }), 4000)
}

/** Changes the current project. If the cloud refuses, nothing changes on the phone. */
export function useProjectSwitch({ mode }: ProjectKind) {
  const { run } = useChange(api.saveLastProject, { again: true })
  return async (project: ProjectRow): Promise<void> => {
    choosing = true
    try {
      needed(await run({ projectId: project.id, mode, ...who() }))
      heardOf = undefined
      await enter(project)
      currentCounts.remove()
    } finally {
      choosing = false
    }
  }
}

/** While nobody knows the meter, the energy home is left as easily as ever. */
const canHaveEnergyHome = async ({ id, projectScene }: Project) =>
  suitsEnergyHome(projectScene) && suitsEnergyHome(projectScene, await askMeter(id).catch(() => undefined))
