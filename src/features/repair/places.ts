import type { FoundPlace } from '@/api/places'
import type { Route } from '@/config/pages'
import { handover } from '@/shell/events'
import { back, redirect, shell } from '@/shell/stack'

/** The place that was chosen for a form. */
export const chosenPlace = handover<FoundPlace>('sel_repair_location')

/** The forms that have a place chosen for them. */
const FORMS: Readonly<Record<string, Route>> = {
  zef: 'pages/repair/index',
  heatPump: 'pages/heatpump-fault/repairForm/index',
}

/** Goes back to the form as it was left, with the place; without one beneath, a new one begins. */
export function givePlace(place: FoundPlace, type: string) {
  chosenPlace.put(place)
  const form = FORMS[type] ?? FORMS.zef!
  const at = shell.stack.findLastIndex(({ route }) => route === form)
  if (at >= 0) back(shell.stack.length - 1 - at)
  else redirect(form, { addr: true })
}
