import { unitStates } from '@/features/home/counts'

/** The states of heat pumps. "3" is "off or standby" here, and only "off" in the cloud's dictionary. */
export const states = unitStates.map((state) =>
  state.code === '3' ? { ...state, text: 'pages.heatPump-device.filter.index.关机待机' as const } : state,
)
