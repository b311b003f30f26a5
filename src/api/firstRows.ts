import type { Envelope, Paging } from './calls'
import type { PagedCall } from './pages'

/** The first rows of a list, for whoever shows no more than these. `totalCount` says how many there are. */
export async function firstRows<Q extends object, R>(
  call: PagedCall<Q, R>,
  ask: Q & Paging,
  most?: number,
): Promise<Envelope<R[]>> {
  const answer = await call({ ...ask, ...(most && { pageSize: most }) })
  return { ...answer, data: answer.data && [...answer.data] }
}
