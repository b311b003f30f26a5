import { appEvent } from '@/shell/events'

/** The code of the country that was picked in the list. */
export const countryChosen = appEvent<string>()
