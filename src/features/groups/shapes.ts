import type { GroupNode } from '@/api/calls/devices'
import type { TreeShape } from './tickTree'

type GroupDevice = NonNullable<GroupNode['groupDeviceDtoList']>[number]

/** A project's groups, to tick their devices. */
export const groupsWithDevices: TreeShape<GroupNode, GroupDevice> = {
  group: ({ id, name, children, groupDeviceDtoList }) => ({ id, name, children, leaves: groupDeviceDtoList }),
  leaf: ({ deviceNid, deviceName }) => ({ id: deviceNid, name: deviceName }),
}

/** A project's groups, to tick the groups themselves. */
export const groupsOnly: TreeShape<GroupNode> = {
  group: ({ id, name, children, deviceTotal }) => ({ id, name, children, total: deviceTotal }),
}
