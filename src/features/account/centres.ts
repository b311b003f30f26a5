import { t } from '@/locale'
import type { Centre } from '@/store/keys'

/** The service centres that overseas users can choose from. */
export const centres = () =>
  [
    { value: 'en', name: t('page.user.setting.switchServiceUS') },
    { value: 'eu', name: t('page.user.setting.switchServiceUA') },
  ] as const

export const otherCentre = (centre: Centre): Centre => (centre === 'en' ? 'eu' : 'en')
