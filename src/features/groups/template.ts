import { appEvent } from '@/shell/events'

/** Other words for the levels of the groups are in use. */
export const templateChanged = appEvent()
