import { appEvent, handover } from '@/shell/events'
import { session } from '@/store/session'

/** Units were moved between groups or, with `deleted`, lost theirs: lists narrowed by groups ask again. */
export const groupsChanged = appEvent<{ deleted: boolean }>()

/** The units that the group page is to move. */
export const unitsToMove =
  handover<readonly { nid: string; deviceName: string; deviceSn?: string }[]>('check_data_with_param')

export const mayEditGroups = () => session.can('changeGroups')
export const mayNameUnits = () => session.can('nameUnits')

/** Groups belong to everybody in a project: who reaches only some of its units may move these, but change no group. */
export const reachesGroups = () => !session.project.value?.partly

/** Where a unit stands, from the top group down. */
export const placeOf = (groups?: readonly { name: string; level: number }[] | null) =>
  [...(groups ?? [])]
    .sort((a, b) => a.level - b.level)
    .map(({ name }) => name)
    .join(' ')
