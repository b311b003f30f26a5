import { computed } from 'vue'
import type { ChillerDetail } from '@/api/calls/chiller'
import { useChange } from '@/api/change'
import { api } from '@/api/client'
import { useLoad } from '@/api/load'
import { t } from '@/locale'
import { toast } from '@/shell/notices'
import { session } from '@/store/session'

/** only these can be commanded */
const CONTROLLED = 'waterCooledChiller'
/** It does what its master is told, and takes no commands of its own. */
export const isSlave = ({ masterSalveCode }: Pick<ChillerDetail, 'masterSalveCode'>) => Number(masterSalveCode) === 2
export const canBeControlled = (machine?: Pick<ChillerDetail, 'deviceType' | 'masterSalveCode'>) =>
  machine?.deviceType === CONTROLLED && !isSlave(machine)

/**
 * Who may command a project's chillers: managers once their application has been granted, others by their right.
 * "asks" can apply, "applied" has done so, "none" must ask a manager.
 */
export function useControlAccess() {
  const { project, manages } = session
  const projectCode = project.value?.code ?? ''
  const look = async () => ({
    data: (manages.value && (await api.postChillerCheckControlAuth({ projectCode })).data) || 1,
  })
  let latest: ReturnType<typeof look> | undefined
  const { data: status, failed, run: check } = useLoad(() => (latest = look()))
  const { busy: applying, run } = useChange(api.postChillerSendControlAuth, { again: true })
  /** Says whether the application is with the cloud. */
  async function apply(): Promise<boolean> {
    if ((await run({ projectCode })).ending !== 'done') return false
    toast(t('page.device.detail.applyPermission'))
    await check()
    return true
  }
  const access = computed(() =>
    manages.value
      ? ({ 1: 'asks', 2: 'applied', 3: 'granted' } as const)[status.value ?? 1]
      : session.can('controlChillers')
        ? 'granted'
        : 'none',
  )
  return {
    access,
    /** nobody knows yet, or the cloud does not say */
    open: computed(() => manages.value && status.value === undefined),
    failed,
    check,
    apply,
    applying,
    /** Ends with the latest look at it, so that nobody applies for what they have. */
    known: () => latest?.catch(() => undefined),
  }
}
