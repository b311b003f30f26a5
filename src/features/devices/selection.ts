import { computed, markRaw, reactive, ref, shallowRef, watch } from 'vue'
import { unitsTold } from '@/store/units'

/**
 * The units that a user has chosen for a command. It holds each of them, also after "select all": so what is counted on
 * the screen, named in the question and sent to the cloud is always the same list. Nothing stays chosen out of sight:
 * another filter begins another choice, and whoever leaves the list, because a command or somebody else has changed it,
 * leaves the choice too.
 */
export function useSelection<R extends { nid: string }>({
  selectable,
  matches,
  list,
}: {
  /** the first of those chosen may say which others go with it */
  selectable(unit: R, first?: R): boolean
  /** every unit under the present filter, loaded or not */
  matches(): Promise<readonly R[]>
  /** where they are ticked one by one */
  list: { readonly rows: readonly R[]; readonly state: string; readonly stale: boolean; readonly filter: object }
}) {
  const chosen = shallowRef<ReadonlyMap<string, R>>(new Map())
  const missed = shallowRef<readonly R[]>([])
  const filling = ref(false)
  const following = ref(false)
  const possible = ref<number>() // how many "select all" found
  let run = 0
  let looks = 0
  let meant = new Map<string, R>() // whoever was chosen by hand or by "all", also if they have dropped out
  let away: ReadonlySet<string> = new Set() // were chosen, and may still be on the list further down
  const first = computed(() => chosen.value.values().next().value)
  const told = new Set<string>() // were commanded since: if they leave the list, that is what was wanted
  unitsTold.on(() => chosen.value.forEach((_, nid) => told.add(nid)))
  const lost = computed(() => {
    const { value: now } = chosen
    if (following.value) return []
    return [...meant.values()].filter((unit) => !now.has(unit.nid) && !(told.has(unit.nid) && selectable(unit)))
  })
  const whole = computed(() => chosen.value.size > 0 && chosen.value.size === possible.value)

  function put(next: ReadonlyMap<string, R>) {
    run++ // an answer for the selection before is late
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

  /** whether the list was asked anew, instead of going on further down */
  const renewed = (rows: readonly R[], before: readonly R[]) =>
    rows !== before && !(rows.length > before.length && rows[0] === before[0])

  /** The list was asked anew: those in it are as they are now, and those further down are looked up. */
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
      all = await matches().catch(() => []) // who cannot be found is not chosen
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
    list: computed(() => markRaw([...chosen.value.values()])), // thousands, read one by one
    count: computed(() => chosen.value.size),
    first,
    /** who is chosen is not known yet */
    filling: computed(() => filling.value || following.value),
    /** somebody is chosen, and the screen shows who */
    ready: computed(() => chosen.value.size > 0 && !filling.value && !following.value && !list.stale),
    all: computed(() => {
      const { size } = chosen.value
      if (!size || whole.value) return size > 0
      if (list.stale || list.state !== 'noMore' || size > list.rows.length) return false
      return list.rows.every((unit) => chosen.value.has(unit.nid) || !selectable(unit, first.value))
    }),
    /** "select all" has chosen them: whatever matches is meant, and not only each of them */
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
        } while (mine === run && renewed(list.rows, rows)) // the list on the screen is newer than the answer
        if (mine !== run) return
        // whoever sees the list to its end means these, and not one that has come to match since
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
