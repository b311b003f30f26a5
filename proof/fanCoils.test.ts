import { prove } from './prove'

prove({
  name: 'fan-coils',
  who: 'frida',
  site: '1008',
  kind: 'fengjipanguan',
  holds: { AC_FCU: 10 },
  starts: ['pages/fcu/device-batch/index', 'pages/fcu/device/index'],
  makes: { schedule: 'pages/fcu/schedule-detail/index' },
})
