import { shallowReactive } from 'vue'
import type { CallError, CallOptions } from '@/api/client'
import { usePolling } from '@/api/polling'
import { unitSettled } from '@/store/units'
import type { DeviceList } from './deviceList'

/**
 * Asks for a unit alone once a command to it has ended; its card keeps its place, also when it no longer matches. The
 * function given back says whether a unit was commanded and not seen since: nobody can switch it by what is drawn.
 */
export function useFreshCards<R extends { nid: string }>(
  list: Pick<DeviceList<R, { status: string }>, 'rows' | 'replace' | 'count'>,
  ask: (unit: R, options: CallOptions) => Promise<R | undefined>,
): (nid: string) => boolean {
  const dated = shallowReactive(new Map<string, { unit: R }>())
  const look = usePolling(async (options) => {
    const seeAgain = async ([nid, mark]: [string, { unit: R }]) => {
      try {
        const now = await ask(mark.unit, { ...options, quiet: true }) // its card shows that it waits
        if (dated.get(nid) !== mark) return // commanded once more meanwhile
        if (now) list.replace(now)
      } catch (error) {
        if (!(error as CallError).answer) throw error
      }
      dated.delete(nid)
    }
    await Promise.all([...dated].map(seeAgain))
    return dated.size > 0
  })
  unitSettled.on(({ nid }) => {
    const unit = list.rows.find((one) => one.nid === nid)
    if (!unit) return
    dated.set(nid, { unit })
    void list.count()
    void look()
  })
  return (nid) => dated.has(nid)
}
