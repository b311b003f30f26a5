import { prove } from './prove'

prove({
  name: 'heat pumps',
  who: 'otto',
  site: '1211',
  kind: 'heatPump',
  holds: { commercialHeatPump: 10 },
  starts: ['pages/heatPump-device-batch/index', 'pages/heatpump-remote-control/index', 'pages/heatPump-device/index'],
  makes: { schedule: 'pages/heatPump-schedule-detail/index' },
})
