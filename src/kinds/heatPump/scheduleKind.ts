import type { HeatPumpPartition, MasterType } from '@/api/calls/heatPump'
import { api } from '@/api/client'
import { unitTypeOf, type Group, type ScheduleKind, type UnitTree, type UnitType } from '@/features/schedules/kind'
import { t } from '@/locale'
import { commands } from './commands'
import { types } from './unit'

/** Heat pumps in the schedule wizard, alone or beside the indoor units of an integrated project. */

export const heatPumps = (type: MasterType): UnitType => ({
  short: types[type]!.text,
  ...unitTypeOf(commands[type]),
})

/** Schedules know heat pumps by their `sysId`. Types that are not `wanted` are listed, but cannot be chosen. */
const groupsFrom = (partitions: readonly HeatPumpPartition[], wanted: readonly string[]): Group[] =>
  partitions.map(({ id, partitionName, childPartitionList, masterOutdoorList }) => ({
    id,
    name: partitionName,
    groups: groupsFrom(childPartitionList ?? [], wanted),
    units: (masterOutdoorList ?? []).map(({ sysId, sn, name, masterType, controlEnable }) => ({
      ...{ nid: sysId, sn, name, type: masterType, controlEnable },
      barred: wanted.includes(masterType) ? undefined : t('schedule.notHere'),
    })),
  }))

export const heatPumpTree = (...wanted: MasterType[]): UnitTree => ({
  types: wanted,
  async load({ id: projectId }) {
    const { data } = await api.getHeatpumpGroupTree({ projectId, showUngroup: true, showUngroupDevice: true })
    return groupsFrom(data ?? [], wanted)
  },
})

export const schedules: ScheduleKind = {
  calls: {
    read: api.getById,
    conflicts: api.qryConflictSchedule,
    add: api.postScheduleAdd,
    update: api.postHPSchduleUpdate,
    remove: api.calendarDelete,
    enable: api.enableSchedule,
    enableCommand: api.enableScheduleTask,
    period: api.calendarPeriod,
  },
  page: 'pages/heatPump-schedule-detail/index',
  trees: [heatPumpTree('heatingUnit', 'heatingWaterUnit', 'moduleUnit')],
  types: {
    heatingUnit: heatPumps('heatingUnit'),
    heatingWaterUnit: heatPumps('heatingWaterUnit'),
    moduleUnit: heatPumps('moduleUnit'),
  },
  typeOf: ([type = '']) => type,
  oneType: true,
  usage: { page: 'SCHEDULE', prefix: 'ZEF' },
}
