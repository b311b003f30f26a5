import { appEvent, handover } from '@/shell/events'
import type { Right } from '@/config/rights'
import { session } from '@/store/session'

/** Groups were renamed or deleted, or units moved between them: lists that are filtered by groups load again. */
export const groupsChanged = appEvent()

/** The units that the group page is to move. */
export const unitsToMove =
  handover<readonly { nid: string; deviceName: string; deviceSn?: string }[]>('check_data_with_param')

const allowed = (right: Right, unit?: Held) => !!session.row.value?.openNames || session.can(right, unit)
type Held = Parameters<typeof session.can>[1]
/** without `unit`: whether the user may name any units of the project */
export const mayNameUnits = (unit?: Held) => allowed('nameUnits', unit)
export const mayMoveUnits = (unit?: Held) => allowed('changeGroups', unit)

/** Groups are shared by everybody in a project: changing them needs the right for all its units, not only for some. */
export const mayEditGroups = () => session.canForAll('changeGroups') ?? mayMoveUnits()
/** Naming all units of a group needs the right for all units of the project, too. */
export const mayNameGroups = () => session.canForAll('nameUnits') ?? mayNameUnits()

/** Where a unit stands, from the top group down. */
export const placeOf = (groups?: readonly { name: string; level: number }[] | null) =>
  [...(groups ?? [])]
    .sort((a, b) => a.level - b.level)
    .map(({ name }) => name)
    .join(' ')
