import type { AirUnits } from '@/features/airUnits/airUnits'
import { units } from './devices'

/** Indoor units as the older pages show them: the same lists, with pages of their own behind them. */
export const olderUnits: AirUnits = {
  ...units,
  pages: {
    ...units.pages,
    choose: 'pages/remote-control/index',
    command: 'pages/remote-control/batchControl/index',
  },
  pageOf: (unit) => (unit.isSlaveSystemDxIndoor ? units.pageOf(unit) : 'pages/remote-control/control/index'),
}
