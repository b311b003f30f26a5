import { computed, ref } from 'vue'
import { CallError } from '@/api/client'
import { useLoad } from '@/api/load'
import { useTickTree } from '@/features/groups/tickTree'
import { session } from '@/store/session'
import { sameChoice } from '@/utils/same'
import { groupsOfUnits, type Group, type ScheduleKind, type Unit, type UnitTree } from '../kind'

export function* unitsIn(groups: readonly Group[]): Generator<Unit> {
  for (const group of groups) {
    yield* group.units
    yield* unitsIn(group.groups)
  }
}

/** The groups with their `wanted` units only, without groups that have none. */
export const groupsWith = (groups: readonly Group[], wanted: (unit: Unit) => boolean): Group[] =>
  groups
    .map((one) => ({ ...one, groups: groupsWith(one.groups, wanted), units: one.units.filter(wanted) }))
    .filter((one) => one.units.length || one.groups.length)

/** One tree to choose units from. What is ticked may be set before it has loaded. */
function useTree(tree: UnitTree, alone: boolean, only: () => string | undefined) {
  /** loads once; without an answer it is asked for again by itself */
  const { data, busy, failed, run } = useLoad(async (): Promise<{ data: readonly Group[] }> => {
    const project = session.project.value
    if (!project) throw new CallError('no project', {})
    return { data: data.value ?? (await tree.load(project)) }
  })
  const state = computed(() =>
    data.value
      ? ('ready' as const)
      : busy.value
        ? ('loading' as const)
        : failed.value
          ? ('failed' as const)
          : undefined,
  )
  const load = async () => {
    if (!data.value && !busy.value) await run()
  }
  const groups = computed(() => {
    const loaded = data.value ?? []
    return only() === undefined ? loaded : groupsWith(loaded, ({ type }) => type === only())
  })
  const on = ref(alone)
  const ticks = useTickTree(groups, groupsOfUnits, { keeps: 'leaves' })
  const units = computed(() => {
    const able = [...unitsIn(groups.value)].filter(({ barred }) => !barred)
    return [...new Map(able.map((unit) => [unit.nid, unit])).values()]
  })
  /** what is ticked before the user changes it */
  let given = ticks.ticked.value

  return {
    ...tree,
    ticks,
    state,
    on,
    load,
    /** it has no units, of whatever type */
    bare: computed(() => state.value === 'ready' && unitsIn(data.value ?? []).next().done === true),
    chosen: computed(() => units.value.filter(({ nid }) => ticks.ticked.value.has(nid))),
    touched: () => !sameChoice(given, ticks.ticked.value),
    /** ticks exactly these */
    choose(nids: readonly string[]) {
      given = ticks.ticked.value = new Set(nids)
      if (!alone) on.value = nids.length > 0
    },
  }
}
export type ChosenTree = ReturnType<typeof useTree>

/** The units that a schedule is for; `only` names their type where it is for one. */
export function useUnits(kind: ScheduleKind, only: () => string | undefined) {
  const trees = kind.trees.map((tree) => useTree(tree, kind.trees.length === 1, only))
  const chosen = computed(() => trees.flatMap((tree) => tree.chosen.value))
  return {
    trees,
    chosen,
    load: () => Promise.all(trees.map((tree) => tree.load())),
    ready: computed(() => trees.every(({ state }) => state.value === 'ready')),
    /** the project has no devices for which a schedule could be made */
    bare: computed(() => !!trees.length && trees.every(({ bare }) => bare.value)),
    of: (type: string) => chosen.value.filter((unit) => unit.type === type),
  }
}
export type Units = ReturnType<typeof useUnits>
