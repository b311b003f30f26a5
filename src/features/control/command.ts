import type { ControlItem } from '@/api/calls/control'
import { api } from '@/api/client'
import { t } from '@/locale'
import { toast } from '@/shell/notices'
import { session } from '@/store/session'
import { sendAndFollow } from './follow'

interface Told {
  /** the cloud's word for what is commanded: "indoor", "elevator" … */
  deviceType: string
  controls: ControlItem[]
}

const projectId = () => session.project.value?.id ?? ''

/** Commands one unit and says what became of it. `checked` asks first whether a lock of the unit is in the way. */
export const commandUnit = (nid: string, { deviceType, controls }: Told, { checked = false } = {}) =>
  sendAndFollow({
    key: nid,
    async check() {
      if (!checked) return true
      const { data } = await api.postSingleControlLockConflictCheck({ nid, controls })
      if (data?.isConflict) toast(data.conflictDesc || t('page.device.instructFail'))
      return !data?.isConflict
    },
    send: async () => (await api.deviceControl({ controls, deviceType, nid, projectId: projectId() })).data,
    read: async (recordId) => (await api.getActionTaskRecord({ recordId })).data,
  })

/** Commands exactly the units named, and gives the id of the task that tells what becomes of each. */
export async function commandUnits(units: readonly { nid: string }[], { deviceType, controls }: Told) {
  const { data } = await api.batchDeviceControl({
    controls,
    nidList: units.map(({ nid }) => nid),
    projectId: projectId(),
    deviceType,
    repeatCheck: false,
    isAll: 0,
  })
  return data
}

/** Says what became of a command to many units, once all of them have answered. */
export const tellOutcome = (taskId: string | undefined) =>
  sendAndFollow({
    key: taskId ?? '',
    send: async () => taskId,
    async read() {
      const { data } = await api.getActionTaskDetail({ taskId: taskId! })
      return data && { status: taskStates[data.status] }
    },
  })
const taskStates = { 1: 'PROCESSING', 2: 'PARTIAL_FAIL', 3: 'SUCCESS', 4: 'FAIL' } as const
