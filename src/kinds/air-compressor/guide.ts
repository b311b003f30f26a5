import { stored } from '@/shell/storage'

/** the guide to the home of air compressors has been seen */
export const guideSeen = stored<boolean>('isFirstLaunchAirCompressorModule')
