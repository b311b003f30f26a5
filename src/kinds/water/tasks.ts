import type { TaskDetail } from '@/api/calls/tasks'
import { commandRows } from '@/features/tasks/commandRows'

/** These are done or not: they have no value worth telling. */
const once = { section: 'normal', log: ({ title }: { title: string }) => title } as const

/** What the log tells of the commands of a chiller. */
export const logged = { i_start: once, i_stop: once, w_reset: once }

export const rowsOf = ({ devicePropertyList }: TaskDetail) => commandRows(devicePropertyList ?? [], logged)
