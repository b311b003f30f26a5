import { stored } from '@/shell/storage'

/** The names given last, newest first; a sign-out forgets them. */
export const lastNames = {
  devices: stored<string[]>('device_reNameHistory_list'),
  groups: stored<string[]>('topology_groupName_list'),
}

/** The names with a new one in front, at most six. A name that is used again leaves only five. */
export const withName = (name: string, names: readonly string[]) => [...new Set([name, ...names].slice(0, 6))]
