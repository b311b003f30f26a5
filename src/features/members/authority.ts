import { api, CallError, quietly } from '@/api/client'
import { useLoad } from '@/api/load'
import type { FoundMember, MenuItem, ScopeGroup } from '@/api/calls/members'
import type { TreeShape } from '@/features/groups/tickTree'
import { appEvent } from '@/shell/events'
import { session } from '@/store/session'
import { isSameId } from '@/utils/same'

export const APP = { appCode: 'quon-vom' } as const

/** Whether the user may manage members and their roles. Somebody else can take that right away at any time. */
export const managesPeople = () => session.can('managePeople')

/** The person that a search has found, or undefined once the search is over. */
export const memberFound = appEvent<FoundMember | undefined>()
/** The members have changed. Told with the role of a new one. */
export const membersChanged = appEvent<string | undefined>()

/**
 * The role that a page is about, null if there is none. An address gives only its id, so that what is shown is true of
 * the role that is given.
 */
export const useRole = (id = '') =>
  useLoad(async () => {
    const { data = [] } = await api.postRoleList(APP)
    return { data: data.find(({ roleId }) => isSameId(roleId, id)) ?? null }
  })

/** What the cloud calls somebody; `otherwise` if it does not say. */
export async function nameOf(userId: string, otherwise: string): Promise<string> {
  const ask = { excludeRoleId: '', projectId: session.project.value?.id ?? '', name: '' }
  try {
    const { data } = await quietly(() => api.getUserSetRangeList(ask))
    return data?.find(({ id }) => isSameId(id, userId))?.name ?? otherwise
  } catch (error) {
    if (!(error instanceof CallError)) throw error
    return otherwise
  }
}

export const devicesIn = (groups: readonly ScopeGroup[]): string[] =>
  groups.flatMap(({ children, groupDeviceDtoList }) => [
    ...devicesIn(children ?? []),
    ...(groupDeviceDtoList ?? []).map(({ deviceNid }) => deviceNid),
  ])

export const areaText = (groups: readonly ScopeGroup[] = []) =>
  groups
    .map(({ name, selectDeviceTotal, deviceTotal }) => `${name} (${selectDeviceTotal ?? 0}/${deviceTotal ?? 0})`)
    .join('; ') || '-'

export const menuShape: TreeShape<MenuItem> = {
  group: ({ id, name, subList }) => ({ id, name, children: subList }),
}

/** The menu items that belong to a kind of equipment. If one does not, those below it are left out, too. */
export const menusFor = (items: readonly MenuItem[], kind: string): MenuItem[] =>
  items
    .filter(({ tags }) => tags?.includes(kind) || tags?.includes('common'))
    .map((item) => ({ ...item, subList: menusFor(item.subList ?? [], kind) }))

export const menuIds = (items: readonly MenuItem[]): number[] =>
  items.flatMap(({ id, subList }) => [id, ...menuIds(subList ?? [])])
