import type { TaskRow } from '@/api/calls/tasks'
import { t } from '@/locale'

/** What the tasks of a log belong to. */
export const toAreas = ({ area }: TaskRow) =>
  [t('page.report.areaName'), area?.join(t('page.device.detail.separator'))] as const
export const toSchedule = ({ scheduleTask }: TaskRow) =>
  [t('page.report.scheduleName'), scheduleTask?.scheduleName] as const
