/*
 * Joins the schedules of indoor units and heat pumps into one kind. The trees offer the units,
 * `types` holds the commands for each type, and `typeOf` folds the chosen types into a single one
 * for the schedule. The list reads such a `deviceType` again for its tabs, tags and lines, so a
 * new type has to be known in all these places.
 */
import type { CalendarTask } from '@/api/calls/schedules'
import type { ScheduleKind } from '@/features/schedules/kind'
import { lines, usualLines } from '@/features/schedules/list/list'
import { t } from '@/locale'
import { heatPumps, heatPumpTree } from '../heatPump/scheduleKind'
import { calls, indoorTree, indoorUnits } from '../zef/schedule'

/** Schedules for rooms and heat pumps at once: each command goes to one type of units. */

const HEAT_PUMPS = ['heatingUnit', 'heatingWaterUnit', 'commercialHeatPump']
/**
 * Makes a test for tasks of one of the named types, shared by the tabs and the dots.
 */
const isFor =
  (...types: readonly string[]) =>
  ({ deviceType }: CalendarTask) =>
    types.includes(deviceType)

export const schedules: ScheduleKind = {
  calls,
  page: 'pages/zir-schedule-detail/index',
  trees: [
    { ...indoorTree, title: 'page.zir.fault.system1' },
    // module units have no commands here
    { ...heatPumpTree(['heatingUnit', 'heatingWaterUnit']), title: 'page.zir.schedule.heatingUnit' },
  ],
  types: {
    indoor: { ...indoorUnits, title: 'page.zir.fault.system1' },
    heatingUnit: { ...heatPumps('heatingUnit'), title: 'page.zir.scheduleDetail.heatingUnit' },
    heatingWaterUnit: { ...heatPumps('heatingWaterUnit'), title: 'page.zir.scheduleDetail.heatingWaterUnit' },
  },
  typeOf(types) {
    // Nothing chosen counts as 'indoor', and a single type stands for itself. 'heatingUnit' with
    // 'heatingWaterUnit' becomes 'commercialHeatPump'; any mix with 'indoor' becomes 'integrated'.
    const [first = 'indoor', second] = types
    if (!second) return first
    return types.has('indoor') ? 'integrated' : 'commercialHeatPump'
  },
  firstDecides: true,
  list: {
    tabs: [
      { key: 'all', text: 'page.schedule.all', has: () => true },
      { key: 'integrated', text: 'page.zir.schedule.integrated', has: isFor('integrated') },
      { key: 'indoor', text: 'page.zir.fault.system1', has: isFor('indoor') },
      { key: 'heating', text: 'page.zir.schedule.heatingUnit', has: isFor(...HEAT_PUMPS) },
    ],
    // Whatever is neither integrated nor indoor is taken for heat pumps.
    tagOf({ deviceType }) {
      if (deviceType === 'integrated') return { text: t('page.zir.schedule.integrated'), look: 'ok' }
      if (deviceType === 'indoor') return { text: t('page.zir.fault.system1') }
      return { text: t('page.zir.schedule.heatingUnit'), look: 'warn' }
    },
    linesOf(row) {
      const { deviceType, area, hpArea } = row
      if (deviceType === 'indoor') return usualLines(row)
      if (deviceType === 'integrated')
        return [
          lines.area(area, 'page.zir.fault.system1'),
          lines.area(hpArea, 'page.zir.schedule.heatingUnit'),
          lines.repeat(row),
        ]
      // 'commercialHeatPump' has no entry in `types`, so its line about the type is left out.
      // `schedules` may be read inside itself because this runs only when a row is drawn.
      const short = schedules.types[deviceType]?.short
      const type = short && { label: t('page.heatpump.device.masterType'), text: t(short) }
      return [...(type ? [type] : []), lines.area(hpArea), lines.repeat(row)]
    },
    // One dot for each side at most, however many tasks there are.
    dotsOf: ({ tasks }) => [
      ...(tasks.some(isFor('indoor')) ? ['var(--newTheme_blue5)'] : []),
      ...(tasks.some(isFor(...HEAT_PUMPS)) ? ['var(--newTheme_orange1)'] : []),
    ],
  },
  usage: { page: 'SCHEDULE', prefix: 'ZEF' },
  // Splits the one tree by type. Without a tree, the three parts are undefined rather than empty.
  returned({ deviceTree }) {
    const of = (type: string) => deviceTree?.filter(({ deviceType }) => deviceType === type)
    return {
      _deviceTree: of('indoor'),
      _heatingUnitDeviceTree: of('heatingUnit'),
      _heatingWaterUnitDeviceTree: of('heatingWaterUnit'),
    }
  },
}
