import { shallowRef, watch } from 'vue'
import type { groupsChanged } from './changes'
import { useTickTree, type Id, type TreeShape } from './tickTree'

/**
 * A filter while it is being set, with the groups that it can name. What is chosen but not applied stays in its panels
 * until the list is narrowed in some other way.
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
    groupsIn(filter: F): readonly Id[]
    /** tells of changes to these groups */
    changed: typeof groupsChanged
    narrow(groups: readonly Id[]): void
  },
) {
  const draft = shallowRef(filter())
  const groups = shallowRef<readonly G[]>([])
  const tree = useTickTree(groups, shape, { keeps: 'leaves' })
  watch(
    filter,
    (now) => {
      draft.value = now
      tree.ticked.value = new Set(groupsIn(now))
    },
    { immediate: true },
  )
  changed.on(({ deleted }) => {
    const named = groupsIn(filter())
    if (named.length) narrow(deleted ? [] : named)
  })
  return {
    draft,
    groups,
    tree,
    unfolded: shallowRef<ReadonlySet<Id>>(new Set()),
    /** how many units the ticked groups hold */
    marked: () => tree.level().reduce((sum, node) => sum + tree.count(node)[0], 0),
  }
}
