import type { GroupNode } from '@/api/calls/devices'
import { appEvent, handover } from '@/shell/events'

export type PickedDevice = NonNullable<GroupNode['groupDeviceDtoList']>[number]

/** The ids of the devices that the group page shows as chosen. */
export const devicesToPick = handover<readonly string[]>('schedule_check_device')
/** What was chosen there, with the top groups in which it stands. */
export const devicesPicked = appEvent<{ devices: readonly PickedDevice[]; topGroups: readonly string[] }>()
