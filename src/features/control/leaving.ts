import { t, type TextKey } from '@/locale'
import { onUnsaved } from '@/shell/page'

/** Asks before a page is left whose commands have been set but not sent. */
export const askBeforeLeaving = (
  unsent: () => boolean,
  question: TextKey = 'page.remote-control.escConfirm',
  /** names them, where they may be out of sight */
  left = () => '',
) => onUnsaved(() => unsent() && [t(question), left()].filter(Boolean).join('\n\n'))
