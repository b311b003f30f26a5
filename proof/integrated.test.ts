/*
 * Proves a project that has indoor units and heat pumps together, from the pages of both, then
 * runs the rounds over its pages.
 */
import { prove } from './prove'
import { staysTrue } from './rounds'

const hotel = {
  name: 'an integrated project',
  who: 'theo',
  site: '1005',
  kind: 'zir',
  holds: { indoor: 7, commercialHeatPump: 8 },
} as const

prove({
  ...hotel,
  starts: ['pages/zir-device/index', 'pages/zef-device-batch/index', 'pages/heatPump-device-batch/index'],
  makes: { schedule: 'pages/zir-schedule-detail/index', shortcut: 'pages/shortcuts-detail/create/index' },
})

// No page of a single unit, of groups or of names is given here, unlike for indoor units alone.
staysTrue({
  ...hotel,
  pages: [
    'pages/user/index',
    'pages/zef/index',
    'pages/zir-device/index',
    'pages/zir-schedule/index',
    'pages/shortcuts/index',
    'pages/reports/report-list/index',
    'pages/zef-event/index',
  ],
  ofSchedule: 'pages/zir-schedule-detail/index',
  ofShortcut: 'pages/shortcuts-detail/create/index',
})
