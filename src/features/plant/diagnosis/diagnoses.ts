import { reactive } from 'vue'
import { api } from '@/api/client'
import { newest } from '@/api/newest'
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

  const [latestWarnings, latestHealth] = [newest(), newest()]
  function warnings(nids: readonly string[]) {
    const counts = latestWarnings.begin()
    return Promise.allSettled(
      nids.map(async (nid) => {
        const { data } = await api.getUnreadNum({ nid })
        if (!counts()) return
        Object.assign(of(nid), { unread: data?.unreadNum ?? 0, latest: data?.latestReportTime?.slice(0, 10) || '-' })
      }),
    )
  }
  function health(nids: readonly string[]) {
    const counts = latestHealth.begin()
    return Promise.allSettled(
      nids.map(async (deviceNid) => {
        const { data } = await api.getDeviceHistory({ deviceNid, index: 'resfdd_healthScore' })
        if (counts()) of(deviceNid).health = score(data?.data[0]?.resfdd_healthScore)
      }),
    )
  }
  return { of, warnings, health }
}
