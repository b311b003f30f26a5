import { shallowReactive, shallowRef, type Ref } from 'vue'
import { t } from '@/locale'

interface Told {
  title?: string
  content?: string
  /** a tap beside it closes it: it only tells something */
  light?: boolean
  /** it comes up without a tap, perhaps right under a finger: in its first second it takes no answer */
  sudden?: boolean
}
/** Something that is told, with one button. */
export interface Notice extends Told {
  confirmText?: string
}
/** Each button of a question names what it does; the careful one, which answers "cancel", comes first. */
export interface Question extends Told {
  cancelText: string
  confirmText: string
  /** "confirm" throws away what somebody has filled in or set up: the other button is the highlighted one */
  loses?: boolean
}

export type DialogAnswer = 'confirm' | 'cancel' | 'closed'

export type OpenDialog = (({ readonly kind: 'alert' } & Notice) | ({ readonly kind: 'confirm' } & Question)) & {
  readonly id: number
  readonly awake: Readonly<Ref<boolean>>
  readonly answer: (answer: DialogAnswer) => void
}

/** The dialogs that wait for an answer; `DialogHost` draws them. */
export const openDialogs = shallowReactive<OpenDialog[]>([])

let nextId = 1
const WAKES = 1000

function ask(asked: ({ kind: 'alert' } & Notice) | ({ kind: 'confirm' } & Question), over?: AbortSignal) {
  return new Promise<DialogAnswer>((resolve) => {
    const awake = shallowRef(!asked.sudden)
    if (asked.sudden) setTimeout(() => (awake.value = true), WAKES)
    const dialog: OpenDialog = {
      ...asked,
      awake,
      id: nextId++,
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
  alert: (notice: Notice) => ask({ kind: 'alert', ...notice }) as Promise<'confirm' | 'closed'>,
  confirm: (question: Question, over?: AbortSignal) => ask({ kind: 'confirm', ...question }, over),
}

/** Asks whether what was filled in may be lost. Pages and sheets do so by themselves. */
export const sureToLeave = async (content = t('page.schedule.create.validQuit')) =>
  (await dialogs.confirm({
    title: t('common.prompt'),
    content,
    cancelText: t('common.stay'),
    confirmText: t('page.schedule.create.quitBtn'),
    loses: true,
  })) === 'confirm'
