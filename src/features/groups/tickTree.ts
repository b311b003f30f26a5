import { computed, shallowRef, toValue, type MaybeRefOrGetter, type Ref, type ShallowRef } from 'vue'

export type Id = string | number

/** How to read the records of a tree. Without `leaf` it holds no devices, and its lowest groups are ticked instead. */
export interface TreeShape<G, L = never> {
  group: (record: G) => {
    id: Id
    name: string
    children?: readonly G[] | null
    leaves?: readonly L[] | null
    /** the number of devices in it, where the tree does not list them */
    total?: number
  }
  leaf?: (record: L) => { id: Id; name: string; /** why it cannot be ticked */ barred?: string }
}

/** One place in the tree: a group or, with `leaf`, a device. */
export interface TreeNode<G, L = never> {
  readonly id: Id
  readonly name: string
  /** 1 at the top */
  readonly level: number
  readonly parent?: TreeNode<G, L>
  /** its devices first, then its groups */
  readonly children: readonly TreeNode<G, L>[]
  readonly group?: G
  readonly leaf?: L
  /** why it cannot be ticked; it is shown, but not counted */
  readonly barred?: string
  readonly total: number
}

export type Mark = 'on' | 'half' | 'off'

interface Rule {
  /**
   * "leaves": the devices are ticked, and a group's mark and count follow from them.
   * "nodes": each node has a tick of its own.
   */
  keeps: 'leaves' | 'nodes'
  /** nodes only: a tick passes on to all that is beneath */
  down?: boolean
  /** nodes only: ticking also ticks all that is above; unticking leaves it */
  up?: boolean
}

export interface TickTree<G, L = never> {
  /** may be set: `tree.ticked.value = new Set(ids)` */
  readonly ticked: ShallowRef<ReadonlySet<Id>>
  /** every node that is ticked in full, a group before what is in it */
  readonly chosen: Readonly<Ref<readonly TreeNode<G, L>[]>>
  /** there is something to tick, and all of it is ticked */
  readonly all: Readonly<Ref<boolean>>
  /** there is no device in it, whatever groups there are */
  readonly bare: Readonly<Ref<boolean>>
  /** devices are ticked, not groups */
  readonly hasLeaves: boolean
  toggle(place: Id | TreeNode<G, L>): void
  /** ticks all that the tree shows or, when all is ticked, none of it */
  toggleShown(): void
  mark(place: Id | TreeNode<G, L>): Mark
  /** ticked devices, and devices in all */
  count(place: Id | TreeNode<G, L>): [chosen: number, total: number]
  /** what stands directly in a group, or the top groups */
  level(group?: Id): readonly TreeNode<G, L>[]
  /** from the top group down to the place itself */
  path(place: Id | TreeNode<G, L>): TreeNode<G, L>[]
}

function grow<G, L>(records: readonly G[], shape: TreeShape<G, L>, parent?: TreeNode<G, L>): TreeNode<G, L>[] {
  const level = (parent?.level ?? 0) + 1
  return records.map((group) => {
    const { id, name, children, leaves, total = 0 } = shape.group(group)
    const below: TreeNode<G, L>[] = []
    const node = { id, name, level, parent, children: below, group, total, barred: undefined as string | undefined }
    if (shape.leaf) {
      for (const leaf of leaves ?? []) {
        const one = shape.leaf(leaf)
        below.push({ ...one, level: level + 1, parent: node, children: [], leaf, total: one.barred ? 0 : 1 })
      }
    }
    for (const child of grow(children ?? [], shape, node)) below.push(child)
    if (below.every(({ barred }) => barred)) node.barred = below[0]?.barred
    return node
  })
}

/**
 * Ticks in a tree of groups. The set of ticked ids is the only state; marks and counts are worked out from it, so that
 * it may be set before the tree has loaded, and ids that the tree does not show stay ticked.
 */
export function useTickTree<G, L = never>(
  records: MaybeRefOrGetter<readonly G[]>,
  shape: TreeShape<G, L>,
  { keeps, down = false, up = false }: Rule,
): TickTree<G, L> {
  type Node = TreeNode<G, L>
  const ticked = shallowRef<ReadonlySet<Id>>(new Set())
  const roots = computed(() => grow(toValue(records), shape))

  /** every place, a group before what is in it */
  const nodes = computed(() => below(roots.value))
  // a device and a group may have the same number
  const places = computed(() => {
    const groups = new Map<Id, Node>()
    const leaves = new Map<Id, Node>()
    for (const node of nodes.value) {
      const map = node.leaf === undefined ? groups : leaves
      if (!map.has(node.id)) map.set(node.id, node)
    }
    return { groups, leaves }
  })
  const at = (place: Id | Node): Node | undefined =>
    typeof place === 'object' ? place : (places.value.groups.get(place) ?? places.value.leaves.get(place))

  function below(some: readonly Node[], found: Node[] = []): Node[] {
    for (const node of some) {
      found.push(node)
      if (node.children.length) below(node.children, found)
    }
    return found
  }

  /** whether the node's own id is kept in the set */
  const isKept = (node: Node) =>
    keeps === 'nodes' || (shape.leaf ? node.leaf !== undefined && !node.barred : node.children.length === 0)

  interface Sum {
    mark: Mark
    chosen: number
    total: number
  }
  function sumOfLeaf(node: Node): Sum {
    const on = isKept(node) && ticked.value.has(node.id)
    return { mark: on ? 'on' : 'off', chosen: on && keeps === 'leaves' ? node.total : 0, total: node.total }
  }
  /** kept for groups only, since there can be thousands of leaves, of which few are on screen */
  const sums = computed(() => {
    const map = new Map<Node, Sum>()
    const sum = (node: Node): Sum => {
      if (node.leaf !== undefined) return sumOfLeaf(node)
      let [on, off, chosen, total] = [0, 0, 0, 0]
      for (const child of node.children) {
        const part = sum(child)
        if (part.mark !== 'off') on++
        if (part.mark !== 'on' && (part.total > 0 || !shape.leaf)) off++
        chosen += part.chosen
        total += part.total
      }
      const own = ticked.value.has(node.id)
      // with `down`, a ticked node with something unticked below it is only "half"
      const mark: Mark = isKept(node) ? (!own ? 'off' : down && off ? 'half' : 'on') : !on ? 'off' : off ? 'half' : 'on'
      if (!shape.leaf) total = node.total
      if (mark === 'on' && keeps === 'leaves') chosen = total
      const result: Sum = { mark, chosen, total }
      map.set(node, result)
      return result
    }
    roots.value.forEach(sum)
    return map
  })

  const sumOf = (node: Node | undefined) => node && (node.leaf === undefined ? sums.value.get(node) : sumOfLeaf(node))

  function set(some: Iterable<Node>, on: boolean) {
    const next = new Set(ticked.value)
    for (const node of some) {
      if (!isKept(node)) continue
      if (on) next.add(node.id)
      else next.delete(node.id)
    }
    ticked.value = next
  }

  const mark = (place: Id | Node): Mark => sumOf(at(place))?.mark ?? 'off'

  function path(place: Id | Node): Node[] {
    const way: Node[] = []
    for (let node = at(place); node; node = node.parent) way.unshift(node)
    return way
  }

  const chosen = computed(() =>
    nodes.value.filter((node) => (keeps === 'nodes' ? ticked.value.has(node.id) : mark(node) === 'on')),
  )
  const all = computed(() => {
    const kept = nodes.value.filter(isKept)
    return kept.length > 0 && kept.every((node) => ticked.value.has(node.id))
  })

  return {
    ticked,
    chosen,
    all,
    bare: computed(() => nodes.value.every(({ leaf }) => leaf === undefined)),
    hasLeaves: !!shape.leaf,
    mark,
    path,
    toggle(place) {
      const node = at(place)
      if (!node) return
      const on = keeps === 'nodes' ? !ticked.value.has(node.id) : mark(node) !== 'on'
      const reached = keeps === 'leaves' || down ? below([node]) : [node]
      set(up && on ? [...path(node), ...reached] : reached, on)
    },
    toggleShown: () => set(nodes.value, !all.value),
    count(place) {
      const sum = sumOf(at(place))
      return [sum?.chosen ?? 0, sum?.total ?? 0]
    },
    level: (group) => (group === undefined ? roots.value : (places.value.groups.get(group)?.children ?? [])),
  }
}
