import { t } from '@/locale'

/** The service centres that an overseas user can be at. */
export const centres = () =>
  [
    { value: 'en', name: t('page.user.setting.switchServiceUS') },
    { value: 'eu', name: t('page.user.setting.switchServiceUA') },
  ] as const
