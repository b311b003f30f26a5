import type { ScopeTreeAsk } from '@/api/calls/members'
import { api } from '@/api/client'
import type { ReachKind } from '@/features/members/reach'

/** All groups with all their units, also those that stand in none. */
export const wholeTree = (projectId: string, projectCode: string, deviceType: string): ScopeTreeAsk => ({
  projectId,
  projectCode,
  deviceType,
  showUngroup: true,
  showUngroupDevice: true,
  showUnGroupDevice: true,
})

export const reach: ReachKind = {
  trees: [{ load: async ({ id, code }) => (await api.getTreeWithDevice2(wholeTree(id, code, 'indoor'))).data ?? [] }],
  outdoor: true,
}
