/*
 * Describes schedules of fan-coils to the shared schedule screens: their calls, pages, texts and
 * the tree to choose units from. There is a single type, whose commands come from `./commands`.
 */
import { api } from '@/api/client'
import { unitTypeOf, type ScheduleKind } from '@/features/schedules/kind'
import { groupsFrom } from '../zef/schedule'
import { commands } from './commands'

/**
 * The tree, `types` and `typeOf` must agree on this key, or the commands of a unit would not be
 * found.
 */
const TYPE = 'AC_FCU'
export const schedules: ScheduleKind = {
  calls: {
    read: api.getByIdFCU,
    conflicts: api.qryConflictScheduleFCU,
    add: api.scheduleAddFCU,
    update: api.scheduleUpdateFCU,
    remove: api.calendarDeleteFCU,
    enable: api.enableScheduleFCU,
    enableCommand: api.enableScheduleTaskFCU,
    period: api.calendarPeriodFCU,
  },
  page: 'pages/fcu/schedule-detail/index',
  trees: [
    {
      types: [TYPE],
      // `groupsFrom` gets the type as well as the tree; an answer without data counts as an empty
      // tree.
      async load({ id: projectId, code: projectCode }) {
        const ask = { projectId, projectCode, deviceType: TYPE, showUngroup: true, showUngroupDevice: true }
        return groupsFrom((await api.getTreeWithDeviceFCU(ask)).data ?? [], TYPE)
      },
    },
  ],
  types: {
    [TYPE]: unitTypeOf(commands),
  },
  // The same type whatever is asked.
  typeOf: () => TYPE,
  bareHolidays: true,
  steps: [
    'pages.fcu.schedule-detail.components.basic.一基本信息',
    'pages.fcu.schedule-detail.components.deviceTree.二选择设备',
    'pages.fcu.schedule-detail.components.commandList.三添加指令',
  ],
  words: {
    add: 'pages.fcu.schedule-detail.components.commandList.添加控制指令',
    set: 'pages.fcu.schedule-detail.index.日程指令设置',
  },
  usage: { page: 'FCU_SCHEDULE', prefix: 'FCU' },
  // Hands back the tree alone, under the name `_deviceTree`.
  returned: ({ deviceTree }) => ({ _deviceTree: deviceTree }),
}
