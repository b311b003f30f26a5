import { computed, ref, shallowRef, watch } from 'vue'
import { mergedChoice } from '@/api/merge'
import { t } from '@/locale'
import { toast } from '@/shell/notices'
import { usePage } from '@/shell/page'
import { same } from '@/utils/same'
import { listed } from '@/utils/words'
import type { groupsChanged } from './changes'
import { useTickTree, type Id, type TreeNode, type TreeShape } from './tickTree'

/** What was chosen in a filter: its name, and the ids of all groups that it stands for. */
export interface Picked {
  name: string
  ids: readonly Id[]
}
export const idsOf = (picked: readonly Picked[]) => picked.flatMap(({ ids }) => ids)

/** "Ungrouped" is no group that can be deleted: it is only not listed while no unit stands there. */
const isUngrouped = (id: Id) => Number(id) < 0

/**
 * A filter while somebody changes it in its panels, with the groups to choose from in its `field`. What they have chosen
 * stays in the panels until it is applied, and is applied in all of them at once. `F` holds nothing but lists and texts.
 */
export function useFilterDraft<K extends string, F extends Record<K, readonly Picked[]>, G>(
  filter: () => F,
  field: K,
  {
    shape,
    load,
    changed,
    narrow,
  }: {
    shape: TreeShape<G>
    load(): Promise<readonly G[]>
    /** tells of changes to these groups */
    changed: typeof groupsChanged
    narrow(part: Partial<F>): void
  },
) {
  const draft = shallowRef(filter())
  const groups = shallowRef<readonly G[]>()
  const tree = useTickTree(() => groups.value ?? [], shape, { keeps: 'leaves' })
  tree.ticked.value = new Set(idsOf(filter()[field]))
  // another panel, chip or search has narrowed the list: only what that was about changes here
  watch(filter, (now, before) => {
    const isNew = (name: string) => !same(now[name as K], before[name as K])
    draft.value = { ...draft.value, ...Object.fromEntries(Object.entries(now).filter(([name]) => isNew(name))) }
    const ids = { base: idsOf(before[field]), mine: [...tree.ticked.value], now: idsOf(now[field]) }
    tree.ticked.value = new Set(mergedChoice(ids))
  })

  const below = (node: TreeNode<G>): Id[] => [node.id, ...node.children.flatMap(below)]
  const isFull = ({ id, children }: TreeNode<G>, ids: ReadonlySet<Id>): boolean =>
    children.length ? children.every((one) => isFull(one, ids)) : ids.has(id)
  /** groups by their ids; one that is there in full takes all groups in it along */
  const pickedOf = (ids: ReadonlySet<Id>, level = tree.level()): Picked[] =>
    level.flatMap((node) => {
      if (!isFull(node, ids)) return pickedOf(ids, node.children)
      const names = tree.path(node).map(({ name }) => name)
      return { name: names.join(' '), ids: below(node) }
    })

  const nodeOf = (id: Id) => tree.path(id).at(-1)
  const unlisted = ({ ids }: Picked) => !ids.some(nodeOf)
  const isEmpty = (one: Picked) => unlisted(one) && one.ids.some(isUngrouped)

  /** the groups that have left the filter, until somebody sees its list */
  const gone = ref<readonly string[]>([])
  const { shown } = usePage()
  watch([shown, gone], ([isShown, names]) => {
    if (!isShown || !names.length) return
    gone.value = []
    toast(t('page.group.leftFilter', { names: listed(names) }), 4000)
  })
  /** Loads the groups, and gives those of the filter as they are now: with new names, and with new groups in them. */
  async function look(): Promise<readonly Picked[]> {
    const answer = await load().catch(() => undefined)
    // without one the old groups stay, and are asked for again when their panel is next opened
    groups.value = answer ?? groups.value ?? []
    const held = filter()[field]
    if (!answer) return held
    const lost = held.filter((one) => unlisted(one) && !isEmpty(one))
    if (lost.length) gone.value = lost.map(({ name }) => name)
    const nodes = idsOf(held).flatMap((id) => nodeOf(id) ?? [])
    return [...held.filter(isEmpty), ...pickedOf(new Set(nodes.flatMap(below)))]
  }
  const narrowTo = (now: readonly Picked[]) => narrow({ [field]: now } as unknown as Partial<F>)
  // units may have been moved: the list asks again in any case
  changed.on(async () => filter()[field].length && narrowTo(await look()))

  const chosen = computed((): F => {
    if (!groups.value) return draft.value
    const { value: ids } = tree.ticked
    const held: readonly Picked[] = draft.value[field]
    const empty = held.filter((one) => isEmpty(one) && one.ids.some((id) => ids.has(id)))
    return { ...draft.value, [field]: [...empty, ...pickedOf(ids)] }
  })
  return {
    /** all but the groups, which are ticked in the `tree` */
    draft,
    tree,
    /** the filter that the panels show */
    chosen,
    waits: computed(() => !groups.value),
    unfolded: shallowRef<ReadonlySet<Id>>(new Set()),
    /** how many units the ticked groups hold */
    marked: () => tree.level().reduce((sum, node) => sum + tree.count(node)[0], 0),
    /** the panel of the groups is opened: another page, or a colleague, may have changed them */
    async open() {
      const now = await look()
      if (!same(now, filter()[field])) narrowTo(now)
    },
    apply: () => narrow(chosen.value),
    /** empties these fields, and applies the others */
    clear(fields: Partial<F>) {
      draft.value = { ...draft.value, ...fields }
      if (field in fields) tree.ticked.value = new Set()
      narrow({ ...chosen.value, ...fields })
    },
  }
}
