import { computed, ref, shallowRef } from 'vue'
import type { Envelope, Paging } from '@/api/calls'
import { CallError, quietly } from '@/api/client'
import { keepFresh } from '@/api/fresh'
import { useTop } from '@/shell/page'
import { same } from '@/utils/same'

interface Options<R> {
  /** rows per page; null where the cloud decides that */
  size?: number | null
  /** for calls that know no pages: asks for the first page again, each time a longer one */
  grow?: boolean
  /** the field that identifies a row */
  key?: keyof R & string
  /** never asks again by itself */
  once?: boolean
}

/**
 * A list that loads page by page. `load` begins with the first page and `next` adds one: `onReachBottom(list.next)`,
 * `onPullDown(() => list.load())`, `<LoadMore :state="list.state.value" @more="list.next" />`. Unless `once` is set,
 * the rows on screen are asked for again whenever `keepFresh` says so.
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
  /** makes the query of each call, since it may contain today's date */
  let asks: (() => Q) | undefined
  const stale = ref(false) // the rows are still those of the previous query
  let pages = 0 // how many pages are loaded
  let latest = 0 // only the answer to the latest call counts
  /** rows that were put in place of others, with the last call before that: its answer is older than they are */
  const newer = new Map<unknown, { row: R; after: number }>()
  const toTop = useTop()

  const keyOf = (row: R) => row[key]

  function add(more: readonly R[]): R[] {
    // rows that have moved down since the last call come a second time
    const known = new Set(rows.value.map(keyOf))
    return [...rows.value, ...more.filter((row) => keyOf(row) === undefined || !known.has(keyOf(row)))]
  }

  /**
   * Keeps the old object of each row that has not changed, and the old array if none has, so that nothing is drawn
   * again.
   */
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

  /** The answer with a page, or with the `whole` list up to it, and whether more may follow. */
  async function read(page: number, whole: boolean, ask: (paging: Paging) => Promise<Envelope<R[]>>) {
    if (size !== null) {
      const paging = whole ? { pageIndex: 1, pageSize: size * page } : { pageIndex: page, pageSize: size }
      const answer = await ask(paging)
      return { answer, more: (answer.data?.length ?? 0) >= paging.pageSize }
    }
    const rows: R[] = []
    for (let pageIndex = whole ? 1 : page; ; pageIndex++) {
      const answer = await ask({ pageIndex })
      const { data, totalPages = Infinity } = answer
      rows.push(...(data ?? []))
      const more = !!data?.length && pageIndex < totalPages
      if (!more || pageIndex >= page) return { answer: { ...answer, data: data && rows }, more }
    }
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
      const asked = query!
      const { answer, more } = await read(page, whole, (paging) => {
        const one = () => call({ ...asked, ...paging } as Q & Required<Paging>)
        return quiet ? quietly(one) : one()
      })
      if (mine !== latest) return
      if (!answer.data && !answer.success) {
        // the client answers with nothing where a call does not suit the current project or kind any more
        state.value = rows.value.length ? 'more' : 'noMore'
        return
      }
      const got = (answer.data ?? []).map((row) => {
        const known = newer.get(keyOf(row))
        return known && known.after >= mine ? known.row : row
      })
      if (stale.value && rows.value.length) toTop() // a new query is read from the top
      rows.value = page === 1 || whole ? renewed(got, answer.totalCount) : add(got)
      total.value = answer.totalCount
      pages = page
      stale.value = false
      failed.value = false
      state.value = more && !(rows.value.length >= (total.value ?? Infinity)) ? 'more' : 'noMore'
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
    /** the rows are still those of the previous query: they must not be acted on */
    stale: computed(() => stale.value),
    /** the last call failed; with no rows the page says so and offers to try again */
    failed: computed(() => failed.value),
    /**
     * Loads the first page, of a new query or of the same one again. A query that contains a date must be a function.
     * The old rows stay until the answer comes.
     */
    load(next?: Q | (() => Q)): Promise<void> {
      if (next) asks = typeof next === 'function' ? next : () => next
      asks ??= () => ({}) as Q
      if (next && JSON.stringify(asks()) !== JSON.stringify(query)) {
        stale.value = true
        pages = 0
      }
      return ask(1)
    },
    /** Loads as many rows as are on screen again, so that the reader keeps their place. */
    refresh: (quiet = false): Promise<void> => ask(Math.max(1, pages), true, quiet),
    async next() {
      if (asks && state.value === 'more') await ask(pages + 1)
    },
    /** Puts a newer record in the place of the row with the same key. */
    replace(row: R) {
      newer.set(keyOf(row), { row, after: latest })
      rows.value = rows.value.map((one) => (keyOf(one) === keyOf(row) ? row : one))
    },
    remove(id: R[keyof R]) {
      const left = rows.value.filter((row) => keyOf(row) !== id)
      if (left.length === rows.value.length) return
      rows.value = left
      if (total.value) total.value--
      // the rows behind have moved up, so the last page is asked for again
      if (!grow) pages = size ? Math.floor(left.length / size) : Math.max(0, pages - 1)
    },
  }
}

/** Loads all rows that match a query. */
export async function allRows<R, Q extends object>(
  call: (ask: Q & Required<Paging>) => Promise<Envelope<R[]>>,
  query: Q,
): Promise<R[]> {
  const page = (pageIndex: number) => call({ ...query, pageIndex, pageSize: 1000 })
  const answers = [await page(1)]
  const pages = answers[0]!.totalPages ?? 1
  // two calls at a time, so that a slow phone reads one answer while it waits for the next
  async function everyOther(from: number) {
    for (let at = from; at <= pages; at += 2) answers[at - 1] = await page(at)
  }
  await Promise.all([everyOther(2), everyOther(3)])
  return answers.flatMap(({ data }) => data ?? [])
}
