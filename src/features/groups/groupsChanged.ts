import { appEvent } from '@/shell/events'

/** Units were moved between groups or, with `deleted`, lost theirs: lists narrowed by groups ask again. */
export const groupsChanged = appEvent<{ deleted: boolean }>()
