/*
 * Proves the pages from which heat pumps are controlled and the making of a schedule, then runs
 * the rounds over the pages of the same site.
 */
import { prove } from './prove'
import { staysTrue } from './rounds'

const pumps = {
  name: 'heat pumps',
  who: 'otto',
  site: '1211',
  kind: 'heatPump',
  holds: { commercialHeatPump: 10 },
} as const

prove({
  ...pumps,
  starts: ['pages/heatPump-device-batch/index', 'pages/heatpump-remote-control/index', 'pages/heatPump-device/index'],
  makes: { schedule: 'pages/heatPump-schedule-detail/index' },
})

// A schedule is opened on its `create` page here, which is not the page that `makes` names above.
staysTrue({
  ...pumps,
  pages: [
    'pages/user/index',
    'pages/heatPump/index',
    'pages/heatPump-device/index',
    'pages/heatpump-remote-control/index',
    'pages/heatPump-schedule/index',
    'pages/heatpump-reports/report-list/index',
    'pages/heatpump-fault/real-time-fault/index',
  ],
  ofUnit: ['pages/heatPumpDevice/features/index'],
  ofSchedule: 'pages/heatPump-schedule/create/index',
  ofGroups: 'pages/heatpump-remote-control/group/index',
})
