import type { Gateway } from '@/api/calls/members'
import { useChange } from '@/api/change'
import { api } from '@/api/client'

type Known = Pick<Gateway, 'gatewaySn' | 'nid' | 'sysId'>

/** The cloud needs a moment until a gateway that was bound or set free is seen everywhere. */
const settled = () => new Promise((resolve) => setTimeout(resolve, 2000))

/** Binds gateways to a project and sets them free. Each gives whether it was done, once the cloud tells so everywhere. */
export function useGateways(projectId: string) {
  const ask = ({ gatewaySn, nid, sysId }: Known) => ({
    projectId,
    deviceList: [{ deviceSn: gatewaySn, deviceNid: nid, sysId }],
  })
  /** looks whether the gateway is bound to the project by now, or no longer */
  const found = (isBound: boolean) => async (gateway: Known) => {
    const { data = [] } = await api.getGatewaySnList({ projectId })
    return data.some(({ gatewaySn }) => gatewaySn === gateway.gatewaySn) === isBound ? { success: true } : undefined
  }
  const adding = useChange((gateway: Known) => api.addDeviceBySn(ask(gateway)), { found: found(true) })
  const removing = useChange((gateway: Known) => api.deleteDeviceBySn(ask(gateway)), { found: found(false) })
  const done =
    ({ run }: typeof adding) =>
    async (gateway: Known) => {
      if ((await run(gateway)).ending !== 'done') return false
      await settled()
      return true
    }
  return { bind: done(adding), free: done(removing) }
}
