/*
 * Offers two trees for what a member may reach: that of the indoor units under another title, and
 * the heat pumps by partition.
 */
import type { ReachKind } from '@/features/members/reach'
import { unitsInPartitions } from '../heatPump/partitions'
import { reach as rooms } from '../zef/members'

export const reach: ReachKind = {
  trees: [
    ...rooms.trees.map((tree) => ({ ...tree, title: 'page.zir.fault.system1' as const })),
    {
      title: 'page.zir.schedule.heatingUnit',
      load: async ({ id: projectId }) => (await unitsInPartitions({ projectId })).data,
    },
  ],
  outdoor: true,
}
