import { Network } from '@capacitor/network'
import { appEvent } from '@/shell/events'

export const online = async () => (await Network.getStatus()).connected

/** Emitted when the phone is online again. */
export const lineBack = appEvent()
void Network.addListener('networkStatusChange', ({ connected }) => connected && lineBack.emit())
