import { api } from '@/api/client'
import { firstRows } from '@/api/firstRows'
import { tabs } from '@/shell/stack'
import { session } from '@/store/session'
import type { Plant } from '../plant'

/** Marks on the tab bar how many faults are active now. */
export async function countFaults({ filter, badge }: Plant): Promise<number> {
  const projectId = session.project.value?.id
  const { totalCount = 0 } = projectId
    ? await firstRows(api.getDevicesFaultByPage, { projectId, status: 1, pageIndex: 1, ...filter }, 1)
    : {}
  tabs.badge(badge, totalCount)
  return totalCount
}

/** The faults that this user has not looked at. */
export async function unread({ filter }: Plant): ReturnType<typeof api.getWaterFaultUnread> {
  const projectId = session.project.value?.id
  return projectId ? api.getWaterFaultUnread({ projectId, ...filter }) : { data: [] }
}
