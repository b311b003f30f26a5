import { api, type CallOptions } from '@/api/client'
import { kinds, type KindId } from '@/config/kinds'
import { kindNames } from './kindNames'

/** The kinds of equipment that the user may see, in the order in which they are offered. */
export async function permittedKinds(options?: CallOptions): Promise<readonly KindId[]> {
  const { data } = await api.getProjectPermission(undefined, options)
  return (Object.keys(kindNames) as KindId[]).filter((id) => data?.[kinds[id].flag])
}
