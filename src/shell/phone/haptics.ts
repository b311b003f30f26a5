import { Haptics, ImpactStyle } from '@capacitor/haptics'

/** A short vibration, where the phone has one. */
export const pulse = () => void Haptics.impact({ style: ImpactStyle.Medium }).catch(() => undefined)
