import { deletionOf } from '@/api/acting'
import { dialogs } from '@/shell/dialogs'
import { saidOf, spoken } from '../wizard/merging'
import type { Listed } from './CommandList.vue'
import type { ChipOf } from './words'

/** Asks before a command is taken out of a schedule that somebody fills in. */
export const sureToDrop = async ({ runTime, items }: Listed, chipOf: ChipOf) =>
  (await dialogs.confirm(deletionOf(saidOf({ runTime }, spoken(items, chipOf))))) === 'confirm'
