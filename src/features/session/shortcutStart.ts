import { Capacitor } from '@capacitor/core'
import { actOnce } from '@/api/acting'
import { Undecided } from '@/api/change'
import { api, CallError } from '@/api/client'
import type { QuickControlDetail } from '@/api/calls/shortcuts'
import { usage } from '@/api/usage'
import { unitsTold } from '@/store/units'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { loading, toast } from '@/shell/notices'
import { quitApp, shortcutTaken, waitingShortcut } from '@/shell/phone/launch'
import { session } from '@/store/session'
import { isSameId } from '@/utils/same'
import { join } from '@/utils/words'

let question: AbortController | undefined
let running: Promise<void> | undefined

/** Takes back the question about a shortcut, since another one was tapped. */
export const dropShortcutQuestion = () => question?.abort()

/**
 * Runs the quick control whose entry on the home screen was tapped, whatever the project. Machines never switch unasked:
 * the question names the command. `began`: the app was started by it.
 */
export const runWaitingShortcut = (began = false) => (running ??= runAll(began).finally(() => (running = undefined)))

async function runAll(began: boolean) {
  // without a session the shortcut waits; another one may have been tapped while this one was asked about
  for (let id; session.token() && (id = waitingShortcut());) await run(id, began)
}

/** For this long people see that something is done. */
const SEEN = 2000

/** The shortcut with its project, where that is not the current one. Nothing if the user has read why not. */
async function find(quickControlId: string, over: AbortSignal) {
  for (;;)
    try {
      const { data: shortcut } = await api.postQuickControlGetById({ quickControlId }, { quiet: true })
      if (!shortcut) return undefined
      const { projectId, project } = shortcut
      if (project || isSameId(projectId, session.project.value?.id)) return { shortcut, place: project }
      return { shortcut, place: (await api.queryProjectById({ projectId }, { quiet: true })).data ?? undefined }
    } catch (error) {
      if (!(error instanceof CallError) || !session.token()) throw error
      if (error.answer) return void sayWhy(error)
      const texts = {
        title: t('page.shortcuts.notRun'),
        content: t('common.noAnswer'),
        cancelText: t('page.device.detail.close'),
        confirmText: t('page.task.detail.retry'),
      }
      if ((await dialogs.confirm(texts, over)) !== 'confirm') return undefined
    }
}

async function run(id: string, began: boolean) {
  question = new AbortController()
  const { signal } = question
  const found = await find(id, signal)
  if (signal.aborted) return
  if (!found) return shortcutTaken(id)
  const { shortcut, place } = found
  // loaded only now, since few starts of the app need it
  const [{ shortcutName }, { askedLines }] = await Promise.all([
    import('@/features/shortcuts/shortcut'),
    import('@/features/shortcuts/words'),
  ])
  if (signal.aborted) return
  shortcutTaken(id)
  const name = shortcutName(shortcut, place)
  let done: (() => void) | undefined
  let sent = false
  try {
    const ran = await actOnce<QuickControlDetail, unknown>(
      {
        async read({ id: quickControlId }) {
          done ??= loading(t('page.shortcuts.handle'))
          return (await api.postQuickControlGetById({ quickControlId })).data
        },
        say: (now) => ({
          title: t('page.shortcuts.runNow'),
          content: [now.company, place?.name, shortcutName(now, place), ...askedLines(now, place)]
            .filter(Boolean)
            .join('\n'),
          cancelText: t('common.cancel'),
          confirmText: t('common.run'),
        }),
        async send({ id: quickControlId }) {
          sent = true
          const running = api.postQuickControlAction({ quickControlId })
          await Promise.all([running, new Promise((resolve) => setTimeout(resolve, SEEN))])
          return running
        },
      },
      shortcut,
      signal,
    )
    if (!ran) return void dialogs.alert({ title: name, content: t('acting.gone') })
  } catch (error) {
    if (error instanceof Undecided) return
    return sayWhy(error, sent ? name : undefined)
  } finally {
    done?.()
    if (sent) unitsTold.emit([]) // also without an answer: the units may have obeyed
  }
  await sayDone(join(name, t('page.shortcuts.actioned')), began)
}

/**
 * It stays until it is read: whoever takes up the phone again must not think that the shortcut has run. `sent` names
 * one that may have run although no answer came.
 */
function sayWhy(error: unknown, sent?: string) {
  if (!(error instanceof CallError)) throw error
  if (!session.token()) return
  const { answer } = error
  void dialogs.alert(
    !answer && sent
      ? { title: sent, content: t('common.unheard') }
      : { title: t('page.shortcuts.notRun'), content: answer ? answer.errorMsg : t('common.noAnswer') },
  )
}

async function sayDone(text: string, began: boolean) {
  const phone = Capacitor.getPlatform()
  if (began && phone === 'ios') usage.click('SHORTCUTS', 'ZEF_DESKTOPSHORTCUTS', '桌面快捷控制')
  if (!began || phone !== 'android') return toast(text)
  // whoever came for this alone is done with the app
  const texts = { title: t('common.prompt'), content: text, confirmText: t('page.shortcuts.confirm') }
  if ((await dialogs.alert(texts)) === 'confirm') await quitApp()
}
