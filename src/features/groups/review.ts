import { appEvent, handover } from '@/shell/events'
import type { Id, TickTree, TreeNode } from './tickTree'

/** A group with the devices that were ticked in it; groups without any are left out. */
export interface ReviewGroup {
  id: Id
  name: string
  devices: readonly { id: Id; name: string }[]
  groups: readonly ReviewGroup[]
}

/** What is ticked in a picker, for the page that lists it and can remove some of it. */
export const devicesToReview = handover<readonly ReviewGroup[]>('selected_group')
/** The ids of the devices that are still ticked when that page is left. */
export const devicesReviewed = appEvent<readonly Id[]>()

/** The part of a tree that is ticked. */
export function tickedPart<G, L>(tree: TickTree<G, L>): ReviewGroup[] {
  const part = (nodes: readonly TreeNode<G, L>[]): ReviewGroup[] =>
    nodes
      .filter((node) => node.leaf === undefined && tree.mark(node) !== 'off')
      .map(({ id, name, children }) => ({
        id,
        name,
        devices: children
          .filter((node) => node.leaf !== undefined && tree.mark(node) === 'on')
          .map(({ id, name }) => ({ id, name })),
        groups: part(children),
      }))
  return part(tree.level())
}
