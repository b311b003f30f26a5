import type { GroupNode } from '@/api/calls/devices'
import type { HeatPumpPartition, HeatPumpUnit, MasterType } from '@/api/calls/heatPump'
import { api } from '@/api/client'
import type { groupsChanged } from '@/features/groups/changes'
import type { GroupCalls } from '@/features/groups/projectGroups'
import type { TreeShape } from '@/features/groups/tickTree'
import { t } from '@/locale'
import { appEvent, handover } from '@/shell/events'
import { isNameAllowed } from '@/utils/names'
import { DEVICE_TYPE, isUnpartitioned, UNPARTITIONED } from './devices'
import { meansForSchedules } from './reach'

/** Heat pumps stand in partitions, which are groups of their own with fewer levels. */

/** Units were moved between partitions or, with `deleted`, lost theirs: lists narrowed by them ask again. */
export const partitionsChanged: typeof groupsChanged = appEvent()

/** The units that the page of partitions is to move. */
export const unitsToMove = handover<readonly Pick<HeatPumpUnit, 'nid'>[]>('check_heatpump_data_with_param')

const unitsIn = ({ masterOutdoorList, childPartitionList }: HeatPumpPartition): HeatPumpUnit[] => [
  ...(masterOutdoorList ?? []),
  ...(childPartitionList ?? []).flatMap(unitsIn),
]

/** The partitions in the filter of a list, by their codes. They count only units of the type that `only` gives. */
export const byCode = (only: () => MasterType | ''): TreeShape<HeatPumpPartition> => ({
  group(partition) {
    const { partitionCode, partitionName, childPartitionList, deviceTotalNum } = partition
    const type = only()
    return {
      id: isUnpartitioned(partition) ? UNPARTITIONED : (partitionCode ?? partition.id),
      name: partitionName,
      children: childPartitionList,
      total: type ? unitsIn(partition).filter(({ masterType }) => masterType === type).length : deviceTotalNum,
    }
  },
})

/** the records of the partitions by id: to rename one, the cloud wants its other fields back */
const known = new Map<string, HeatPumpPartition>()
function asGroup(partition: HeatPumpPartition): GroupNode {
  const { id, parentId, levelRelation: level, partitionName: name, deviceTotalNum: deviceTotal } = partition
  known.set(String(id), partition)
  return {
    id,
    parentId,
    level,
    name,
    deviceTotal,
    children: (partition.childPartitionList ?? []).map(asGroup),
    groupDeviceDtoList: (partition.masterOutdoorList ?? []).map((unit) => ({
      deviceNid: unit.nid,
      deviceName: unit.name,
      deviceSn: unit.sn,
    })),
  }
}

/** The partitions of a project with their units, in the shape of other groups. */
export async function unitsInPartitions({ projectId }: { projectId: string }) {
  const answer = await api.getHeatpumpGroupTree({ projectId, showUngroup: true, showUngroupDevice: true })
  return { ...answer, data: (answer.data ?? []).map(asGroup) }
}

const codesIn = (group: GroupNode): string[] => [
  known.get(String(group.id))?.partitionCode ?? '',
  ...(group.children ?? []).flatMap(codesIn),
]
/** What a deleted partition means for schedules: its units then stand in none. */
function scheduleWarning(group: GroupNode): Promise<string | undefined> {
  const codes = new Set(codesIn(group))
  return meansForSchedules(({ place }) => place.some((code) => codes.has(code)), '', codes)
}

/** How the page that manages groups shows and changes partitions. */
export const partitions = {
  deviceType: DEVICE_TYPE,
  async tree({ projectId }) {
    const answer = await api.getHeatpumpGroupTree({ projectId })
    return { ...answer, data: (answer.data ?? []).filter((one) => !isUnpartitioned(one)).map(asGroup) }
  },
  addGroup: ({ name: partitionName, projectId, parentId, level: levelRelation }) =>
    api.addHeatpumpArea({ projectId, partitionName, parentId: parentId ?? 0, levelRelation }),
  editGroup({ id, name: partitionName }) {
    const { parentId, levelRelation = 1, projectId = '' } = known.get(String(id)) ?? {}
    return api.updateHeatpumpArea({ id, partitionName, projectId, parentId, levelRelation })
  },
  deleteGroups: ([id]) => api.deleteHeatpumpArea({ partitionId: id! }),
  alsoMeans: scheduleWarning,
  nameByGroups: api.app_smartRename,
  nameRule: 'names.allowed',
  wrongName(name: string, old?: string) {
    if (!name) return t('page.heatpump.inputAreaName')
    return isNameAllowed(name, old) ? undefined : t('page.device.edit.specialCharacter')
  },
  deepest: 2,
  still: true,
  toTop: true,
  changed: partitionsChanged,
  words: {
    manage: 'page.heatpump.areaManage',
    all: 'page.heatpump.device.allArea',
    none: 'page.group.heatPump.empty',
    create: 'page.heatpump.addArea',
    nameNew: 'page.heatpump.addArea',
    nameOld: 'page.heatpump.editGroup',
    nameHint: 'page.heatpump.inputAreaName',
    edit: 'page.heatpump.editGroupName',
    takesGroups: 'page.heatpump.takesAreas',
    freesUnits: 'page.heatpump.freesUnits',
  },
} satisfies GroupCalls
