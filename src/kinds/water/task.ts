import type { TaskDetail } from '@/api/calls/tasks'
import { commandRows } from '@/features/tasks/commandRows'
import { logged as rooms } from '../zef/rows'

/** Commands without a value: the log only says what was done. */
const once = { section: 'normal', log: ({ title }: { title: string }) => title } as const

/** How the log shows the commands of a chiller, and locks as for rooms. */
const locks = Object.entries(rooms).filter(([, { section }]) => section === 'lock')
export const logged = { ...Object.fromEntries(locks), i_start: once, i_stop: once, w_reset: once }

export const rowsOf = ({ devicePropertyList }: TaskDetail) => commandRows(devicePropertyList ?? [], logged)
