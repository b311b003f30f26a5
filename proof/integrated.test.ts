import { prove } from './prove'

prove({
  name: 'an integrated project',
  who: 'theo',
  site: '1005',
  kind: 'zir',
  holds: { indoor: 7, commercialHeatPump: 8 },
  starts: ['pages/zir-device/index', 'pages/zef-device-batch/index', 'pages/heatPump-device-batch/index'],
  makes: { schedule: 'pages/zir-schedule-detail/index', shortcut: 'pages/shortcuts-detail/create/index' },
})
