/*
 * Proves the control of indoor units from six pages, with schedules and shortcuts being made, then
 * runs the rounds over the pages of the same site.
 */
import { prove } from './prove'
import { staysTrue } from './rounds'

/**
 * `as const` keeps 'zef' and the other values as literal types; without it they would widen to
 * string.
 */
const rooms = { name: 'indoor units', who: 'marta', site: '1001', kind: 'zef', holds: { indoor: 10 } } as const

// Each start matches the pattern of routes on which the user stays to tap; from other pages the
// user goes back.
prove({
  ...rooms,
  starts: [
    'pages/zef-device-batch/index',
    'pages/remote-control/index',
    'pages/zef-device/index',
    'pages/device/index',
    'pages/remote-control/group/index',
    'pages/zef-topology/index',
  ],
  makes: { schedule: 'pages/zef-schedule-detail/index', shortcut: 'pages/shortcuts-detail/create/index' },
})

staysTrue({
  ...rooms,
  pages: [
    'pages/user/index',
    'pages/zef/index',
    'pages/home/index',
    'pages/zef-device/index',
    'pages/device/index',
    'pages/remote-control/index',
    'pages/zef-topology/index',
    'pages/zef-group/index',
    'pages/zef-schedule/index',
    'pages/schedule/home/index',
    'pages/shortcuts/index',
    'pages/reports/report-list/index',
    'pages/zef-event/index',
    'pages/zef-energy-main/index',
  ],
  ofUnit: ['pages/zef-single-control/index'],
  ofSchedule: 'pages/zef-schedule-detail/index',
  ofShortcut: 'pages/shortcuts-detail/create/index',
  ofGroups: 'pages/zef-group/index',
  ofName: 'pages/device/features/index',
})
