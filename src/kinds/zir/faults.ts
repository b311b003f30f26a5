import { api } from '@/api/client'
import type { EventKind } from '@/features/faults/events'
import { orderHeatPumpRepair } from '../heatPump/repair'
import { all, events as zef } from '../zef/faults'

const HEAT_PUMPS = 'commercialHeatPump'

/** The same as for indoor units, with the faults and messages of heat pumps among them. */
export const events: EventKind = {
  ...zef,
  // only air conditioning is sure to be told by its type
  other: ({ devType = '' }, chip) =>
    chip === HEAT_PUMPS || !['indoor', 'outdoor'].includes(devType)
      ? { detail: 'pages/heatpump-fault/fault-detail/index', repair: orderHeatPumpRepair }
      : undefined,
  chips: [
    all,
    { ...zef.chips[1]!, label: 'page.zir.fault.indoor' },
    { ...zef.chips[2]!, label: 'page.zir.fault.outdoor' },
    {
      code: HEAT_PUMPS,
      label: 'page.zir.heatpump',
      ask: { deviceType: HEAT_PUMPS },
      count: 'commercialHeatPumpCount',
    },
  ],
  messages: {
    ...zef.messages,
    counts: api.countBySysType,
    chips: [
      { code: '', label: 'page.device.all', count: 'total' },
      { code: 'zef', label: 'page.zir.fault.system1', sysType: 'vrf', count: 'vrfCount' },
      {
        code: 'heatpump',
        label: 'page.zir.heatpump',
        sysType: HEAT_PUMPS,
        count: 'commercialHeatPumpCount',
      },
    ],
  },
}
