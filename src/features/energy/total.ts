import { isMixed } from '@/features/projects/projects'
import { t } from '@/locale'

/** What the total is of: where other machines stand too, it says that they are not in it. */
export function totalName(): string {
  const total = t('page.zef.energy.totalPower')
  return isMixed() ? `${total} · ${t('page.zir.fault.system1')}` : total
}
