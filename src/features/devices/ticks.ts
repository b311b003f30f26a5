import { shallowRef } from 'vue'
import { t } from '@/locale'
import { onUnsaved } from '@/shell/page'

export interface Unit {
  nid: string
  name?: string
}
export type Units<R> = ReadonlyMap<string, R>
export const byId = <R extends Unit>(units: readonly R[]): Units<R> => new Map(units.map((unit) => [unit.nid, unit]))

/** Units that are ticked, with the records that are known of them. Whoever leaves is asked about those not yet used. */
export function useTicks<R extends Unit>() {
  const units = shallowRef<Units<R>>(new Map())
  /** those whose record is as new as the list */
  const known = new Set<string>()
  const served = new Set<string>()
  onUnsaved(() => {
    const lost = [...units.value.keys()].filter((nid) => !served.has(nid)).length
    return lost > 1 && t('control.loseChoice', { n: units.value.size }) // one tap finds a single unit again
  })

  function put(next: Units<R>) {
    for (const nid of served) if (!next.has(nid)) served.delete(nid)
    units.value = next
  }
  return {
    units,
    put,
    add(more: readonly R[]) {
      for (const { nid } of more) known.add(nid)
      put(new Map([...units.value, ...byId(more)]))
    },
    /** gives whether any of them was ticked */
    take(nids: Iterable<string>): boolean {
      const next = new Map(units.value)
      const taken = [...nids].filter((nid) => next.delete(nid))
      if (taken.length) put(next)
      return taken.length > 0
    },
    /** takes over newer records of ticked units */
    renew(records: readonly R[]) {
      const next = new Map(units.value)
      for (const unit of records) if (next.has(unit.nid)) known.add(next.set(unit.nid, unit) && unit.nid)
      units.value = next
    },
    /** their records may be out of date from now on */
    doubt: () => known.clear(),
    inDoubt: () => [...units.value.keys()].some((nid) => !known.has(nid)),
    /** they have served their purpose: nobody is asked whether these ticks may be lost */
    serve(nids: Iterable<string>) {
      for (const nid of nids) served.add(nid)
    },
  }
}
