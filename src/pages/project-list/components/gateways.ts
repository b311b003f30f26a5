import type { Gateway } from '@/api/calls/members'
import { deletionOf, useRemoving } from '@/api/acting'
import { unlessRefused, useChange, type Ending } from '@/api/change'
import { api } from '@/api/client'
import { t } from '@/locale'
import { loading } from '@/shell/notices'

type Known = Pick<Gateway, 'gatewaySn' | 'nid' | 'sysId'>

/** The cloud needs a moment until a gateway that was bound or set free is seen everywhere. */
const settled = () => new Promise((resolve) => setTimeout(resolve, 2000))

/** Binds gateways to a project and sets them free. Each gives whether it was done, once the cloud tells so everywhere. */
export function useGateways(projectId: string) {
  const ask = ({ gatewaySn, nid, sysId }: Known) => ({
    projectId,
    deviceList: [{ deviceSn: gatewaySn, deviceNid: nid, sysId }],
  })
  const read = async ({ gatewaySn }: Known) =>
    (await api.getGatewaySnList({ projectId })).data?.find((one) => one.gatewaySn === gatewaySn)
  const adding = useChange((gateway: Known) => api.addDeviceBySn(ask(gateway)), {
    found: async (gateway) => ((await read(gateway)) ? { success: true } : undefined),
  })
  const removing = useRemoving<Known>({
    read,
    async say({ gatewaySn, sysId }) {
      const units = { projectId, deviceType: 'indoor', vrfNids: [sysId] }
      const n = (await api.postRealtimeContractStatistic(units).catch(unlessRefused))?.data?.total
      const content = n ? t('gateway.takes', { n }) : t('gateway.takesAll')
      return { ...deletionOf(`SN ${gatewaySn}`), content } // it can be bound again
    },
    send: (gateway) => api.deleteDeviceBySn(ask(gateway)),
  })
  const done =
    ({ run }: { run(gateway: Known): Promise<Ending<unknown>> }) =>
    async (gateway: Known) => {
      if ((await run(gateway)).ending !== 'done') return false
      await settled().finally(loading())
      return true
    }
  return { bind: done(adding), free: done(removing) }
}
