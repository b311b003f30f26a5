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

const idsIn = (groups: readonly ReviewGroup[]): Id[] =>
  groups.flatMap((group) => [...group.devices.map(({ id }) => id), ...idsIn(group.groups)])
/** Gives a function that lists what is ticked on a page of its own. `heard` is told what was taken out there. */
export function useReview(heard: (taken: ReadonlySet<Id>) => void) {
  let reviewed: readonly Id[] | undefined
  devicesReviewed.on((left) => {
    const kept = new Set(left)
    if (reviewed) heard(new Set(reviewed.filter((id) => !kept.has(id))))
    reviewed = undefined
  })
  return (groups: readonly ReviewGroup[], fixed = false) => {
    reviewed = fixed ? undefined : idsIn(groups)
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
