import type { HeatPumpPartition, MasterType } from '@/api/calls/heatPump'
import type { ScheduleForm } from '@/api/calls/schedules'
import { api } from '@/api/client'
import { unitTypeOf, type Group, type ScheduleKind, type UnitTree, type UnitType } from '@/features/schedules/kind'
import { t } from '@/locale'
import { commands } from './commands'
import { calls } from './schedule'
import { types } from './unit'

/** Heat pumps in the schedule wizard, alone or beside the indoor units of an integrated project. */

export const heatPumps = (type: MasterType): UnitType => ({
  short: types[type]!.text,
  ...unitTypeOf(commands[type]),
})

/** Schedules know heat pumps by their `sysId`. Types that are not `wanted` are listed, but cannot be chosen. */
const groupsFrom = (
  partitions: readonly HeatPumpPartition[],
  wanted: readonly string[],
  number: 'sn' | 'gatewaySn',
): Group[] =>
  partitions.map(({ id, partitionName, childPartitionList, masterOutdoorList }) => ({
    id,
    name: partitionName,
    groups: groupsFrom(childPartitionList ?? [], wanted, number),
    units: (masterOutdoorList ?? []).map(({ sysId, name, masterType, controlEnable, ...unit }) => ({
      ...{ nid: sysId, sn: unit[number], name, type: masterType, controlEnable },
      barred: wanted.includes(masterType) ? undefined : t('schedule.notHere'),
    })),
  }))

export const heatPumpTree = (wanted: readonly MasterType[], number: 'sn' | 'gatewaySn' = 'sn'): UnitTree => ({
  types: wanted,
  async load({ id: projectId }) {
    const { data } = await api.getHeatpumpGroupTree({ projectId, showUngroup: true, showUngroupDevice: true })
    return groupsFrom(data ?? [], wanted, number)
  },
})

/** their records know no days that are left out */
const unbroken =
  <R>(call: (form: ScheduleForm) => R) =>
  ({ excludeDate: _, ...form }: ScheduleForm) =>
    call(form)

const ALL = ['heatingUnit', 'heatingWaterUnit', 'moduleUnit'] as const

export const schedules: ScheduleKind = {
  calls: {
    read: api.getById,
    conflicts: unbroken(api.qryConflictSchedule),
    add: unbroken(api.postScheduleAdd),
    update: unbroken(api.postHPSchduleUpdate),
    remove: api.calendarDelete,
    enable: api.enableSchedule,
    enableCommand: api.enableScheduleTask,
    period: api.calendarPeriod,
  },
  page: 'pages/heatPump-schedule-detail/index',
  trees: [heatPumpTree(ALL)],
  types: {
    heatingUnit: heatPumps('heatingUnit'),
    heatingWaterUnit: heatPumps('heatingWaterUnit'),
    moduleUnit: heatPumps('moduleUnit'),
  },
  typeOf: ([type = '']) => type,
  oneType: true,
  unbroken: true,
  usage: { page: 'SCHEDULE', prefix: 'ZEF' },
  returned: ({ deviceTree }) => ({ _deviceTree: deviceTree }),
}

/** The same on a page of their own, which has its own calls. */
export const onePage: ScheduleKind = {
  ...schedules,
  calls: { ...schedules.calls, ...calls },
  page: 'pages/heatPump-schedule/create/index',
  trees: [heatPumpTree(ALL, 'gatewaySn')],
  usage: undefined,
  returned: undefined,
}
