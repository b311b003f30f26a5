import { handover } from '@/shell/events'
import type { homeToDevices } from '@/store/units'

/** What a home page wants the list of heat pumps to show. */
export const homeToHeatPumps: typeof homeToDevices = handover('home_to_device_params_heatpump')
