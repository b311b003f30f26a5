import { t } from '@/locale'
import { toast } from '@/shell/notices'
import type { Period } from '../rule/rule'

/** Changes the period of a schedule. The days that were left out of the old one are forgotten, and the user is told. */
export function inPeriod<P extends Period>(before: Period & { excludeDate?: string }, period: P) {
  const same = (['startDate', 'endDate', 'alwaysEnable'] as const).every(
    (name) => period[name] === undefined || period[name] === before[name],
  )
  if (same) return period
  if (before.excludeDate) toast(t('page.zef.schedule.detail.excludeDateTip'), 4000)
  return { ...period, excludeDate: '' }
}
