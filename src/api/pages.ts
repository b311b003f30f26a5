import type { Envelope, Paging } from './calls'
import { keepManner, type CallOptions } from './client'

/**
 * A list of the cloud. One page of it can neither be counted nor searched, so that nobody takes it for the whole:
 * `usePagedList` shows such a list, `allRows` gives all of it, and `firstRows` its beginning.
 */
export type PagedCall<Q extends object, R> = (ask: Q & Paging, options?: CallOptions) => Promise<Envelope<Iterable<R>>>

/** So many pages are on their way at once. What else the app asks for has to get through, too. */
const AT_ONCE = 6

interface Wanted {
  /** the first page, and the last one: without it all that follow */
  from?: number
  to?: number
  /** how many rows the pages before have */
  before?: number
  options?: CallOptions
}
interface Read<R> {
  pages: R[][]
  /** how many rows there are in all, if the cloud tells */
  total?: number
  /** further pages may follow */
  more: boolean
  /** the list has not changed while its pages came */
  steady: boolean
}

/**
 * Reads pages of a list. Gives nothing if a refusal was handed back, or if the client has sent nothing because the call
 * does not suit the current project or kind any more.
 */
export async function readPages<Q extends object, R>(
  call: PagedCall<Q, R>,
  ask: Q,
  { from = 1, to = Infinity, before = 0, options }: Wanted = {},
): Promise<Read<R> | undefined> {
  const alike = keepManner()
  const read: Read<R> = { pages: [], more: true, steady: true }
  let [next, last, count] = [from, to, before]
  let none = false

  async function readNext() {
    const index = next++
    const answer = await alike(() => call({ ...ask, pageIndex: index }, options))
    none ||= !answer.data && !answer.success
    const { totalPages, totalCount } = answer
    const rows = [...(answer.data ?? [])]
    count += rows.length
    // where the cloud does not say how many pages there are, any page with rows may be followed by another one
    const end = totalPages || (rows.length && count < (totalCount ?? Infinity) ? Infinity : index)
    read.steady &&= index === from || totalCount === read.total
    read.total = totalCount
    read.more = end > to
    read.pages[index - from] = rows
    last = none ? 0 : Math.min(to, end)
    return !!totalPages
  }
  async function readOn() {
    while (next <= last) await readNext()
  }

  const told = await readNext()
  try {
    await Promise.all(Array.from({ length: told ? AT_ONCE : 1 }, readOn))
  } finally {
    last = 0 // when one fails, the others are of no use
  }
  return none ? undefined : read
}

/** All rows that match a query. */
export async function allRows<Q extends object, R>(call: PagedCall<Q, R>, ask: Q, options?: CallOptions): Promise<R[]> {
  const alike = keepManner()
  const look = (more?: CallOptions) => alike(() => readPages(call, ask, { options: { ...options, ...more } }))
  // rows that join or leave the list meanwhile move others from one page to the next, past the reader
  for (let tries = 1; ; tries++) {
    // a cloud that refuses long pages is asked for those that a screen has
    const read = (await look({ whole: true, passRefused: true })) ?? (await look())
    if (!read || read.steady || tries === 3) return read?.pages.flat() ?? []
  }
}
