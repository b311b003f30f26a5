import { api, type CallOptions } from '@/api/client'
import { allRows } from '@/api/pages'
import type { HeatPumpFilter, HeatPumpListAsk, HeatPumpUnit, MasterType, HeatPumpPartition } from '@/api/calls/heatPump'
import { dict } from '@/api/dictionaries'
import { idsOf, type Picked } from '@/features/groups/filterDraft'
import { inChinese, t } from '@/locale'
import { session } from '@/store/session'
import { states } from './states'
import { heldBack, isSelectable, types } from './unit'
import { isSameId } from '@/utils/same'

export type RunMode = NonNullable<HeatPumpFilter['runModeList']>[number]

/** What a user narrows the list of heat pumps by. Empty fields ask for nothing. */
export interface Filter {
  /** a device status; empty for any */
  status: string
  /** modes of the running units */
  runModes: readonly RunMode[]
  masterType: MasterType | ''
  /** partitions, with their codes for ids; `UNPARTITIONED` gathers the units without one */
  partitions: readonly Picked[]
  /** a part of a name */
  name: string
}

export const emptyFilter: Filter = { status: '', runModes: [], masterType: '', partitions: [], name: '' }

export const UNPARTITIONED = -1
export const isUnpartitioned = ({ id }: Pick<HeatPumpPartition, 'id'>) => isSameId(id, UNPARTITIONED)
export const DEVICE_TYPE = 'commercialHeatPump'

const projectId = () => session.project.value?.id ?? ''

/**
 * The filter as the cloud takes it. The list, its counts and "select all" must all ask with these fields, so that they
 * mean the same units.
 */
function criteria({ masterType, name, runModes, partitions }: Filter): HeatPumpFilter {
  const chosen = idsOf(partitions)
  const codes = chosen.filter((code) => code !== UNPARTITIONED).map(String)
  return {
    masterType,
    deviceName: name || undefined,
    runModeList: [...runModes],
    partitionCodeList: codes.length ? codes : undefined,
    unGroupDevice: chosen.includes(UNPARTITIONED),
  }
}

export const listQuery = (filter: Filter): HeatPumpListAsk => ({
  ...criteria(filter),
  status: filter.status,
  projectId: projectId(),
  isQuerySystemList: true,
})

/** The same for a schedule, which looks anew each time that it runs: it is for no state or mode. */
export function lastingQuery(filter: Filter): Partial<HeatPumpListAsk> {
  const { runModeList: _, unGroupDevice, ...rest } = criteria(filter)
  // without a partition only what is said to be wanted
  return {
    ...rest,
    ...(unGroupDevice && { unGroupDevice }),
    status: '',
    projectId: projectId(),
    deviceType: DEVICE_TYPE,
  }
}

/** Turns the query that a schedule has stored back into a filter. Such a query never names a state. */
export function filterOf({ deviceName = '', partitionCodeList = [], unGroupDevice }: HeatPumpFilter = {}): Filter {
  const ids = [...partitionCodeList.filter((code) => code !== null), ...(unGroupDevice ? [UNPARTITIONED] : [])]
  const partitions = ids.length ? [{ name: t('page.heatpump.device.group'), ids }] : [] // the query has no names
  return { ...emptyFilter, name: deviceName, partitions }
}

/** The modes in which running units can be searched for. */
export const modes = (): { value: RunMode; name: string }[] => [
  { value: 'cooling', name: t('page.strategic.activity.refrigeration') },
  { value: 'heating', name: t('page.task.detail.heat') },
  { value: 'heatingWater', name: t('pages.heatPump-device.filter.realtimeStatus.制热水') },
]

export function stateText(code: string) {
  const own = states.find((state) => state.code === code)?.text
  return own ? t(own) : dict('deviceStatus').text(code)
}

/** How many cards stand beside each other: only Chinese has words that are short enough for two. */
export const cardsInRow = () => (inChinese() ? 2 : 1)

async function countsOf(filter: Filter, type: 1 | 2) {
  const ask = { deviceTypes: [DEVICE_TYPE], projectId: projectId(), type, staticsType: 1 }
  const { data } = await api.postContractRealtimeContractStatistic({ ...criteria(filter), ...ask })
  return data && { total: data.realtimeStatusTotal, deviceStatus: data.deviceStatus }
}

/** Names that hold a text. The cloud also finds units by their serial numbers, but only names are suggested. */
async function names(text: string): Promise<string[]> {
  const found = await allRows(api.getHeatpumpDeviceList, listQuery({ ...emptyFilter, name: text }))
  const wanted = text.toLowerCase()
  return [...new Set(found.map((unit) => unit.name))].filter((one) => one.toLowerCase().includes(wanted))
}

/** The calls behind a list of heat pumps. */
export const devices = {
  list: api.getHeatpumpDeviceList,
  listQuery,
  counts: (filter: Filter) => countsOf(filter, 2),
  stateText,
  names,
  words: {
    runModes: (mode: RunMode) => modes().find(({ value }) => value === mode)?.name ?? mode,
    masterType: (type: string) => (types[type] ? t(types[type].text) : type),
    partitions: ({ name }: Picked) => name,
  },
  // the modes belong to the chosen state: they are forgotten when another state is chosen
  ofState: { runModes: [] },
}

const matches = (filter: Filter) => allRows(api.getHeatpumpDeviceList, listQuery(filter))
/** The same for lists to choose from: offline units, which take no command, come last. */
export const choosing = {
  ...devices,
  listQuery: (filter: Filter): HeatPumpListAsk => ({
    ...criteria(filter),
    status: filter.status,
    projectId: projectId(),
    deviceType: [DEVICE_TYPE],
    cardView: true,
    sorted: false,
    orderBy: 'status',
    orderDirection: 'DESC',
  }),
  counts: (filter: Filter) => countsOf(filter, 1),
  selectable: isSelectable,
  why(unit: HeatPumpUnit) {
    const reason = heldBack(unit)
    return reason && t(reason)
  },
  matches,
  read: () => matches(emptyFilter),
}

/** Loads one unit again. */
export const again = async ({ nid }: HeatPumpUnit, options?: CallOptions): Promise<HeatPumpUnit | undefined> =>
  (await api.getHeatpumpDeviceByNid({ nid }, options)).data
