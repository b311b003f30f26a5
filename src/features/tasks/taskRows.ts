import type { Envelope, Paging } from '@/api/calls'
import type { CallOptions } from '@/api/client'
import { usePolling } from '@/api/polling'
import { usePagedList } from '@/features/lists/pagedList'

/** The rows of a log. `ask` makes the query; the newest tasks are loaded again until they have ended. */
export function useTaskRows<R extends { id: string }, Q extends object>(
  page: (ask: Q & Required<Paging>, options?: CallOptions) => Promise<Envelope<R[]>>,
  ask: () => Q,
  runs: (row: R) => boolean,
) {
  const list = usePagedList(page)
  usePolling(async (options) => {
    if (!list.rows.value.some(runs)) return
    const { data } = await page({ ...ask(), pageIndex: 1, pageSize: 10 }, options)
    data?.forEach(list.replace)
  }, 3000)
  return { list, load: () => list.load(ask) }
}
