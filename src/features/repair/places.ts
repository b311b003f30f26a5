import type { FoundPlace } from '@/api/places'
import type { Route } from '@/config/pages'
import { t } from '@/locale'
import { handover } from '@/shell/events'
import { back, redirect, shell } from '@/shell/stack'

/** The address and the name of a place, since several places in a city may have the same name. */
export const wayTo = ({ name, address }: FoundPlace) =>
  address && !name.includes(address) && !address.includes(name) ? address + t('common.comma') + name : name
export const isSamePlace = (a: FoundPlace, b?: FoundPlace) =>
  !!b && wayTo(a) === wayTo(b) && a.latitude === b.latitude && a.longitude === b.longitude

/** The place that was chosen for a form. */
export const chosenPlace = handover<FoundPlace>('sel_repair_location')

/** The forms for which a place can be chosen on the map. */
const FORMS: Readonly<Record<string, Route>> = {
  zef: 'pages/repair/index',
  heatPump: 'pages/heatpump-fault/repairForm/index',
}

/** Goes back to the form with the place. If no form is open, a new one is opened. */
export function givePlace(place: FoundPlace, type: string) {
  chosenPlace.put(place)
  const form = FORMS[type] ?? FORMS.zef!
  const at = shell.stack.findLastIndex(({ route }) => route === form)
  if (at >= 0) back(shell.stack.length - 1 - at)
  else redirect(form, { addr: true })
}
