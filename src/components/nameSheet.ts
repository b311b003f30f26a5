import { stored } from '@/shell/storage'

/** The names given last, newest first; a sign-out forgets them. */
export const lastNames = {
  devices: stored<string[]>('device_reNameHistory_list'),
  groups: stored<string[]>('topology_groupName_list'),
}

/** The list is cut before repeats are taken out, so a name used again leaves one place free. */
export const withName = (name: string, names: readonly string[]) => [...new Set([name, ...names].slice(0, 6))]
