import { computed, ref, shallowRef } from 'vue'
import type { Envelope, Paging } from '@/api/calls'
import { CallError, quietly } from '@/api/client'
import { keepFresh } from '@/api/fresh'
import { useTop } from '@/shell/page'
import { same } from '@/utils/same'

interface Options<R> {
  /** rows of one page */
  size?: number
  /** ask for one ever longer page, for calls that cannot turn pages */
  grow?: boolean
  /** what tells two rows apart */
  key?: keyof R & string
  /** asked only when somebody says so */
  once?: boolean
}

/**
 * A list that loads more as it is scrolled, and asks for the same rows again by itself as `keepFresh` says. `load` begins
 * it anew, `next` adds a page:
 * `onReachBottom(list.next)`, `onPullDown(() => list.load())`, `<LoadMore :state="list.state.value" @more="list.next" />`.
 */
export function usePagedList<R extends object, Q extends object = object>(
  call: (ask: Q & Required<Paging>) => Promise<Envelope<R[]>>,
  { size = 10, grow = false, key = 'id' as keyof R & string, once }: Options<R> = {},
) {
  const rows = shallowRef<readonly R[]>([])
  const state = ref<'more' | 'loading' | 'noMore'>('more')
  const total = ref<number>()
  const failed = ref(false)
  let query: Q | undefined
  /** gives the query of the moment: a period may end today */
  let asks: (() => Q) | undefined
  const stale = ref(false) // the rows still belong to the query before
  let pages = 0 // that have arrived
  let latest = 0 // only the answer to the latest call counts
  const toTop = useTop()

  const keyOf = (row: R) => row[key]

  function add(more: readonly R[]): R[] {
    // rows that moved down between two calls come twice
    const known = new Set(rows.value.map(keyOf))
    return [...rows.value, ...more.filter((row) => keyOf(row) === undefined || !known.has(keyOf(row)))]
  }

  /** What says the same stays the same, each row and all of them: what was made of it stays too. */
  function renewed(got: readonly R[], count?: number): readonly R[] {
    const known = new Map(rows.value.map((row) => [keyOf(row), row]))
    const next = got.map((row) => {
      const old = known.get(keyOf(row))
      return old && same(old, row) ? old : row
    })
    const changed = count !== total.value || next.length !== rows.value.length
    return changed || next.some((row, i) => row !== rows.value[i]) ? next : rows.value
  }

  const fresh = keepFresh(async (again) => {
    if (!again || once) return
    if (state.value === 'loading') await running?.catch(() => undefined)
    await ask(Math.max(1, pages), true, true)
  })
  let running: Promise<void> | undefined
  function ask(page: number, whole = grow, quiet = false): Promise<void> {
    if (!quiet) void fresh()
    return (running = turn(page, whole, quiet))
  }

  async function turn(page: number, whole: boolean, quiet: boolean) {
    const mine = ++latest
    const before = state.value
    if (!quiet) {
      state.value = 'loading'
      failed.value = false
    }
    query = asks?.()
    try {
      const paging = whole ? { pageIndex: 1, pageSize: size * page } : { pageIndex: page, pageSize: size }
      const asked = { ...query!, ...paging }
      const answer = await (quiet ? quietly(() => call(asked)) : call(asked))
      if (mine !== latest) return
      if (!answer.data && !answer.success) {
        // the empty answer: the call made no sense any more when it was sent
        state.value = rows.value.length ? 'more' : 'noMore'
        return
      }
      const got = answer.data ?? []
      if (stale.value && rows.value.length) toTop() // other rows are read from their beginning
      rows.value = page === 1 || whole ? renewed(got, answer.totalCount) : add(got)
      total.value = answer.totalCount
      pages = page
      stale.value = false
      failed.value = false
      const full = got.length >= paging.pageSize
      state.value = full && !(rows.value.length >= (total.value ?? Infinity)) ? 'more' : 'noMore'
    } catch (error) {
      const missed = error instanceof CallError && !error.answer
      if (mine === latest) {
        if (missed) fresh.missed()
        state.value = quiet ? before : 'more'
        if (!quiet || !rows.value.length) failed.value = true
        if (stale.value) rows.value = []
        stale.value = false
      }
      if (!(error instanceof CallError)) throw error
    }
  }

  return {
    rows: computed(() => rows.value),
    /** "more" also after a failed page: it can be asked for again */
    state: computed(() => state.value),
    /** how many there are in all, if the cloud tells */
    total: computed(() => total.value),
    /** other rows are on their way: these must not be acted on */
    stale: computed(() => stale.value),
    /** the last call failed; with no rows the page says so and offers to try again */
    failed: computed(() => failed.value),
    /** Loads the first page: of a new query, which may be a function where it goes by the clock, or of the same one again. Rows on screen stay until the answer. */
    load(next?: Q | (() => Q)): Promise<void> {
      if (next) asks = typeof next === 'function' ? next : () => next
      asks ??= () => ({}) as Q
      if (next && JSON.stringify(asks()) !== JSON.stringify(query)) {
        stale.value = true
        pages = 0
      }
      return ask(1)
    },
    /** The same rows anew, as many as there are: whoever reads them keeps their place. */
    refresh: (quiet = false): Promise<void> => ask(Math.max(1, pages), true, quiet),
    async next() {
      if (asks && state.value === 'more') await ask(pages + 1)
    },
    /** Puts a newer record in the place of the row with the same key. */
    replace(row: R) {
      rows.value = rows.value.map((one) => (keyOf(one) === keyOf(row) ? row : one))
    },
    remove(id: R[keyof R]) {
      const left = rows.value.filter((row) => keyOf(row) !== id)
      if (left.length === rows.value.length) return
      rows.value = left
      if (total.value) total.value--
      // the rows behind have moved up, so the last page is asked for again
      if (!grow) pages = Math.floor(left.length / size)
    },
  }
}

/** Every row that matches, whatever a list has loaded so far. */
export async function allRows<R, Q extends object>(
  call: (ask: Q & Required<Paging>) => Promise<Envelope<R[]>>,
  query: Q,
): Promise<R[]> {
  const page = (pageIndex: number) => call({ ...query, pageIndex, pageSize: 1000 })
  const answers = [await page(1)]
  const pages = answers[0]!.totalPages ?? 1
  // a slow phone reads one answer while the next one is on its way
  async function everyOther(from: number) {
    for (let at = from; at <= pages; at += 2) answers[at - 1] = await page(at)
  }
  await Promise.all([everyOther(2), everyOther(3)])
  return answers.flatMap(({ data }) => data ?? [])
}
