import { shallowReactive } from 'vue'
import type { CallError, CallOptions } from '@/api/client'
import { usePolling } from '@/api/polling'
import { unitSettled } from '@/store/units'
import type { DeviceList } from './deviceList'

/**
 * Loads a unit again once a command to it has ended. Its card keeps its place, even if it no longer matches the filter.
 * The function that this returns tells whether a card is still out of date: then it must not be switched.
 */
export function useFreshCards<R extends { nid: string }>(
  list: Pick<DeviceList<R, { status: string }>, 'rows' | 'replace' | 'count'>,
  ask: (unit: R, options: CallOptions) => Promise<R | undefined>,
): (nid: string) => boolean {
  const outdated = shallowReactive(new Map<string, { unit: R }>())
  const look = usePolling(async (options) => {
    const seeAgain = async ([nid, mark]: [string, { unit: R }]) => {
      try {
        // quiet, since the card itself shows that it waits
        const now = await ask(mark.unit, { ...options, quiet: true })
        if (outdated.get(nid) !== mark) return // commanded once more meanwhile
        if (now) list.replace(now)
      } catch (error) {
        if (!(error as CallError).answer) throw error
      }
      outdated.delete(nid)
    }
    await Promise.all([...outdated].map(seeAgain))
    return outdated.size > 0
  })
  unitSettled.on(({ nid }) => {
    const unit = list.rows.find((one) => one.nid === nid)
    if (!unit) return
    outdated.set(nid, { unit })
    void list.count()
    void look()
  })
  return (nid) => outdated.has(nid)
}
