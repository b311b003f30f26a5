import { api, type CallOptions } from '@/api/client'
import type { HeatPumpFilter, HeatPumpListAsk, HeatPumpUnit, MasterType } from '@/api/calls/heatPump'
import { dict } from '@/api/dictionaries'
import type { homeToDevices } from '@/features/devices/handover'
import type { Id } from '@/features/groups/tickTree'
import { allRows } from '@/features/lists/pagedList'
import { t } from '@/locale'
import { handover } from '@/shell/events'
import { session } from '@/store/session'

export type RunMode = NonNullable<HeatPumpFilter['runModeList']>[number]

/** What a user narrows the list of heat pumps by. Empty fields ask for nothing. */
export interface Filter {
  /** a device status; empty for any */
  status: string
  /** modes of the running units */
  runModes: readonly RunMode[]
  masterType: MasterType | ''
  /** partitions, by their codes; `UNPARTITIONED` gathers the units without one */
  partitions: readonly Id[]
  /** a part of a name */
  name: string
}

export const emptyFilter: Filter = { status: '', runModes: [], masterType: '', partitions: [], name: '' }

/** What a home page wants the list of heat pumps to show. */
export const homeToHeatPumps: typeof homeToDevices = handover('home_to_device_params_heatpump')

export const UNPARTITIONED = -1
export const DEVICE_TYPE = 'commercialHeatPump'

const projectId = () => session.project.value?.id ?? ''

/**
 * The one way from a filter to a question: the list, its counts and "select all" ask with the same fields, so that they
 * always mean the same units.
 */
function criteria({ masterType, name, runModes, partitions }: Filter): HeatPumpFilter {
  const codes = partitions.filter((code) => code !== UNPARTITIONED).map(String)
  return {
    masterType,
    deviceName: name || undefined,
    runModeList: [...runModes],
    partitionCodeList: codes.length ? codes : undefined,
    unGroupDevice: partitions.includes(UNPARTITIONED),
  }
}

export const listQuery = (filter: Filter): HeatPumpListAsk => ({
  ...criteria(filter),
  status: filter.status,
  projectId: projectId(),
  isQuerySystemList: true,
})

/** The filter behind a query for all that match, whatever state they are in. */
export const filterOf = ({ deviceName = '', partitionCodeList = [], unGroupDevice }: HeatPumpFilter = {}): Filter => ({
  ...emptyFilter,
  name: deviceName,
  partitions: [...partitionCodeList.filter((code) => code !== null), ...(unGroupDevice ? [UNPARTITIONED] : [])],
})

/** The name of a state: a unit that is off may stand by. */
export const stateText = (code: string) =>
  code === '3' ? t('pages.heatPump-device.filter.index.关机待机') : dict('deviceStatus').text(code)

/** The calls behind a list of heat pumps. */
export const devices = {
  pageSize: 40,
  list: api.getHeatpumpDeviceList,
  listQuery,
  async counts(filter: Filter) {
    const ask = { deviceTypes: [DEVICE_TYPE], projectId: projectId(), type: 2, staticsType: 1 }
    const { data } = await api.postContractRealtimeContractStatistic({ ...criteria(filter), ...ask })
    return data && { total: data.realtimeStatusTotal, deviceStatus: data.deviceStatus }
  },
  stateText,
}

export const matches = (filter: Filter) => allRows(api.getHeatpumpDeviceList, listQuery(filter))

/** One unit as it is now. */
export const again = async ({ nid }: HeatPumpUnit, options?: CallOptions): Promise<HeatPumpUnit | undefined> =>
  (await api.getHeatpumpDeviceByNid({ nid }, options)).data
