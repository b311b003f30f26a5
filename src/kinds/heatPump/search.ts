import { stored } from '@/shell/storage'

/** The last names searched for among heat pumps, newest first. */
export const lastSearches = stored<string[]>('heatpump_device_history')
