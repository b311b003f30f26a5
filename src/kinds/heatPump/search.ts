import { api } from '@/api/client'
import { stored } from '@/shell/storage'
import { emptyFilter, listQuery } from './devices'

/** The last names searched for among heat pumps, newest first. */
export const lastSearches = stored<string[]>('heatpump_device_history')

/** The cloud also finds units by their serial numbers, but only names are suggested. */
export async function suggest(name: string): Promise<string[]> {
  const ask = { ...listQuery({ ...emptyFilter, name }), pageIndex: 1, pageSize: 20 }
  const { data = [] } = await api.getHeatpumpDeviceList(ask)
  const wanted = name.toLowerCase()
  return [...new Set(data.map((unit) => unit.name))].filter((one) => one.toLowerCase().includes(wanted))
}
