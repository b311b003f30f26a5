import { prove } from './prove'
import { staysTrue } from './rounds'

const coils = { name: 'fan-coils', who: 'frida', site: '1008', kind: 'fengjipanguan', holds: { AC_FCU: 10 } } as const

prove({
  ...coils,
  starts: ['pages/fcu/device-batch/index', 'pages/fcu/device/index', 'pages/fcu/topology/index'],
  makes: { schedule: 'pages/fcu/schedule-detail/index' },
  // many only blow air or choose their mode themselves, so that what works in some modes only is tried in others
  modes: ['2', '1', '3', '1', '7'],
})

staysTrue({
  ...coils,
  pages: [
    'pages/user/index',
    'pages/fcu/home/index',
    'pages/fcu/device/index',
    'pages/fcu/topology/index',
    'pages/fcu/group/index',
    'pages/fcu/schedule/index',
    'pages/fcu/report-list/index',
    'pages/fcu/event/index',
  ],
  ofUnit: ['pages/fcu/single-control/index'],
  ofSchedule: 'pages/fcu/schedule-detail/index',
  ofGroups: 'pages/fcu/group/index',
  ofName: 'pages/fcu/device-info/index',
})
