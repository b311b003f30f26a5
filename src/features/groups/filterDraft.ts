import { computed, shallowRef, watch } from 'vue'
import type { groupsChanged } from './changes'
import { useTickTree, type Id, type TreeShape } from './tickTree'

/** What was chosen in a filter: its name, and the ids of all groups that it stands for. */
export interface Picked {
  name: string
  ids: readonly Id[]
}
export const idsOf = (picked: readonly Picked[]) => picked.flatMap(({ ids }) => ids)

/**
 * A filter while somebody changes it in its panels, with the groups to choose from. Choices that were not applied stay
 * in the panels until another filter is applied.
 */
export function useFilterDraft<F, G>(
  filter: () => F,
  {
    shape,
    groupsIn,
    changed,
    narrow,
  }: {
    shape: TreeShape<G>
    groupsIn(filter: F): readonly Picked[]
    /** tells of changes to these groups */
    changed: typeof groupsChanged
    narrow(groups: readonly Picked[]): void
  },
) {
  const draft = shallowRef(filter())
  const groups = shallowRef<readonly G[]>()
  const tree = useTickTree(() => groups.value ?? [], shape, { keeps: 'leaves' })
  watch(
    filter,
    (now) => {
      draft.value = now
      tree.ticked.value = new Set(idsOf(groupsIn(now)))
    },
    { immediate: true },
  )
  changed.on(({ deleted }) => {
    const named = groupsIn(filter())
    if (named.length) narrow(deleted ? [] : named)
  })
  return {
    draft,
    /** undefined while they load */
    groups,
    waits: computed(() => !groups.value),
    tree,
    /** the ticked groups; a group that is ticked in full takes the ids of all groups in it along */
    picked(): Picked[] {
      const found: { name: string; ids: Id[] }[] = []
      for (const node of tree.chosen.value) {
        if (node.parent && tree.mark(node.parent) === 'on') found.at(-1)!.ids.push(node.id)
        else
          found.push({
            name: tree
              .path(node)
              .map(({ name }) => name)
              .join(' '),
            ids: [node.id],
          })
      }
      return found
    },
    unfolded: shallowRef<ReadonlySet<Id>>(new Set()),
    /** how many units the ticked groups hold */
    marked: () => tree.level().reduce((sum, node) => sum + tree.count(node)[0], 0),
  }
}
