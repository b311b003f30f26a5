import { appEvent, handover } from '@/shell/events'
import { open } from '@/shell/stack'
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

/** Gives a function that lists what is ticked on a page of its own. `heard` is told what is left of it afterwards. */
export function useReview(heard: (left: readonly Id[]) => void) {
  let reviewing = false
  devicesReviewed.on((left) => {
    if (reviewing) heard(left)
    reviewing = false
  })
  return (groups: readonly ReviewGroup[], fixed = false) => {
    reviewing = !fixed
    devicesToReview.put(groups)
    open('pages/selected-devices/index', fixed ? { fixed: 1 } : undefined)
  }
}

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
