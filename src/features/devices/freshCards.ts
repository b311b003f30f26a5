import { shallowReactive } from 'vue'
import type { CallError, CallOptions } from '@/api/client'
import { usePolling } from '@/api/polling'
import { unitSettled } from '@/store/units'
import type { DeviceList } from './deviceList'

/** ms after which a unit that still starts or stops is no longer followed */
const LIMIT = 180_000
interface Waiting<R> {
  unit: R
  until: number
  /** its card shows it as it is after the command */
  known?: boolean
}

/**
 * Loads a unit again once a command to it has ended, and until it has started or stopped. Its card keeps its place, even
 * if it no longer matches the filter. The function that this returns tells whether a card is still out of date: then it
 * must not be switched.
 */
export function useFreshCards<R extends { nid: string }>(
  list: Pick<DeviceList<R, { status: string }>, 'rows' | 'replace' | 'count'>,
  ask: (unit: R, options: CallOptions) => Promise<R | undefined>,
  /** it is still starting or stopping */
  turns: (unit: R) => boolean = () => false,
): (nid: string) => boolean {
  const waiting = shallowReactive(new Map<string, Waiting<R>>())
  const look = usePolling(async (options) => {
    const seeAgain = async ([nid, mark]: [string, Waiting<R>]) => {
      let now: R | undefined
      try {
        // quiet, since the card itself shows that it waits
        now = await ask(mark.unit, { ...options, quiet: true })
        if (waiting.get(nid) !== mark) return // commanded once more meanwhile
        if (now) list.replace(now)
      } catch (error) {
        if (!(error as CallError).answer) throw error
      }
      if (now && turns(now) && Date.now() < mark.until) waiting.set(nid, { ...mark, known: true })
      else waiting.delete(nid)
    }
    await Promise.all([...waiting].map(seeAgain))
    return waiting.size > 0
  })
  unitSettled.on(({ nid }) => {
    const unit = list.rows.find((one) => one.nid === nid)
    if (!unit) return
    waiting.set(nid, { unit, until: Date.now() + LIMIT })
    void list.count()
    void look()
  })
  return (nid) => waiting.has(nid) && !waiting.get(nid)!.known
}
