import { reactive } from 'vue'
import { dateText } from '@/utils/dates'
import { t } from '@/locale'
import { atProject } from '@/utils/time'

/** The newest day that the power statistics know. */
export function yesterday(): string {
  const day = atProject()
  day.setDate(day.getDate() - 1)
  return dateText('day', day)
}

/** The month and the year looked at last, kept until the app ends; the upright and the turned view show the same. */
export const powerShown = reactive({ step: 'month' as 'month' | 'year', month: '', year: '' })
export const powerSteps = () =>
  [
    { val: 'month', name: t('page.zef.energy.monthStat') },
    { val: 'year', name: t('page.zef.energy.yearStat') },
  ] as const
