import type { TaskRow } from '@/api/calls/tasks'
import { builtInName } from '@/features/shortcuts/shortcut'
import { t } from '@/locale'

/** For `belongsTo` of the tabs of the log. */
export const toAreas = ({ area }: TaskRow) => area?.join(t('page.device.detail.separator'))
/** The shortcuts that every project has are named in the user's language. */
const BUILT_IN: readonly unknown[] = ['设备全开', '设备全关']
export const nameOfShortcut = ({ quickControl }: Pick<TaskRow, 'quickControl'>) => {
  const name = quickControl?.name
  return name && BUILT_IN.includes(name) ? builtInName(name) : name
}
export const toSchedule = ({ scheduleTask }: TaskRow) => scheduleTask?.scheduleName
