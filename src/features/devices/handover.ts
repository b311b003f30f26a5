import { tellChange } from '@/api/fresh'
import { appEvent, handover } from '@/shell/events'

/** What a home page wants the device tab to show: the fields of the kind's filter that it has counted by. */
export const homeToDevices = handover<Record<string, unknown>>('home_to_device_params')

/** For the address of a page that begins with the filter of a list. */
export const filterQuery = (filter: object) => {
  const held = Object.entries(filter as Record<string, string | readonly unknown[]>).filter(([, { length }]) => length)
  return { filter: JSON.stringify(Object.fromEntries(held)) }
}

/** A unit has carried out a command: lists that show it ask for it again. */
export const unitChanged = appEvent<{ nid: string }>()

/** Many units were commanded or named at once: lists have to ask for theirs again. */
export const unitsChanged = appEvent()

// whatever else shows them asks again too
unitChanged.on(() => tellChange())
unitsChanged.on(() => tellChange({ obeyed: true }))

/** The units that the next page is to command. */
export const chosenUnits = handover<readonly { nid: string; name?: string }[]>('control_device_info')
