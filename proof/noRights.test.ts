import { asked } from '../cloud/asked'
import { setClock } from '../cloud/core/clock'
import { prove } from './prove'

prove({
  name: 'indoor units, for a floor colleague',
  who: 'jonas',
  site: '1001',
  kind: 'zef',
  holds: { indoor: 10 },
  starts: ['pages/zef-device-batch/index', 'pages/zef-device/index', 'pages/device/index', 'pages/shortcuts/index'],
  makes: { schedule: 'pages/zef-schedule-detail/index', shortcut: 'pages/shortcuts-detail/create/index' },
})

prove({
  name: 'chillers, for a colleague who may only switch them',
  who: 'jule',
  site: '1009',
  kind: 'water',
  holds: { chiller: 3 },
  starts: ['pages/water/device-control/index'],
  needs: 'controlChillers',
  nid: 'n1009-1',
  async long() {
    setClock(Date.parse('2026-12-20T10:00:00Z'))
    await asked('postChillerSendControlAuth', { projectCode: 'P1009' }, 'hanna')
  },
})
