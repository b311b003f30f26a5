import { api } from '@/api/client'
import { allRows } from '@/api/pages'
import { orderRepair } from '@/features/repair/order'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { toast } from '@/shell/notices'
import { session } from '@/store/session'
import type { Plant } from '../plant'

const projectCode = () => session.project.value?.code ?? ''

/** Whether machines of this project can be reported for repair. */
export const canRepair = async () => !!(await api.getIsSupportRepair({ projectCode: projectCode() })).data

/** The machines of the project that need a repair. Who sees no warnings orders none because of them. */
async function needy({ filter, warns, warningTab, diagnoses }: Plant) {
  const { data = [] } = await api.getRepairDeviceInfo({ projectCode: projectCode(), ...filter })
  if (warningTab || (warns && diagnoses()) || !data.length) return data
  const projectId = session.project.value?.id ?? ''
  const faults = await allRows(api.getDevicesFaultByPage, { projectId, status: 1, ...filter })
  const broken = new Set(faults.map(({ nid }) => nid))
  return data.filter(({ nid }) => broken.has(nid))
}

/** Reports every machine that needs it: one engineer comes for all of them. */
export async function reportAll(plant: Plant) {
  const data = await needy(plant)
  if (!data.length) return toast(t('repair.nothingToReport'))
  if (data.length > 1) {
    const content = t('page.water.warning.multipleRepair')
    if ((await dialogs.alert({ title: t('common.prompt'), content })) !== 'confirm') return
  }
  orderRepair(
    data.map(({ nid, name }) => ({ nid, deviceName: name })),
    plant.kind,
  )
}
