import { api } from '@/api/client'
import type { IndoorUnit, UnitFilter, UnitListAsk } from '@/api/calls/devices'
import { serviceCentre } from '@/store/keys'
import { session } from '@/store/session'

/** What a user narrows the list of indoor units by. Empty fields ask for nothing. */
export interface Filter {
  /** a device status; empty for any */
  status: string
  /** run modes of the running units */
  runMode: readonly string[]
  /** groups, by their ids; a negative one gathers units without a group */
  groups: readonly (string | number)[]
  typeName: string
  /** systems, by the ids of their outdoor units */
  systems: readonly string[]
  /** a part of a name or number */
  name: string
  /** "none", or a lock's name, with "-" and its value where it has several */
  locks: readonly string[]
}

export const emptyFilter: Filter = {
  status: '',
  runMode: [],
  groups: [],
  typeName: '',
  systems: [],
  name: '',
  locks: [],
}

const LOCKS = [
  'lockOn',
  'lockOff',
  'isLockHeatingTempUpper',
  'isLockCoolingTempLower',
  'lockMode',
  'lockFanSpeed',
  'lockLineController',
  'lockRemoteController',
]

const lockAsks = (lock: string): [name: string, value: string][] => {
  if (lock === 'none') return LOCKS.map((name) => [name, '0'])
  const parts = lock.split('-')
  return [parts.length === 2 ? [parts[0]!, parts[1]!] : [parts[0]!, '1']]
}

/**
 * The one way from a filter to a question: the list, its counts, "select all" and a command to all that match ask with
 * the same fields, so that they always mean the same units.
 */
export function criteria(filter: Filter): UnitFilter {
  return {
    projectId: session.project.value?.id ?? '',
    deviceType: 'indoor',
    name: filter.name,
    vrfIndoorTypeName: filter.typeName,
    vrfNids: [...filter.systems],
    esSearchReq: filter.locks
      .flatMap(lockAsks)
      .filter(([name]) => name)
      .map(([esSearchReqName, esSearchReqValue]) => ({ esSearchReqName, esSearchReqValue })),
    groupQries: filter.groups.map((id) => ({ groupId: String(id).replace('-', ''), ungrouped: Number(id) < 0 })),
    unGroupDevice: filter.groups.some((id) => Number(id) === -1),
  }
}

export const listQuery = (filter: Filter): UnitListAsk => ({
  ...criteria(filter),
  deviceType: ['indoor'],
  status: filter.status,
  runMode: [...filter.runMode],
  cardView: true,
  origin: serviceCentre.get() ?? '',
})

/** Every unit that matches, whatever the list has loaded so far. */
export async function matches(filter: Filter): Promise<IndoorUnit[]> {
  const query = listQuery(filter)
  const found: IndoorUnit[] = []
  for (let pageIndex = 1; ; pageIndex++) {
    const { data = [], totalPages = 1 } = await api.getDeviceList({ ...query, pageIndex, pageSize: 1000 })
    found.push(...data)
    if (pageIndex >= totalPages) return found
  }
}

/** The calls behind a list of indoor units. */
export const devices = {
  pageSize: 40,
  list: api.getDeviceList,
  listQuery,
  async counts(filter: Filter) {
    const { data } = await api.postRealtimeContractStatistic(criteria(filter))
    return data
  },
}
