import { isMixed } from '@/features/projects/projects'
import { t } from '@/locale'

/** The name of the total. In a project with other machines it also says which system it counts. */
export function totalName(): string {
  const total = t('page.zef.energy.totalPower')
  return isMixed() ? `${total} · ${t('page.zir.fault.system1')}` : total
}
