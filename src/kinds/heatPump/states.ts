import { unitStates } from '@/features/home/counts'
import { projectKinds } from '..'

/** The states of heat pumps, by the names that the list of projects gives them. */
export const states = unitStates.map((state) => ({
  ...state,
  text: projectKinds.heatPump.states.find(({ code }) => code === state.code)?.text,
}))
