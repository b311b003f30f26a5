import type { ControlItem } from '@/api/calls/control'
import type { Id } from '@/api/calls/envelope'
import type { Project } from '@/api/calls/project'
import type { QuickControl } from '@/api/calls/shortcuts'
import { itemsIn } from '@/features/control/items'
import { isMixed } from '@/features/projects/projects'
import { t, written, type TextKey } from '@/locale'
import { appEvent, handover } from '@/shell/events'

/** The icons that a shortcut can have; each is also the name of a glyph. */
export const shortcutIcons = [
  'icon-开关机',
  'icon-除湿',
  'icon-制冷',
  'icon-制热',
  'icon-节能',
  'icon-住宅',
  'icon-商店',
  'icon-工厂',
  'icon-办公室',
  'icon-酒店',
  'icon-卫生间',
  'icon-公共区域',
  'icon-咖啡厅',
  'icon-餐厅',
  'icon-活动室',
] as const

export const iconOf = ({ icon }: { icon?: string }) => shortcutIcons.find((one) => one === icon) ?? shortcutIcons[0]

/** the name of an icon */
export const iconWord = (icon: (typeof shortcutIcons)[number]) => t(`page.shortcuts.icon-${icon.slice(5)}` as TextKey)

type Named = Pick<QuickControl, 'name' | 'origin' | 'isAll'>

const ALL_ON = '设备全开'
/** The two that the cloud provides in every project: all units on, and all off. */
export const isBuiltIn = ({ origin, isAll }: Partial<Named>) => Number(origin) === 1 && Number(isAll) === 1

/** The built-in shortcuts have names in the user's language, which say whom they command. */
export function builtInName(name: string, project?: Project): string {
  const on = name === ALL_ON
  if (isMixed(project)) return t(on ? 'shortcut.allIndoorOn' : 'shortcut.allIndoorOff')
  return t(on ? 'page.shortcut.allOn' : 'page.shortcut.allOff')
}
/** `project` is that of the shortcut, if it is not the current one. */
export const shortcutName = (shortcut: Named, project?: Project): string =>
  isBuiltIn(shortcut) ? builtInName(shortcut.name, project) : shortcut.name

/**
 * The icon that is shown. Both built-in shortcuts have the same one in the cloud, so that "all off" gets another here.
 */
export const signOf = (shortcut: Named & { icon?: string }) =>
  isBuiltIn(shortcut) && shortcut.name !== ALL_ON ? 'batch-onOff0' : iconOf(shortcut)

/** How many units it commands and, in a project with other machines, that these are indoor units only. */
export function unitsText({ deviceNids }: Pick<QuickControl, 'deviceNids'>, project?: Project): string {
  const n = deviceNids?.length ?? 0
  return isMixed(project) ? t('shortcut.indoorOnly', { n }) : `${t('page.shortcut.controlNum')}: ${written(n)}`
}

/** A shortcut without its units and commands. */
export type ShortcutDraft = Named & Pick<QuickControl, 'icon' | 'remark' | 'onOff'> & { id?: Id }

export const newShortcut = (): ShortcutDraft => ({ name: '', remark: '', icon: shortcutIcons[0], onOff: 'ON' })

export const commandsOf = ({ context }: Pick<QuickControl, 'context'>) => itemsIn(context ?? '')

/** Units chosen elsewhere, to begin a new shortcut with. */
export const unitsForShortcut = handover<{ deviceNids: readonly string[] }>('addQuickControllFromRemote')
/** The command that the next page is to edit. In a built-in shortcut the power cannot be changed. */
export const commandToEdit = handover<{ commands: readonly ControlItem[]; builtIn: boolean }>('sd_instruct_detail')
export const commandEdited = appEvent<readonly ControlItem[]>()

/** Told with the id of a deleted shortcut. Pages remove it at once, since a tap on it would be refused. */
export const shortcutRemoved = appEvent<Id>()
