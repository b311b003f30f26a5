import { api, CallError } from '@/api/client'
import { usage } from '@/api/usage'
import { telling } from '@/store/units'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { loading, toast } from '@/shell/notices'
import { shortcutTaken, waitingShortcut } from '@/shell/phone/launch'
import { session } from '@/store/session'

let question: AbortController | undefined
let running: Promise<void> | undefined

/** Takes back the question about a shortcut, since another one was tapped. */
export const dropShortcutQuestion = () => question?.abort()

/**
 * Runs the quick control that the app was started with, whatever the project. Machines never switch unasked: the question
 * names the command.
 */
export const runWaitingShortcut = () => (running ??= runAll().finally(() => (running = undefined)))

async function runAll() {
  // without a session the shortcut waits; another one may have been tapped while this one was asked about
  for (let id; session.token() && (id = waitingShortcut());) await run(id)
}

async function run(id: string) {
  question = new AbortController()
  const { signal } = question
  const found = await api.postQuickControlGetById({ quickControlId: id }).catch((error: unknown) => {
    if (error instanceof CallError && error.answer && session.token()) shortcutTaken(id) // the user has read why
    else throw error
  })
  if (!found?.data) return shortcutTaken(id)
  const shortcut = found.data
  const elsewhere = String(shortcut.projectId) !== String(session.project.value?.id)
  const place = elsewhere ? (await api.queryProjectById({ projectId: shortcut.projectId })).data : undefined
  // loaded only now, since few starts of the app need it
  const { shortcutName, unitsText } = await import('@/features/shortcuts/shortcut')
  if (signal.aborted) return
  shortcutTaken(id)
  const answer = await dialogs.confirm(
    {
      title: t('page.shortcuts.runNow'),
      content: [
        place?.name,
        shortcutName(shortcut, place ?? undefined),
        unitsText(shortcut, place ?? undefined),
        shortcut.summary,
      ]
        .filter(Boolean)
        .join('\n'),
    },
    signal,
  )
  if (answer !== 'confirm') return
  const done = loading(t('page.shortcuts.handle'))
  try {
    await telling(api.postQuickControlAction({ quickControlId: shortcut.id }))
    usage.click('SHORTCUTS', 'ZEF_DESKTOPSHORTCUTS', '桌面快捷控制')
    toast(t('page.shortcuts.handleSuccess'))
  } finally {
    done()
  }
}
