import { Network } from '@capacitor/network'
import { appEvent } from '@/shell/events'

export const online = async () => (await Network.getStatus()).connected

/** Told when the line is there again. */
export const lineBack = appEvent()
void Network.addListener('networkStatusChange', ({ connected }) => connected && lineBack.emit())
