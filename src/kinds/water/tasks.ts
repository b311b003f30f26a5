import type { TaskDetail } from '@/api/calls/tasks'
import { commandRows, type CommandRows } from '@/features/tasks/commandRows'
import { pick } from '@/locale'

/** These are done or not: they have no value worth telling. */
const ONCE = ['i_start', 'i_stop', 'w_reset']

/** The commands of a chiller in words. */
export function rowsOf({ devicePropertyList }: TaskDetail): CommandRows {
  const all = devicePropertyList ?? []
  const rows = commandRows(all.filter(({ name }) => !ONCE.includes(name)))
  const done = all.filter(({ name }) => ONCE.includes(name)).map(({ title }) => ({ text: pick(title) }))
  return { ...rows, basic: [...done, ...rows.basic] }
}
