import { api } from '@/api/client'
import { firstRows } from '@/api/firstRows'
import { session } from '@/store/session'
import { stored } from '@/shell/storage'

/** The last names of fan-coils searched for, newest first. */
export const lastSearches = stored<string[]>('device_history_FCU')

export async function suggest(key: string) {
  const { id = '', code } = session.project.value ?? {}
  const { data } = await firstRows(api.getDeviceListFCU, {
    key,
    deviceType: ['AC_FCU'],
    projectId: id,
    projectCode: code,
    cardView: true,
  })
  return data?.map(({ name }) => name)
}
