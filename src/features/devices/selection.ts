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
  /**
   * What has become of the units that were meant: "sought" are chosen ones that are not among the rows of a list that
   * was loaded again, but may come further down; "barred" ones match, but "select all" had to leave them out.
   */
  interface Meant {
    readonly unit: R
    readonly fate: 'chosen' | 'sought' | 'dropped' | 'barred'
    /** nobody needs to be told that it leaves the list */
    commanded?: boolean
  }
  const meant = shallowRef<ReadonlyMap<string, Meant>>(new Map())
  const those = (...fates: Meant['fate'][]) => [...meant.value.values()].filter(({ fate }) => fates.includes(fate))
  const chosen = computed(() => new Map(those('chosen').map(({ unit }) => [unit.nid, unit])))
  const first = computed(() => chosen.value.values().next().value)
  const following = computed(() => those('sought').length > 0)
  const filling = ref(false)
  const possible = ref<number>() // how many units "select all" has found
  const whole = computed(() => chosen.value.size > 0 && chosen.value.size === possible.value)
  let run = 0
  let looks = 0
  unitsTold.on(() => those('chosen').forEach((one) => (one.commanded = true)))

  function put(next: Iterable<Meant>) {
    run++ // ignores the answer to a `selectAll` that is under way
    filling.value = false
    meant.value = new Map([...next].map((one) => [one.unit.nid, one]))
    // whoever has let go of all begins anew
    if (!chosen.value.size) meant.value = new Map(those('sought').map((one) => [one.unit.nid, one]))
  }

  /** whether the list was loaded again, and did not only get a further page */
  const renewed = (rows: readonly R[], before: readonly R[]) =>
    rows !== before && !(rows.length > before.length && rows[0] === before[0])

  /** Takes over newer records. `others` is what becomes of chosen units that are not among them. */
  function renew(rows: readonly R[], others: 'sought' | 'dropped') {
    const seen = new Map(rows.map((unit) => [unit.nid, unit]))
    const { value: one } = first
    const next = new Map<string, Meant>()
    for (const [nid, old] of meant.value) {
      const unit = seen.get(nid) ?? old.unit
      if (old.fate === 'barred' && selectable(unit)) continue
      const isWanted = old.fate === 'chosen' || old.fate === 'sought'
      const fate = !isWanted ? old.fate : !seen.has(nid) ? others : selectable(unit, one) ? 'chosen' : 'dropped'
      next.set(nid, { ...old, unit, fate })
    }
    meant.value = next
  }
  /** Follows a list that was loaded again, and looks up the chosen units that are not in it. */
  async function follow(rows: readonly R[]) {
    const mine = ++looks
    const wasWhole = whole.value
    let all = list.state === 'noMore' ? rows : undefined
    renew(rows, all ? 'dropped' : 'sought')
    possible.value = undefined
    if (following.value) {
      all = await matches().catch(() => []) // units that cannot be looked up are no longer chosen
      if (mine !== looks) return
      renew([...chosen.value.values(), ...all.filter(({ nid }) => !chosen.value.has(nid))], 'dropped')
    }
    if (!wasWhole || !all) return
    possible.value = all.filter((unit) => selectable(unit, first.value)).length
    meant.value = new Map([...barredIn(all), ...those('chosen', 'dropped')].map((one) => [one.unit.nid, one]))
  }
  const barredIn = (all: readonly R[]) =>
    all.filter((unit) => !selectable(unit)).map((unit): Meant => ({ unit, fate: 'barred' }))
  function clear() {
    looks++
    possible.value = undefined
    put([])
  }
  watch(() => list.filter, clear, { flush: 'sync' })
  watch(
    () => list.rows,
    (rows, before) => {
      if (those('chosen', 'sought').length && renewed(rows, before)) void follow(rows)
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
    missed: computed(() =>
      those(...(following.value ? [] : ['dropped' as const]), 'barred')
        .filter(({ unit, fate, commanded }) => !(fate === 'dropped' && commanded && selectable(unit)))
        .map(({ unit }) => unit),
    ),
    has: (nid: string) => chosen.value.has(nid),

    toggle(unit: R) {
      const isChosen = chosen.value.has(unit.nid)
      if (!isChosen && !selectable(unit, first.value)) return
      const others = [...meant.value.values()].filter((one) => one.unit.nid !== unit.nid)
      put(isChosen ? others : [...others, { unit, fate: 'chosen' }])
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
        looks++
        const able = all.filter((unit) => selectable(unit, first.value))
        possible.value = able.length
        put([...able.map((unit): Meant => ({ unit, fate: 'chosen' })), ...barredIn(all)])
      } finally {
        if (mine === run) filling.value = false
      }
    },
  })
}
