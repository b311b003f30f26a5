import type { GroupNode } from '@/api/calls/devices'
import type { TextKey } from '@/locale'

/** The devices of a project to which a member can be given access. */
export interface ReachKind {
  /** groups with their units; a title where there are several trees */
  trees: readonly { title?: TextKey; load(project: { id: string; code: string }): Promise<readonly GroupNode[]> }[]
  /** outdoor units can be given too, all at once */
  outdoor?: true
}
