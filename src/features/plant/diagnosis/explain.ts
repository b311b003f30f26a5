import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'

/** Says what a figure means. */
export const explain = (...texts: string[]) =>
  void dialogs.alert({
    title: t('page.water.fault-diagnosis.indexDetail'),
    content: texts.join('\n\n'),
    confirmText: t('page.guide.iknow'),
  })
