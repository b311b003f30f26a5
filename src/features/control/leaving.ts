import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { onBack } from '@/shell/page'

/** Asks before a page is left whose commands have been set but not sent. */
export const askBeforeLeaving = (unsent: () => boolean) =>
  onBack(async () => {
    if (!unsent()) return false
    const answer = await dialogs.confirm({
      title: t('common.prompt'),
      content: t('page.remote-control.escConfirm'),
      confirmText: t('page.schedule.create.quitBtn'),
    })
    return answer !== 'confirm'
  })
