import type { Gateway } from '@/api/calls/members'

export const gatewayAsk = (
  projectId: string,
  { gatewaySn, nid, sysId }: Pick<Gateway, 'gatewaySn' | 'nid' | 'sysId'>,
) => ({ projectId, deviceList: [{ deviceSn: gatewaySn, deviceNid: nid, sysId }] })

/** The cloud needs a moment until a gateway that was bound or set free is seen everywhere. */
export const settled = () => new Promise((resolve) => setTimeout(resolve, 2000))
