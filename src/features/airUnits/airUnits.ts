import type { Envelope } from '@/api/calls'
import type { IndoorUnit, IndoorUnitDetail, UnitFilter, UnitListAsk } from '@/api/calls/devices'
import type { api, CallOptions } from '@/api/client'
import { allRows, type PagedCall } from '@/api/pages'
import type { Route } from '@/config/pages'
import type { ControlCalls } from '@/features/control/send'
import { idsOf, type Picked } from '@/features/groups/filterDraft'
import type { GroupCalls } from '@/features/groups/projectGroups'
import { t, type TextKey } from '@/locale'
import { serviceCentre } from '@/store/keys'
import { session } from '@/store/session'

interface Counts {
  total?: number
  /** the same in the answers of some kinds */
  realtimeStatusTotal?: number
  deviceStatus: readonly { code: string; value: number }[]
}

/** A kind of air-conditioning units: its calls, filters and pages, for the screens that all such kinds share. */
export interface AirUnits<
  U extends IndoorUnit = IndoorUnit,
  D extends IndoorUnitDetail = IndoorUnitDetail,
> extends GroupCalls {
  /** shown where the cloud has no picture of a unit */
  picture: string
  /** cards also say in words where a unit is, what it does and why it is offline */
  worded?: boolean
  list: PagedCall<UnitListAsk, U>
  counts(ask: UnitFilter): Promise<Envelope<Counts>>
  unit(ask: { nid: string }): Promise<Envelope<D>>
  rename: typeof api.deviceNameUpdate
  /** names to pick from */
  commonNames: typeof api.getCommonNames
  control: ControlCalls
  /** what the list can be narrowed by, besides groups, states and modes */
  locks: readonly Choice[]
  types?: readonly Choice[]
  systems?(projectId: string): Promise<{ value: string; name: string }[]>
  pages: Readonly<Record<'search' | 'groups' | 'log' | 'task' | 'choose' | 'command', Route>>
  /** whether a unit can be commanded together with others, if that differs from `isSwitchable` */
  selectable?(unit: IndoorUnit): boolean
  /** why a unit cannot be switched in a list, where the cloud need not be asked */
  held?(unit: IndoorUnit): TextKey | undefined
  /** where a unit is shown and commanded */
  pageOf(unit: IndoorUnit): Route
  /** the button that applies chosen groups says how many units they hold; elsewhere their panel does */
  sums?: boolean
  /** what the usage events of its pages begin with */
  usage: { prefix: string; list: string; order: string }
}
type Choice = readonly [value: string, text: TextKey]

/** What a user narrows the list of units by. Empty fields ask for nothing. */
export interface Filter {
  /** a device status; empty for any */
  status: string
  /** run modes of the running units */
  runMode: readonly string[]
  /** groups; a negative id gathers units without a group */
  groups: readonly Picked[]
  typeName: string
  /** systems, by the ids of their outdoor units */
  systems: readonly Picked[]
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
 * The filter as the cloud takes it. The list, its counts and "select all" must all ask with these fields, so that they
 * mean the same units.
 */
export function criteria(deviceType: string, filter: Filter): UnitFilter {
  const groups = idsOf(filter.groups)
  return {
    projectId: session.project.value?.id ?? '',
    deviceType,
    name: filter.name,
    vrfIndoorTypeName: filter.typeName,
    vrfNids: idsOf(filter.systems).map(String),
    esSearchReq: filter.locks
      .flatMap(lockAsks)
      .filter(([name]) => name)
      .map(([esSearchReqName, esSearchReqValue]) => ({ esSearchReqName, esSearchReqValue })),
    groupQries: groups.map((id) => ({ groupId: String(id).replace('-', ''), ungrouped: Number(id) < 0 })),
    unGroupDevice: groups.some((id) => Number(id) === -1),
  }
}

/** The modes in which running units can be searched for. */
export const modes: readonly Choice[] = [
  ['cool', 'page.strategic.activity.refrigeration'],
  ['fan', 'page.task.detail.wind'],
  ['heat', 'page.task.detail.heat'],
  ['dry', 'page.strategic.activity.dehumidification'],
  ['heatexchange', 'page.task.detail.heatSwap'],
  ['freeRefrigeration', 'page.task.detail.freeCool'],
  ['bypass', 'page.task.detail.pangTong'],
  ['automatic', 'page.task.detail.auto'],
]
const textIn =
  (choices: readonly Choice[] = []) =>
  (value: string) => {
    const choice = choices.find(([one]) => one === value)
    return choice ? t(choice[1]) : value
  }
const nameOf = ({ name }: Picked) => name

/** The orders in which units are listed, where the cloud's usual one does not help. */
const byState = { orderBy: 'status,name', orderDirection: 'ASC', sorted: false } as const
export const orders = {
  toChoose: { ...byState, origin: '2' },
  toManage: { ...byState, origin: undefined },
  lastChanged: { orderBy: 'updateConfTime,lastOnlineTime', orderDirection: 'DESC', sorted: false },
} as const

const FEW = 10
/** The calls behind a list of such units. */
export function listOf<U extends IndoorUnit>(kind: AirUnits<U>, order?: (typeof orders)[keyof typeof orders]) {
  const listQuery = (filter: Filter): UnitListAsk => ({
    ...criteria(kind.deviceType, filter),
    deviceType: [kind.deviceType],
    status: filter.status,
    runMode: [...filter.runMode],
    cardView: true,
    origin: serviceCentre.get() ?? '',
    ...order,
  })
  const matches = (filter: Filter) => allRows(kind.list, listQuery(filter))
  /** loads one unit again */
  async function again({ nid, deviceNo }: U, options?: CallOptions): Promise<U | undefined> {
    const found = await allRows(kind.list, listQuery({ ...emptyFilter, name: deviceNo }), options)
    return found.find((unit) => unit.nid === nid)
  }
  return {
    list: kind.list,
    listQuery,
    words: {
      runMode: textIn(modes),
      locks: textIn(kind.locks),
      typeName: textIn(kind.types),
      groups: nameOf,
      systems: nameOf,
    },
    // the modes belong to the chosen state: they are forgotten when another state is chosen
    ofState: { runMode: [] },
    async counts(filter: Filter) {
      const { data } = await kind.counts(criteria(kind.deviceType, filter))
      return data && { ...data, total: data.total ?? data.realtimeStatusTotal ?? 0 }
    },
    matches,
    again,
    /** these units as they are now: a few one by one, since there can be thousands of others */
    read: async (units: readonly U[]) =>
      units.length > FEW
        ? matches(emptyFilter)
        : (await Promise.all(units.map((unit) => again(unit)))).flatMap((unit) => unit ?? []),
  }
}
