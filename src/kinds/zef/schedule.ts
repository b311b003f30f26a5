/*
 * Gives the schedule feature what is particular to indoor units: their tree, their commands, the
 * cloud's calls and the page to open. A tree is loaded as nested nodes, which `groupsFrom`
 * reshapes level by level, with empty lists where a node has no children or units. `olderPages`
 * starts from `schedules` and replaces the page and the tree, and drops `usage` and `returned`.
 */
import type { GroupNode } from '@/api/calls/devices'
import { api } from '@/api/client'
import { unitTypeOf, type Group, type ScheduleKind, type Unit, type UnitTree } from '@/features/schedules/kind'
import { commands } from './commands'

/** The groups of a project in the shape that schedules need. */
export const groupsFrom = (nodes: readonly GroupNode[], type: string): Group[] =>
  nodes.map(({ id, name, children, groupDeviceDtoList }) => ({
    id,
    name,
    groups: groupsFrom(children ?? [], type),
    units: (groupDeviceDtoList ?? []).map((one): Unit => ({
      nid: one.deviceNid,
      sn: one.deviceSn ?? '',
      name: one.deviceName,
      type,
      vrfIndoorTypeName: one.vrfIndoorTypeName,
    })),
  }))

export const indoorTree: UnitTree = {
  types: ['indoor'],
  async load({ id: projectId, code: projectCode }) {
    const ask = { projectId, projectCode, deviceType: 'indoor', showUngroup: true }
    // The flag for units without a group goes out in two spellings, which must carry the same
    // value.
    const { data } = await api.getTreeWithDevice2({ ...ask, showUngroupDevice: true, showUnGroupDevice: true })
    return groupsFrom(data ?? [], 'indoor')
  },
}

/**
 * The integrated kind takes this too and adds a title.
 */
export const indoorUnits = unitTypeOf(commands)

/** The cloud's calls for the schedules of indoor units, also in integrated projects. */
export const calls: ScheduleKind['calls'] = {
  read: api.getById,
  conflicts: api.qryConflictSchedule,
  add: api.scheduleAdd,
  update: api.scheduleUpdate,
  remove: api.calendarDelete,
  enable: api.enableSchedule,
  enableCommand: api.enableScheduleTask,
  period: api.calendarPeriod,
}

export const schedules: ScheduleKind = {
  calls,
  page: 'pages/zef-schedule-detail/index',
  trees: [indoorTree],
  types: { indoor: indoorUnits },
  // There is only one type here, so the chosen units need not be looked at.
  typeOf: () => 'indoor',
  usage: { page: 'SCHEDULE', prefix: 'ZEF' },
  // `deviceType` is named without a value on purpose of its key: spread over another object, it
  // blanks the one that stood there.
  returned: ({ deviceTree }) => ({ _deviceTree: deviceTree, deviceType: undefined }),
}
/** The same for the older pages, which link to each other instead of the newer ones. */
export const olderPages: ScheduleKind = {
  ...schedules,
  page: 'pages/schedule/create/index',
  trees: [
    {
      types: ['indoor'],
      // This call is asked with the project's id alone, without its code, and with one spelling of
      // the flag.
      async load({ id: projectId }) {
        const ask = { projectId, deviceType: 'indoor', showUngroup: true, showUngroupDevice: true }
        return groupsFrom((await api.getTreeWithDevice(ask)).data ?? [], 'indoor')
      },
    },
  ],
  usage: undefined,
  returned: undefined,
}
