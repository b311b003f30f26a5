import { computed, reactive, ref, shallowRef } from 'vue'

/**
 * The units that a user has chosen for a command. It holds each of them, also after "select all": so what is counted on
 * the screen, named in the question and sent to the cloud is always the same list.
 */
export function useSelection<R extends { nid: string }>({
  selectable,
  matches,
}: {
  /** the first of those chosen may say which others go with it */
  selectable(unit: R, first?: R): boolean
  /** every unit under the present filter, loaded or not */
  matches(): Promise<readonly R[]>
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
    all: computed(() => chosen.value.size > 0 && chosen.value.size === possible.value),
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
