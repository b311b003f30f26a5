import { shallowReactive, watch } from 'vue'
import { api, type CallOptions } from '@/api/client'
import { allRows } from '@/api/pages'
import type { Lift, LiftFilter, LiftMove } from '@/api/calls/lift'
import { usePolling } from '@/api/polling'
import { t } from '@/locale'
import { session } from '@/store/session'
import { same } from '@/utils/same'
import { isSelectable, SILENT, states } from './unit'

/** What a user narrows the list of lifts by. Empty fields ask for nothing. */
export interface Filter {
  status: string
  /** a part of a name or code */
  name: string
}
export const emptyFilter: Filter = { status: '', name: '' }

const projectCode = () => session.project.value?.code ?? ''

const listQuery = ({ status, name }: Filter): LiftFilter => ({ projectCode: projectCode(), status, name })

export async function counts(code = projectCode()) {
  const { data } = await api.queryLiftDeviceStatus({ projectCode: code })
  return {
    /** the cloud has counted them */
    known: data?.deviceTotal !== undefined,
    total: data?.deviceTotal ?? 0,
    deviceStatus: states.map((state) => ({ code: state.code, value: data?.[`${state.code}Total`] ?? 0 })),
  }
}

/** the cloud counts all lifts of a project; those that a search finds are counted here */
async function countsOf({ name }: Filter) {
  if (!name) return counts()
  const found = await allRows(api.getLiftDeviceList, listQuery({ status: '', name }))
  const value = (code: string) => found.filter(({ status }) => status === code).length
  return { total: found.length, deviceStatus: states.map(({ code }) => ({ code, value: value(code) })) }
}

/** The calls behind a list of lifts. */
export const devices = {
  list: api.getLiftDeviceList,
  listQuery,
  counts: countsOf,
  stateText: (code: string) => t(states.find((state) => state.code === code)!.text),
  stateGlyph: (code: string) => states.find((state) => state.code === code)?.glyph,
  async names(name: string) {
    const found = await allRows(api.getLiftDeviceList, listQuery({ status: '', name }))
    return found.flatMap((lift) => lift.name ?? [])
  },
}

const carQuery = (filter: Filter): LiftFilter => ({ ...listQuery(filter), acControlled: true })
const matches = (filter: Filter) => allRows(api.getLiftDeviceList, carQuery(filter))
/** The same for choosing air conditioners to command: only lifts that have one, and without counts. */
export const cars = {
  ...devices,
  listQuery: carQuery,
  counts: undefined,
  selectable: isSelectable,
  matches,
  read: () => matches(emptyFilter),
}

/** One lift as it is now. */
export async function again({ nid, outCode }: Lift, options?: CallOptions): Promise<Lift | undefined> {
  const found = await allRows(api.getLiftDeviceList, listQuery({ status: '', name: outCode }), options)
  return found.find((lift) => lift.nid === nid)
}

/**
 * How the lifts of a list move, by their codes. Only the card whose lift has moved is drawn again. With `once` it is not
 * asked again before the list has more lifts.
 */
export function useMoves(lifts: () => readonly Lift[], once = false): ReadonlyMap<string, LiftMove> {
  const moves = shallowReactive(new Map<string, LiftMove>())
  const ask = usePolling(
    async (options) => {
      const outCode = lifts().map((lift) => lift.outCode)
      if (!outCode.length) return undefined
      const { data } = await api
        // quiet: the cards themselves show that no answer came
        .getLiftDeviceListStatus({ projectCode: projectCode(), outCode }, { ...options, quiet: true })
        .catch((error: unknown) => {
          if (options.quiet) for (const code of outCode) moves.set(code, SILENT)
          throw error
        })
      return data ?? []
    },
    (now) => {
      for (const move of now ?? []) if (!same(moves.get(move.outCode), move)) moves.set(move.outCode, move)
      return !(once && now)
    },
  )
  watch(() => lifts().length, ask)
  return moves
}
