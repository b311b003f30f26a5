import { api } from '@/api/client'
import { usage } from '@/api/usage'
import { unitsChanged } from '@/features/devices/handover'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { loading, toast } from '@/shell/notices'
import { takeShortcutId } from '@/shell/phone/launch'
import { session } from '@/store/session'

/**
 * Runs the quick control that the app was started with. Machines never switch unasked: the question names the command.
 */
export async function runWaitingShortcut(): Promise<void> {
  const projectId = session.token() && session.project.value?.id
  const id = projectId && takeShortcutId() // it waits for whoever has to sign in first
  if (!id) return
  const { data } = await api.postQuickControlList({ projectId })
  const shortcut = data?.find((one) => String(one.id) === id)
  if (!shortcut) return toast(t('page.shortcuts.notHere'))
  const { shortcutName } = await import('@/features/shortcuts/shortcut') // the first page does without
  const answer = await dialogs.confirm({
    title: t('page.shortcuts.runNow'),
    content: [
      shortcutName(shortcut),
      `${t('page.shortcut.controlNum')}: ${shortcut.deviceNids?.length ?? 0}`,
      shortcut.summary,
    ]
      .filter(Boolean)
      .join('\n'),
  })
  if (answer !== 'confirm') return
  const done = loading(t('page.shortcuts.handle'))
  try {
    await api.postQuickControlAction({ quickControlId: shortcut.id })
    usage.click('SHORTCUTS', 'ZEF_DESKTOPSHORTCUTS', '桌面快捷控制')
    toast(t('page.shortcuts.handleSuccess'))
  } finally {
    unitsChanged.emit() // without an answer they may have been told all the same
    done()
  }
}
