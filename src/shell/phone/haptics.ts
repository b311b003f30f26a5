import { Haptics, ImpactStyle } from '@capacitor/haptics'

/** One light tap in the hand; a phone without it stays quiet. */
export const pulse = () => void Haptics.impact({ style: ImpactStyle.Medium }).catch(() => undefined)
