import type { Envelope } from '@/api/calls'
import { useValue } from '@/api/saving'
import { t } from '@/locale'
import { toast } from '@/shell/notices'
import { session } from '@/store/session'
import { unitSettled } from '@/store/units'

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
