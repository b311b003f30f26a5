import { shallowReactive } from 'vue'
import { t } from '@/locale'

export interface DialogTexts {
  title?: string
  content?: string
  confirmText?: string
  cancelText?: string
  /** a tap beside it closes it: it only tells something */
  light?: boolean
}

export type DialogAnswer = 'confirm' | 'cancel' | 'closed'

export interface OpenDialog extends DialogTexts {
  readonly id: number
  readonly kind: 'alert' | 'confirm'
  readonly answer: (answer: DialogAnswer) => void
}

/** The dialogs that wait for an answer; `DialogHost` draws them. */
export const openDialogs = shallowReactive<OpenDialog[]>([])

let nextId = 1

function ask(kind: OpenDialog['kind'], texts: DialogTexts, over?: AbortSignal): Promise<DialogAnswer> {
  return new Promise((resolve) => {
    const dialog: OpenDialog = {
      confirmText: t('common.confirm'),
      cancelText: t('common.cancel'),
      ...texts,
      id: nextId++,
      kind,
      answer(answer) {
        const at = openDialogs.indexOf(dialog)
        if (at < 0) return
        openDialogs.splice(at, 1)
        resolve(answer)
      },
    }
    openDialogs.push(dialog)
    over?.addEventListener('abort', () => dialog.answer('closed'), { once: true })
  })
}

/**
 * Asks a question above all pages and resolves to the answer. The back key gives "closed", and so does aborting `over`,
 * for a question that no longer applies.
 */
export const dialogs = {
  alert: (texts: DialogTexts) => ask('alert', texts) as Promise<'confirm' | 'closed'>,
  confirm: (texts: DialogTexts, over?: AbortSignal) => ask('confirm', texts, over),
}

/** Asks whether what was filled in may be lost. Pages and sheets do so by themselves. */
export const sureToLeave = async (texts?: DialogTexts) =>
  (await dialogs.confirm({ title: t('common.prompt'), content: t('page.schedule.create.validQuit'), ...texts })) ===
  'confirm'
