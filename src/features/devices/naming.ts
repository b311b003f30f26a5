import type { Envelope } from '@/api/calls'
import { useChange } from '@/api/change'
import { t } from '@/locale'
import { toast } from '@/shell/notices'
import { session } from '@/store/session'
import { unitSettled } from '@/store/units'

type Names = { projectId: string; deviceNameList: { nid: string; deviceName: string }[] }

/** Gives a machine another name, and says whether it has it now. */
export function useNaming(call: (ask: Names) => Promise<Envelope>) {
  const { run } = useChange(call, { again: true })
  return async (nid: string, deviceName: string): Promise<boolean> => {
    const projectId = session.project.value?.id ?? ''
    const { ending } = await run({ projectId, deviceNameList: [{ nid, deviceName }] })
    if (ending !== 'done') return false
    toast(t('page.device.edit.editSuccess'))
    unitSettled.emit({ nid })
    return true
  }
}
