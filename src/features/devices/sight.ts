import { computed, shallowRef } from 'vue'
import { byId, type Unit, type Units } from './ticks'

export interface List<R extends Unit, F extends object> {
  readonly rows: readonly R[]
  readonly state: string
  readonly stale: boolean
  readonly filter: F
  load(): Promise<void>
  replace(row: R): void
}

/** what a filter asks for, to compare it with others */
const wordsOf = (filter: object) =>
  JSON.stringify(Object.entries(filter as Record<string, { length: number }>).filter(([, { length }]) => length))
const EVERYTHING = wordsOf({})

export type Sight<R extends Unit, F extends object> = ReturnType<typeof useSight<R, F>>

/** Which units a list shows under its filter, also those that it has not loaded yet, as far as that is known. */
export function useSight<R extends Unit, F extends object>(list: List<R, F>) {
  const rows = computed(() => byId(list.rows))
  const complete = computed(() => list.state === 'noMore' && !list.stale)
  const filter = computed(() => wordsOf(list.filter))
  /** what was looked up, by filter */
  const found = shallowRef<ReadonlyMap<string, Units<R>>>(new Map())
  return {
    rows,
    /** the list is loaded to its end */
    complete,
    /** all that it shows; nothing if only the first of them are known */
    whole: computed(() => (complete.value ? rows.value : found.value.get(filter.value))),
    shows: (nid: string) =>
      rows.value.has(nid) ||
      (!complete.value && (filter.value === EVERYTHING || !!found.value.get(filter.value)?.has(nid))),
    learn: (of: F, units: readonly R[]) => void (found.value = new Map(found.value).set(wordsOf(of), byId(units))),
    /** units have changed: filters may find others now */
    doubt: () => void (found.value = new Map([...found.value].filter(([one]) => one === EVERYTHING))),
  }
}
