import { computed, reactive, ref, shallowRef } from 'vue'
import type { Envelope, Paging } from '@/api/calls'
import { dict } from '@/api/dictionaries'
import { keepFresh } from '@/api/fresh'
import { unitStates } from '@/features/airUnits/counts'
import { usePagedList } from '@/features/lists/pagedList'
import { t } from '@/locale'

interface Counts {
  total: number
  deviceStatus: readonly { code: string; value: number }[]
}

const shapeOf = (code: string) => unitStates.find((state) => state.code === code)?.glyph

interface Row {
  nid: string
  name?: string
}
interface Narrowed {
  status: string
  /** a part of a name */
  name: string
}

/** What the list engine needs of a kind of equipment; its `devices.ts` gives it. */
export interface DeviceCalls<R extends Row, F extends Narrowed, Q extends object> {
  pageSize: number
  list(ask: Q & Required<Paging>): Promise<Envelope<R[]>>
  listQuery(filter: F): Q
  counts(filter: F): Promise<Counts | undefined>
  /** the name of a state; the cloud's dictionary has those of indoor units */
  stateText?(code: string): string
  /** its shape, where the states are others than those of indoor units */
  stateGlyph?(code: string): string | undefined
}

/** Units of a project under a filter: the list, the counts by state, and the filter that both are asked with. */
export function useDeviceList<R extends Row, F extends Narrowed, Q extends object>(
  calls: DeviceCalls<R, F, Q>,
  empty: F,
) {
  const list = usePagedList<R, Q>(calls.list, { size: calls.pageSize, key: 'nid', once: true })
  const filter = shallowRef<F>(empty)
  const counts = shallowRef<Counts>()
  const asked = ref(0)
  const wishes = ref(0)

  const states = dict('deviceStatus')
  const chips = computed(() => [
    { code: '', label: t('page.device.all'), value: counts.value?.total },
    ...(counts.value?.deviceStatus ?? []).map(({ code, value }) => ({
      code,
      label: (calls.stateText ?? states.text)(code),
      value,
      glyph: (calls.stateGlyph ?? shapeOf)(code),
    })),
  ])

  async function count() {
    const mine = ++asked.value
    const found = await calls.counts(filter.value).catch(() => undefined)
    if (mine === asked.value && found) counts.value = found
  }
  const renewing = ref(false)
  /** the same units as they are now; out of reach meanwhile, since another may take a place, but not for long */
  async function renew(quiet = false) {
    renewing.value = true
    const timer = setTimeout(() => (renewing.value = false), 2000)
    const again = list.rows.value.length ? list.refresh(quiet) : list.load(calls.listQuery(filter.value))
    await Promise.all([again, count()]).finally(() => {
      renewing.value = false
      clearTimeout(timer)
    })
  }
  const load = keepFresh(
    async (again) => {
      if (again) await renew(true).catch(() => undefined)
      else await Promise.all([list.load(calls.listQuery(filter.value)), count()])
    },
    { apart: true },
  )

  return reactive({
    ...list,
    stale: computed(() => list.stale.value || renewing.value),
    filter,
    narrowed: computed(() => JSON.stringify(filter.value) !== JSON.stringify(empty)),
    wishes,
    chips,
    load,
    renew,
    count,
    /** names that a search for this text would leave on the list */
    async names(name: string) {
      const ask = calls.listQuery({ ...filter.value, name })
      const { data = [] } = await calls.list({ ...ask, pageIndex: 1, pageSize: 20 })
      return data.flatMap((unit) => unit.name ?? [])
    },
    /** narrows the list further; other fields stay */
    narrow(part: Partial<F>) {
      filter.value = { ...filter.value, ...part }
      return load()
    },
    /** begins with another filter altogether */
    restart(part?: Partial<F>) {
      if (part) wishes.value++
      filter.value = { ...empty, ...part }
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
  /** it may hide units */
  readonly narrowed: boolean
  /** how often somebody came with a filter */
  readonly wishes: number
  readonly chips: readonly { code: string; label: string; value?: number; glyph?: string }[]
  load(): Promise<void>
  renew(): Promise<void>
  next(): Promise<void>
  count(): Promise<void>
  replace(unit: R): void
  narrow(part: Partial<F>): Promise<void>
  restart(part?: Partial<F>): Promise<void>
  names(text: string): Promise<readonly string[]>
}
