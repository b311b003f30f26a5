/*
 * Proves the control page of one chiller for two people, and runs the rounds over the pages of the
 * same site.
 */
import { asked } from '../cloud/asked'
import { setClock } from '../cloud/core/clock'
import { prove } from './prove'
import { staysTrue } from './rounds'
import type { Equipment } from './sequence'

const chillers = { name: 'chillers', who: 'hanna', site: '1009', kind: 'water', holds: { chiller: 3 } } as const

const control: Equipment = {
  ...chillers,
  starts: ['pages/water/device-control/index'],
  needs: 'controlChillers',
  nid: 'n1009-1',
  async long() {
    setClock(Date.parse('2026-12-20T10:00:00Z'))
    await asked('postChillerSendControlAuth', { projectCode: 'P1009' }, 'hanna')
  },
}
prove(control)
// Only the name and the person differ. `long` is taken over as it is, so it still sends its
// request as hanna.
prove({ ...control, name: 'chillers, for a colleague who may only switch them', who: 'jule' })

staysTrue({
  ...chillers,
  pages: [
    'pages/user/index',
    'pages/water/index',
    'pages/water-fault/index',
    'pages/water/running-log/index',
    'pages/water/healthReport/index',
  ],
  ofUnit: ['pages/water/device-detail/index', 'pages/water/device-control/index'],
})
