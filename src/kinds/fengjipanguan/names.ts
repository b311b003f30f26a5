/*
 * Remembers the names searched for and suggests names of fan-coils in the current project.
 */
import { api } from '@/api/client'
import { allRows } from '@/api/pages'
import { session } from '@/store/session'
import { stored } from '@/shell/storage'

/** The last names of fan-coils searched for, newest first. */
export const lastSearches = stored<string[]>('device_history_FCU')

export async function suggest(key: string) {
  const { id = '', code } = session.project.value ?? {}
  const found = await allRows(api.getDeviceListFCU, {
    key,
    deviceType: ['AC_FCU'],
    projectId: id,
    projectCode: code,
    cardView: true,
  })
  // Names are not made distinct: two units of the same name give it twice.
  return found.map(({ name }) => name)
}
