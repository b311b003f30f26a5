import { t, type TextKey } from '@/locale'
import { onUnsaved } from '@/shell/page'

const QUESTION: Question = {
  title: 'common.prompt',
  content: 'page.remote-control.escConfirm',
  confirmText: 'page.schedule.create.quitBtn',
}
export type Question = Record<'title' | 'content' | 'confirmText', TextKey>

/** Asks before a page is left whose commands have been set but not sent. */
export const askBeforeLeaving = (unsent: () => boolean, { title, content, confirmText } = QUESTION) =>
  onUnsaved(() => unsent() && { title: t(title), content: t(content), confirmText: t(confirmText) })
