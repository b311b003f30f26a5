import { reactive } from 'vue'
import { api } from '@/api/client'
import { decimal } from '@/utils/figures'

/** What the cloud's diagnosis says of one machine. */
export interface Diagnosis {
  /** two decimals, or "-" */
  health: string
  unread: number
  latest: string
}

/** "nan" is the cloud's word for a machine that did not run. */
export const score = (value?: number | 'nan' | null) =>
  value === undefined || value === null || !Number.isFinite(Number(value)) ? '-' : decimal(value, 2)

/** The diagnoses of a list of machines. Each is asked for alone; one that fails keeps what it said before. */
export function useDiagnoses() {
  const found = reactive<Record<string, Diagnosis>>({})
  const of = (nid: string) => (found[nid] ??= { health: '-', unread: 0, latest: '-' })

  const warnings = (nids: readonly string[]) =>
    Promise.allSettled(
      nids.map(async (nid) => {
        const { data } = await api.getUnreadNum({ nid })
        Object.assign(of(nid), { unread: data?.unreadNum ?? 0, latest: data?.latestReportTime?.slice(0, 10) || '-' })
      }),
    )
  const health = (nids: readonly string[]) =>
    Promise.allSettled(
      nids.map(async (deviceNid) => {
        const { data } = await api.getDeviceHistory({ deviceNid, index: 'resfdd_healthScore' })
        of(deviceNid).health = score(data?.data[0]?.resfdd_healthScore)
      }),
    )
  return { of, warnings, health }
}
