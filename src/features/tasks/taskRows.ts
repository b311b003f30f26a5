import type { PagedCall } from '@/api/pages'
import { usePolling } from '@/api/polling'
import { usePagedList } from '@/features/lists/pagedList'

/** The rows of a log. `ask` makes the query; they are loaded again until all tasks among them have ended. */
export function useTaskRows<R extends { id: string }, Q extends object>(
  page: PagedCall<Q, R>,
  ask: () => Q,
  runs: (row: R) => boolean,
) {
  const list = usePagedList(page)
  const look = async () => {
    if (list.rows.value.some(runs)) await list.refresh(true)
  }
  usePolling(look, undefined, 3000)
  return { list, load: () => list.load(ask) }
}
