import type { Envelope } from '@/api/calls'
import { api } from '@/api/client'
import { useValue } from '@/api/saving'
import { namesOf } from '@/features/control/send'
import { t } from '@/locale'
import { toast } from '@/shell/notices'
import { session } from '@/store/session'
import { unitSettled, unitsTold } from '@/store/units'
import { bracketed } from '@/utils/words'
import { byId, type Unit } from './ticks'

type Names = { projectId: string; deviceNameList: { nid: string; deviceName: string }[] }

/** Gives a machine another name, and says whether it has it now, or is gone. `read` asks for the machine as it is. */
export function useNaming(
  call: (ask: Names) => Promise<Envelope>,
  read: (nid: string) => Promise<Envelope<{ name: string }>>,
) {
  const { save } = useValue('page.fault.detail.deviceName', {
    read: async (nid: string) => (await read(nid)).data?.name,
    send: (deviceName: string, nid) =>
      call({ projectId: session.project.value?.id ?? '', deviceNameList: [{ nid, deviceName }] }),
  })
  return async ({ nid, name }: { nid: string; name: string }, now: string) => {
    const done = await save(now, name, nid)
    if (done !== true) return done
    toast(t('page.device.edit.editSuccess'))
    unitSettled.emit({ nid })
    return true
  }
}

/** The same for several machines, which the cloud numbers. Those that others have named meanwhile can keep that name. */
export function useNamingMany<U extends Unit>(read: (units: readonly U[]) => Promise<readonly U[]>) {
  /** those that others have named; among several with the old name, by which they were chosen */
  let theirs: readonly Unit[] = []
  const { save } = useValue('page.fault.detail.deviceName', {
    async read(units: readonly U[], mine: string) {
      const now = byId(await read(units))
      if (!units.every(({ nid }) => now.has(nid))) return undefined
      const changed = units.flatMap(({ nid, name: old = nid }) => {
        const { name = nid } = now.get(nid)!
        return name === old ? [] : { nid, name, old }
      })
      const isMine = (name: string) => name === mine || (units.length > 1 && name.startsWith(`${mine}-`))
      const told = (name: string, old: string) => (units.length > 1 ? name + bracketed(old) : name)
      theirs = changed.flatMap(({ nid, name, old }) => (isMine(name) ? [] : { nid, name: told(name, old) }))
      return namesOf(theirs) || (changed.length ? mine : '')
    },
    async send(chosen: string, units, deviceName) {
      const kept = byId(chosen === deviceName ? [] : theirs)
      const nidList = units.flatMap(({ nid }) => (kept.has(nid) ? [] : nid))
      const { id: projectId, code: projectCode } = session.project.value ?? {}
      return nidList.length > 0 && api.app_deivceReName({ nidList, deviceName, projectId, projectCode })
    },
  })
  return async (units: readonly U[], name: string) => {
    const done = await save(name, '', units, name)
    if (done !== true) return done
    toast(t('page.device.rename.success'))
    unitsTold.emit(units.map(({ nid }) => nid))
    return true
  }
}
