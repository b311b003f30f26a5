import type { TaskRow } from '@/api/calls/tasks'
import { t, type TextKey } from '@/locale'

/** What the tasks of a log belong to. */
export const toAreas = ({ area }: TaskRow) => area?.join(t('page.device.detail.separator'))
/** The shortcuts that every project has are named in the user's language. */
const BUILT_IN: Record<string, TextKey> = { 设备全开: 'page.shortcut.allOn', 设备全关: 'page.shortcut.allOff' }
export const nameOfShortcut = ({ quickControl }: Pick<TaskRow, 'quickControl'>) => {
  const name = quickControl?.name
  return name && name in BUILT_IN ? t(BUILT_IN[name]!) : name
}
export const toSchedule = ({ scheduleTask }: TaskRow) => scheduleTask?.scheduleName
