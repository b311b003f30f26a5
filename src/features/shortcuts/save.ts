import type { ControlItem } from '@/api/calls/control'
import { api } from '@/api/client'
import { usage } from '@/api/usage'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { appEvent } from '@/shell/events'
import { session } from '@/store/session'
import { isBuiltIn, type ShortcutDraft } from './shortcut'

export interface ShortcutParts {
  draft: ShortcutDraft
  units: readonly { deviceNid: string; deviceSn?: string }[]
  commands: readonly ControlItem[]
  /** the commands in words, long and short */
  summary: string
  orderName: string
}

/** Keeps a shortcut, a new one if its draft has no id, and gives the id; nothing if it was refused. */
export async function saveShortcut({ draft, units, commands, summary, orderName }: ShortcutParts) {
  const { id, name, icon, remark, onOff } = draft
  const form = {
    name,
    icon,
    remark,
    onOff,
    projectId: session.project.value?.id ?? '',
    deviceNids: units.map(({ deviceNid }) => deviceNid),
    deviceSns: units.map(({ deviceSn }) => deviceSn ?? ''),
    isAll: isBuiltIn(draft) ? (1 as const) : (0 as const),
    propertyList: [...commands],
    summary,
    ordername: orderName,
  }
  let saved = id
  try {
    if (id) await api.postQuickControlUpdate({ id, ...form })
    else saved = (await api.postQuickControlAdd(form)).data?.id
  } catch {
    return undefined // the client has said why
  }
  usage.record('bav2b_click', { pageId: 'SHORTCUTS', key: 'ZEF_SELECTICON', name: '选择图标', icon })
  if (id) usage.click('SHORTCUTS', 'ZEF_UPDATESHORTCUTS_SUCCESS', '编辑快捷控制')
  else usage.click('SHORTCUTS', 'ZEF_ADDSHORTCUTS_SUCCESS', '新建快捷控制')
  return saved
}

/** Pages that show it let it go at once: until the cloud has told them the new list, a tap on it would be refused. */
export const shortcutRemoved = appEvent<number>()

/** Deletes a shortcut if the user really wants that, and says whether it is gone. */
export async function removeShortcut(id: number): Promise<boolean> {
  const answer = await dialogs.confirm({
    title: t('common.prompt'),
    content: t('page.shortcuts.deleteTip'),
    confirmText: t('page.group.delete'),
  })
  if (answer !== 'confirm') return false
  try {
    await api.postQuickControlDelete([id])
    shortcutRemoved.emit(id)
    return true
  } catch {
    return false // the client has said why
  }
}
