import { computed, shallowRef } from 'vue'
import { t } from '@/locale'
import { onUnsaved } from '@/shell/page'

export interface Unit {
  nid: string
  name?: string
}
export type Units<R> = ReadonlyMap<string, R>
export const byId = <R extends Unit>(units: readonly R[]): Units<R> => new Map(units.map((unit) => [unit.nid, unit]))

/** What choosing needs of a kind of equipment. */
export interface Choosable<R extends Unit, F extends object> {
  /** whether a unit can be chosen now */
  selectable(unit: R): boolean
  /** why it cannot, if there is more to say than that it takes no commands now */
  why?(unit: R): string | undefined
  /** the name of its type, where only units of one type can be chosen together */
  typeOf?(unit: R): string
  /** every unit under a filter, loaded or not */
  matches(filter: F): Promise<readonly R[]>
  /** these units as they are now, maybe among others; those that no longer exist are missing */
  read(units: readonly R[]): Promise<readonly R[]>
}

/** ms in which nobody expects colleagues to have changed what was just read: ten thousand units take a while to read */
const MOMENT = 10_000

export type Ticks<R extends Unit, F> = ReturnType<typeof useTicks<R, F>>

/** Units that are ticked, with the records that are known of them. Whoever leaves is asked about those not yet used. */
export function useTicks<R extends Unit, F>() {
  const units = shallowRef<Units<R>>(new Map())
  /** units that were meant: "Select All" had to leave them out, or they no longer exist */
  const missing = shallowRef<ReadonlyMap<string, { unit: R; gone: boolean }>>(new Map())
  /** the filter whose "Select All" has chosen just these units */
  const whole = shallowRef<F>()
  /** those whose record is as new as the list, and when the cloud has told it; 0: some time ago */
  const known = new Map<string, number>()
  const learn = (nid: string, at: number) => known.set(nid, Math.max(at, known.get(nid) ?? 0))
  const served = new Set<string>()
  onUnsaved(() => {
    const lost = [...units.value.keys()].filter((nid) => !served.has(nid)).length
    return lost > 1 && t('control.loseChoice', { n: units.value.size }) // one tap finds a single unit again
  })

  function put(next: Units<R>) {
    for (const nid of served) if (!next.has(nid)) served.delete(nid)
    units.value = next
    whole.value = undefined
    if (!next.size) missing.value = new Map()
  }
  return {
    units,
    first: computed<R | undefined>(() => units.value.values().next().value),
    missing,
    whole,
    put,
    add(more: readonly R[], at = 0) {
      for (const { nid } of more) learn(nid, at)
      put(new Map([...units.value, ...byId(more)]))
    },
    /** gives whether any of them was ticked */
    take(nids: Iterable<string>): boolean {
      const next = new Map(units.value)
      const taken = [...nids].filter((nid) => next.delete(nid))
      if (taken.length) put(next)
      return taken.length > 0
    },
    miss(more: readonly R[], gone = false) {
      missing.value = new Map([...missing.value, ...more.map((unit) => [unit.nid, { unit, gone }] as const)])
    },
    /** takes over newer records of ticked units */
    renew(records: readonly R[], at = Date.now()) {
      const next = new Map(units.value)
      for (const unit of records) {
        if (!next.has(unit.nid)) continue
        next.set(unit.nid, unit)
        learn(unit.nid, at)
      }
      units.value = next
    },
    /** their records may be out of date from now on */
    doubt: () => known.clear(),
    inDoubt: () => [...units.value.keys()].some((nid) => !known.has(nid)),
    /** all of them were read a moment ago */
    areNew: () => [...units.value.keys()].every((nid) => Date.now() - (known.get(nid) ?? 0) < MOMENT),
    /** they have served their purpose: nobody is asked whether these ticks may be lost */
    serve(nids: Iterable<string>) {
      for (const nid of nids) served.add(nid)
    },
  }
}
