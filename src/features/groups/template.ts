import { appEvent } from '@/shell/events'

/** The company uses other names for the levels of its groups. */
export const templateChanged = appEvent()
