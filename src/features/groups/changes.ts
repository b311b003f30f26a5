import { appEvent, handover } from '@/shell/events'
import { kinds } from '@/config/kinds'
import type { Right } from '@/config/rights'
import { session } from '@/store/session'

/** Units were moved between groups or, with `deleted`, lost theirs: lists narrowed by groups ask again. */
export const groupsChanged = appEvent<{ deleted: boolean }>()

/** The units that the group page is to move. */
export const unitsToMove =
  handover<readonly { nid: string; deviceName: string; deviceSn?: string }[]>('check_data_with_param')

const allowed = (right: Right, unit?: Held) =>
  !!(session.kind.value && kinds[session.kind.value].openNames) || session.can(right, unit)
type Held = Parameters<typeof session.can>[1]
/** any units of the project, or this one */
export const mayNameUnits = (unit?: Held) => allowed('nameUnits', unit)
export const mayMoveUnits = (unit?: Held) => allowed('changeGroups', unit)

/** Groups belong to everybody in a project: who may move some of its units cannot change them yet. */
export const mayEditGroups = () => session.canForAll('changeGroups') ?? mayMoveUnits()
/** The same for naming all units of a group. */
export const mayNameGroups = () => session.canForAll('nameUnits') ?? mayNameUnits()

/** Where a unit stands, from the top group down. */
export const placeOf = (groups?: readonly { name: string; level: number }[] | null) =>
  [...(groups ?? [])]
    .sort((a, b) => a.level - b.level)
    .map(({ name }) => name)
    .join(' ')
