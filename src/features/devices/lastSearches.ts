import { stored } from '@/shell/storage'

/** The last names searched for, newest first. Declared here and not in the page, which is made anew each time. */
export const lastSearches = stored<string[]>('device_history')
