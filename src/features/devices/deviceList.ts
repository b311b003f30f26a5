import { computed, reactive, ref, shallowRef } from 'vue'
import { dict } from '@/api/dictionaries'
import { quietly } from '@/api/client'
import { keepFresh } from '@/api/fresh'
import type { PagedCall } from '@/api/pages'
import { unitStates } from '@/features/home/counts'
import { usePagedList } from '@/features/lists/pagedList'
import { t } from '@/locale'
import { same } from '@/utils/same'

interface Counts {
  total: number
  deviceStatus: readonly { code: string | number; value: number }[]
}

const shapeOf = (code: string) => unitStates.find((state) => state.code === code)?.glyph

interface Row {
  nid: string
  name?: string
}
/** Texts for the values of a filter, by field. A field with several values has a text for each of them. */
type Words<F> = { [K in keyof F]?: (held: F[K] extends readonly (infer One)[] ? One : F[K]) => string }
/** A value of the filter that can be taken away: its text, and the field `without` it. */
export interface Limit<F> {
  text: string
  without: Partial<F>
}
interface Narrowed {
  status: string
  /** a part of a name */
  name: string
}

/** What the list engine needs of a kind of equipment; its `devices.ts` gives it. */
export interface DeviceCalls<R extends Row, F extends Narrowed, Q extends object> {
  list: PagedCall<Q, R>
  listQuery(filter: F): Q
  /** missing if there are no counts for this kind */
  counts?(filter: F): Promise<Counts | undefined>
  /** texts for the fields of the filter, except for the state and the name */
  words?: Words<F>
  /** fields that belong to a state: they are reset when another state is chosen */
  ofState?: Partial<F>
  /** the name of a state; the cloud's dictionary has those of indoor units */
  stateText?(code: string): string
  /** the glyph of a state, where the states are others than those of indoor units */
  stateGlyph?(code: string): string | undefined
  /** the names in the project that hold this text, where the search page cannot know them */
  names?(text: string): Promise<readonly string[]>
}

/** The query for a page that begins with this filter. */
export const filterQuery = (filter: object) => {
  const held = Object.entries(filter as Record<string, string | readonly unknown[]>).filter(([, { length }]) => length)
  return { filter: JSON.stringify(Object.fromEntries(held)) }
}

/** Units of a project under a filter: the list, the counts by state, and the filter that both are asked with. */
export function useDeviceList<R extends Row, F extends Narrowed, Q extends object>(
  calls: DeviceCalls<R, F, Q>,
  empty: F,
) {
  const list = usePagedList<R, Q>(calls.list, { key: 'nid', once: true })
  const filter = shallowRef<F>(empty)
  const counts = shallowRef<Counts>()
  const asked = ref(0)
  const timesFiltered = ref(0)

  const states = dict('deviceStatus')
  const stateText = calls.stateText ?? states.text
  const chips = computed(() =>
    calls.counts
      ? [
          { code: '', label: t('page.device.all'), value: counts.value?.total },
          ...(counts.value?.deviceStatus ?? []).map((state) => {
            const code = String(state.code) // some kinds have numbers
            return { code, label: stateText(code), value: state.value, glyph: (calls.stateGlyph ?? shapeOf)(code) }
          }),
        ]
      : [],
  )

  /** without chips the state is listed with the other fields */
  const words = { ...(!calls.counts && { status: stateText }), ...calls.words } as Words<F>
  const limits = computed(() =>
    (Object.keys(words) as (keyof F)[]).flatMap((field): Limit<F>[] => {
      const held: unknown = filter.value[field]
      const limit = (one: unknown, rest: unknown) => {
        const text = (words[field] as (one: unknown) => string)(one)
        return { text, without: { [field]: rest } as Partial<F> }
      }
      if (!Array.isArray(held)) return held === empty[field] ? [] : [limit(held, empty[field])]
      const without = (one: unknown) => held.filter((other) => other !== one)
      return held.map((one) => limit(one, without(one)))
    }),
  )

  async function count() {
    const mine = ++asked.value
    const found = await quietly(() => calls.counts?.({ ...filter.value, ...calls.ofState }))?.catch(() => undefined)
    if (mine === asked.value && found) counts.value = found
  }
  const shifted = ref(false)
  /** Asks for the same units again. If another one has come to stand under the finger, none can be tapped for a moment. */
  async function renew() {
    const before = list.rows.value
    const counted = count()
    await (before.length ? list.refresh(true) : list.load(calls.listQuery(filter.value)))
    if (before.some(({ nid }, i) => list.rows.value[i]?.nid !== nid)) {
      shifted.value = true
      setTimeout(() => (shifted.value = false), 400)
    }
    await counted
  }
  const load = keepFresh(
    async (again) => {
      if (again) await renew().catch(() => undefined)
      else await Promise.all([list.load(calls.listQuery(filter.value)), count()])
    },
    { apart: true },
  )

  return reactive({
    ...list,
    stale: computed(() => list.stale.value || shifted.value),
    filter,
    narrowed: computed(() => JSON.stringify(filter.value) !== JSON.stringify(empty)),
    timesFiltered,
    chips,
    limits,
    load,
    count,
    names: calls.names,
    /** narrows the list further; other fields stay */
    narrow(part: Partial<F>) {
      filter.value = { ...filter.value, ...(part.status !== undefined && calls.ofState), ...part }
      return load()
    },
    /** begins with another filter altogether */
    restart(part?: Partial<F>) {
      if (part) timesFiltered.value++
      filter.value = { ...empty, ...part }
      return load()
    },
    /** lets go of everything but the name that was searched for; if there is only that, of the name */
    widen() {
      const { name } = filter.value
      filter.value = same(filter.value, { ...empty, name }) ? empty : { ...empty, name }
      return load()
    },
  })
}

/** What the screens of this folder use of a list, whatever its calls are asked with. */
export interface DeviceList<R extends { nid: string }, F extends { status: string }> {
  readonly rows: readonly R[]
  readonly state: 'more' | 'loading' | 'noMore'
  readonly failed: boolean
  readonly stale: boolean
  readonly filter: F
  /** a filter is set */
  readonly narrowed: boolean
  /** how often it was opened with a filter */
  readonly timesFiltered: number
  readonly chips: readonly { code: string; label: string; value?: number; glyph?: string }[]
  /** the values of the filter that neither the chips nor the search field show */
  readonly limits: readonly Limit<F>[]
  /** how many units match, if the cloud tells */
  readonly total: number | undefined
  load(): Promise<void>
  next(): Promise<void>
  count(): Promise<void>
  replace(unit: R): void
  narrow(part: Partial<F>): Promise<void>
  restart(part?: Partial<F>): Promise<void>
  widen(): Promise<void>
  readonly names?: (text: string) => Promise<readonly string[]>
}
