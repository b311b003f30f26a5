/*
 * Loads the tree of a project's fan-coils for choosing what a member can reach, or an empty list
 * without data.
 */
import { api } from '@/api/client'
import type { ReachKind } from '@/features/members/reach'
import { wholeTree } from '../zef/members'

export const reach: ReachKind = {
  trees: [{ load: async ({ id, code }) => (await api.getTreeWithDeviceFCU(wholeTree(id, code, 'AC_FCU'))).data ?? [] }],
}
