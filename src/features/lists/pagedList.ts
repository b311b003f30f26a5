import { computed, ref, shallowRef } from 'vue'
import { CallError, quietly } from '@/api/client'
import { keepFresh } from '@/api/fresh'
import { readPages, type PagedCall } from '@/api/pages'
import { useTop } from '@/shell/page'
import { standing } from '@/store/place'
import { same } from '@/utils/same'

interface Options<R> {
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
  call: PagedCall<Q, R>,
  { key = 'id' as keyof R & string, once }: Options<R> = {},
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
  let rowsAPage = 1 // as the first page has them, if it is not the only one
  let latest = 0 // only the answer to the latest call counts
  /** rows that were replaced or removed, with the last call before that: its answer is older */
  const newer = new Map<unknown, { row?: R; after: number }>()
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
    if (again && !once) await renew(true)
  })
  let running: Promise<void> | undefined
  let looking = false // quietly, at the rows on screen
  function ask(from: number, to = from, quiet = false): Promise<void> {
    if (!quiet) void fresh()
    looking = quiet
    return (running = turn(from, to, quiet))
  }
  /** Asks for as many rows as are on screen again. A quiet look waits for a page that is on its way. */
  async function renew(quiet: boolean) {
    while (quiet && state.value === 'loading') await running?.catch(() => undefined)
    await ask(1, Math.max(1, pages), quiet)
  }

  async function turn(from: number, to: number, quiet: boolean) {
    const mine = ++latest
    const stays = standing()
    const before = state.value
    if (!quiet) {
      state.value = 'loading'
      failed.value = false
    }
    query = asks?.()
    try {
      const asked = query!
      const look = () => readPages(call, asked, { from, to, before: from > 1 ? rows.value.length : 0 })
      const read = await (quiet ? quietly(look) : look())
      if (mine !== latest) return
      if (!read || !stays()) {
        state.value = rows.value.length ? 'more' : 'noMore'
        return
      }
      if (from === 1) rowsAPage = read.pages[0]!.length || 1
      const got = read.pages.flat().flatMap((row) => {
        const known = newer.get(keyOf(row))
        return known && known.after >= mine ? (known.row ?? []) : row
      })
      if (stale.value && rows.value.length) toTop() // a new query is read from the top
      rows.value = from === 1 ? renewed(got, read.total) : add(got)
      total.value = read.total
      pages = from - 1 + read.pages.length
      stale.value = false
      failed.value = false
      state.value = read.more ? 'more' : 'noMore'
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
    } finally {
      if (mine === latest) looking = false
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
    refresh: (quiet = false): Promise<void> => renew(quiet),
    async next() {
      if (!asks || state.value !== 'more') return
      const overtaken = looking
      await ask(pages + 1)
      if (overtaken) await renew(true)
    },
    /** Puts a newer record in the place of the row with the same key. */
    replace(row: R) {
      newer.set(keyOf(row), { row, after: latest })
      rows.value = rows.value.map((one) => (keyOf(one) === keyOf(row) ? row : one))
    },
    remove(id: R[keyof R]) {
      const left = rows.value.filter((row) => keyOf(row) !== id)
      newer.set(id, { after: latest })
      if (left.length === rows.value.length) return
      rows.value = left
      if (total.value) total.value--
      // the rows behind have moved up, so the last page is asked for again
      pages = Math.floor(left.length / rowsAPage)
    },
  }
}
