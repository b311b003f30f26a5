import { Network } from '@capacitor/network'

export const online = async () => (await Network.getStatus()).connected
