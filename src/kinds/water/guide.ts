import { stored } from '@/shell/storage'

/** true once the guide has been seen, although the key in the storage says "first launch" */
export const guideSeen = stored<boolean>('isFirstLaunchWaterModule')
