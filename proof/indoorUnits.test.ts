import { prove } from './prove'

prove({
  name: 'indoor units',
  who: 'marta',
  site: '1001',
  kind: 'zef',
  holds: { indoor: 10 },
  starts: [
    'pages/zef-device-batch/index',
    'pages/remote-control/index',
    'pages/zef-device/index',
    'pages/device/index',
    'pages/remote-control/group/index',
  ],
  makes: { schedule: 'pages/zef-schedule-detail/index', shortcut: 'pages/shortcuts-detail/create/index' },
})
