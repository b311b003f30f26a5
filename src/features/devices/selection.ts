import { computed, markRaw, reactive, ref, shallowRef, watch } from 'vue'
import { unitsTold } from '@/store/units'

/**
 * The units that a user has chosen for a command. Each is held by itself, also after "select all", so that exactly
 * those units are commanded that are counted and named on the screen. Another filter empties the choice, and a unit
 * that leaves the list leaves the choice as well.
 */
export function useSelection<R extends { nid: string }>({
  selectable,
  matches,
  list,
}: {
  /** whether a unit can be chosen; the `first` chosen one can decide which others may join it */
  selectable(unit: R, first?: R): boolean
  /** every unit under the present filter, loaded or not */
  matches(): Promise<readonly R[]>
  /** the list in which they are ticked */
  list: { readonly rows: readonly R[]; readonly state: string; readonly stale: boolean; readonly filter: object }
}) {
  const chosen = shallowRef<ReadonlyMap<string, R>>(new Map())
  const missed = shallowRef<readonly R[]>([])
  const filling = ref(false)
  const following = ref(false)
  const possible = ref<number>() // how many units "select all" has found
  let run = 0
  let looks = 0
  let meant = new Map<string, R>() // all units that were chosen, also those that have dropped out since
  // chosen units that are not among the loaded rows, but may come further down
  let away: ReadonlySet<string> = new Set()
  const first = computed(() => chosen.value.values().next().value)
  const told = new Set<string>() // units that were commanded since: nobody needs to be told that these leave the list
  unitsTold.on(() => chosen.value.forEach((_, nid) => told.add(nid)))
  const lost = computed(() => {
    const { value: now } = chosen
    if (following.value) return []
    return [...meant.values()].filter((unit) => !now.has(unit.nid) && !(told.has(unit.nid) && selectable(unit)))
  })
  const whole = computed(() => chosen.value.size > 0 && chosen.value.size === possible.value)

  function put(next: ReadonlyMap<string, R>) {
    run++ // ignores the answer to a `selectAll` that is under way
    filling.value = false
    chosen.value = next
    if (next.size) return
    missed.value = []
    mean(next)
  }
  function mean(units: ReadonlyMap<string, R>) {
    meant = new Map(units)
    told.clear()
  }
  function found(all: readonly R[]) {
    const { value: one } = first
    const able = all.filter((unit) => selectable(unit, one))
    missed.value = all.filter((unit) => !selectable(unit))
    possible.value = able.length
    return able
  }

  /** whether the list was loaded again, and did not only get a further page */
  const renewed = (rows: readonly R[], before: readonly R[]) =>
    rows !== before && !(rows.length > before.length && rows[0] === before[0])

  /**
   * Follows a list that was loaded again: takes over its newer records, and looks up the chosen units that are not in
   * it.
   */
  async function follow(rows: readonly R[]) {
    const mine = ++looks
    const wasWhole = whole.value
    const seen = new Map(rows.map((unit) => [unit.nid, unit]))
    const before = [...chosen.value.keys(), ...away]
    away = new Set(before.filter((nid) => !seen.has(nid)))
    const renew = (units: readonly R[]) => units.forEach((unit) => meant.has(unit.nid) && meant.set(unit.nid, unit))
    const choose = (units: readonly R[]) =>
      (chosen.value = new Map(units.filter((unit) => selectable(unit, first.value)).map((unit) => [unit.nid, unit])))
    renew(rows)
    choose(before.flatMap((nid) => seen.get(nid) ?? []))
    missed.value = missed.value.map((unit) => seen.get(unit.nid) ?? unit).filter((unit) => !selectable(unit))
    possible.value = undefined

    let all = list.state === 'noMore' ? rows : undefined
    following.value = !all && away.size > 0
    if (following.value) {
      all = await matches().catch(() => []) // units that cannot be looked up are no longer chosen
      if (mine !== looks) return
      renew(all)
      choose([...chosen.value.values(), ...all.filter(({ nid }) => away.has(nid))])
    }
    stopFollowing()
    if (wasWhole && all) found(all)
  }
  function stopFollowing() {
    looks++
    away = new Set()
    following.value = false
  }
  function clear() {
    stopFollowing()
    possible.value = undefined
    put(new Map())
  }
  watch(() => list.filter, clear, { flush: 'sync' })
  watch(
    () => list.rows,
    (rows, before) => {
      if ((chosen.value.size || away.size) && renewed(rows, before)) void follow(rows)
    },
  )

  return reactive({
    list: computed(() => markRaw([...chosen.value.values()])), // raw, since there can be thousands
    count: computed(() => chosen.value.size),
    first,
    /** it is not known yet which units are chosen */
    filling: computed(() => filling.value || following.value),
    /** units are chosen, and the screen shows which: they can be commanded */
    ready: computed(() => chosen.value.size > 0 && !filling.value && !following.value && !list.stale),
    all: computed(() => {
      const { size } = chosen.value
      if (!size || whole.value) return size > 0
      if (list.stale || list.state !== 'noMore' || size > list.rows.length) return false
      return list.rows.every((unit) => chosen.value.has(unit.nid) || !selectable(unit, first.value))
    }),
    /** "select all" has chosen them, and none was taken out: the filter is meant, not only these units */
    whole,
    /** matching units that "select all" had to leave out, and chosen ones that have dropped out since */
    missed: computed(() => [...new Map([...lost.value, ...missed.value].map((unit) => [unit.nid, unit])).values()]),
    has: (nid: string) => chosen.value.has(nid),

    toggle(unit: R) {
      const next = new Map(chosen.value)
      if (!next.delete(unit.nid)) {
        if (!selectable(unit, first.value)) return
        next.set(unit.nid, unit)
        meant.set(unit.nid, unit)
      } else meant.delete(unit.nid)
      told.delete(unit.nid)
      put(next)
    },
    clear,
    async selectAll() {
      const mine = ++run
      filling.value = true
      try {
        let rows: readonly R[]
        let all: readonly R[]
        do {
          rows = list.rows
          all = await matches()
        } while (mine === run && renewed(list.rows, rows)) // once more if the list was loaded again meanwhile
        if (mine !== run) return
        // if the whole list is loaded, only what it shows is chosen, and no unit that has come to match since
        const shown = list.state === 'noMore' && !list.stale && new Set(rows.map(({ nid }) => nid))
        if (shown) all = all.filter(({ nid }) => shown.has(nid))
        stopFollowing()
        const able = new Map(found(all).map((unit) => [unit.nid, unit]))
        mean(able)
        put(able)
      } finally {
        if (mine === run) filling.value = false
      }
    },
  })
}
