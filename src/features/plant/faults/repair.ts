import { api } from '@/api/client'
import { orderRepair } from '@/features/repair/order'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { toast } from '@/shell/notices'
import { session } from '@/store/session'
import type { Plant } from '../plant'

const projectCode = () => session.project.value?.code ?? ''

/** Whether machines of this project can be reported for repair. */
export const canRepair = async () => !!(await api.getIsSupportRepair({ projectCode: projectCode() })).data

/** Reports every machine of the project that needs it: one engineer comes for all of them. */
export async function reportAll({ kind, filter }: Plant) {
  const { data = [] } = await api.getRepairDeviceInfo({ projectCode: projectCode(), ...filter })
  if (!data.length) return toast(t('pages.water.detail.hasRepairOrder'))
  if (data.length > 1) {
    const content = t('page.water.warning.multipleRepair')
    if ((await dialogs.alert({ title: t('common.prompt'), content })) !== 'confirm') return
  }
  orderRepair(
    data.map(({ nid, name }) => ({ nid, deviceName: name })),
    kind,
  )
}
