import { stored } from '@/shell/storage'

/** the guide to the home of chillers has been seen */
export const guideSeen = stored<boolean>('isFirstLaunchWaterModule')
