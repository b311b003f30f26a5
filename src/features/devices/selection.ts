import { computed, reactive, ref, shallowRef } from 'vue'

/**
 * The units that a user has chosen for a command. It holds each of them, also after "select all": so what is counted on
 * the screen, named in the question and sent to the cloud is always the same list.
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
  /** where they are ticked one by one: all of them may be in the end */
  list?: { readonly rows: readonly R[]; readonly state: string; readonly stale: boolean }
}) {
  const chosen = shallowRef<ReadonlyMap<string, R>>(new Map())
  const filling = ref(false)
  const possible = ref<number>() // how many "select all" found
  let run = 0
  const first = computed(() => chosen.value.values().next().value)

  function put(next: ReadonlyMap<string, R>) {
    run++ // an answer for the selection before is late
    filling.value = false
    chosen.value = next
  }

  return reactive({
    list: computed(() => [...chosen.value.values()]),
    count: computed(() => chosen.value.size),
    first,
    filling,
    all: computed(() => {
      const { size } = chosen.value
      if (!size || size === possible.value) return size > 0
      if (!list || list.stale || list.state !== 'noMore' || size > list.rows.length) return false
      return list.rows.every((unit) => chosen.value.has(unit.nid) || !selectable(unit, first.value))
    }),
    has: (nid: string) => chosen.value.has(nid),

    toggle(unit: R) {
      const next = new Map(chosen.value)
      if (!next.delete(unit.nid)) {
        if (!selectable(unit, first.value)) return
        next.set(unit.nid, unit)
      }
      put(next)
    },
    clear() {
      possible.value = undefined
      put(new Map())
    },
    async selectAll() {
      const mine = ++run
      filling.value = true
      try {
        const found = (await matches()).filter((unit) => selectable(unit, first.value))
        if (mine !== run) return
        possible.value = found.length
        put(new Map(found.map((unit) => [unit.nid, unit])))
      } finally {
        if (mine === run) filling.value = false
      }
    },
  })
}
