import { t, type TextKey } from '@/locale'
import { onUnsaved } from '@/shell/page'

/** Asks before a page is left whose commands have been set but not sent. */
export const askBeforeLeaving = (unsent: () => boolean, question: TextKey = 'page.remote-control.escConfirm') =>
  onUnsaved(() => unsent() && t(question))
