/*
 * Reads, merges, saves and deletes shortcuts. `useShortcut` hands `useSaving` the steps that are
 * particular to a shortcut, while the page supplies the wording, the chosen units and the last
 * check. The map `sns` is shared by reading and sending, because a shortcut holds its units by
 * `nid` only and the cloud is also sent their serial numbers. Removal goes its own way through
 * `useRemoving` and tells other pages by an event.
 */
import type { Ref } from 'vue'
import { deletionOf, useRemoving } from '@/api/acting'
import type { ControlItem } from '@/api/calls/control'
import type { QuickControl, QuickControlDetail } from '@/api/calls/shortcuts'
import { api, quietly } from '@/api/client'
import { agree, merged, mergedChoice, type Part } from '@/api/merge'
import { useSaving } from '@/api/saving'
import { usage } from '@/api/usage'
import type { PickedDevice } from '@/features/groups/pick'
import { t } from '@/locale'
import { session } from '@/store/session'
import { same } from '@/utils/same'
import { commandsOf, iconOf, iconWord, isBuiltIn, shortcutName, shortcutRemoved, type ShortcutDraft } from './shortcut'
import { askedLines } from './words'

/** All that is saved of a shortcut. */
export interface Shortcut extends ShortcutDraft {
  nids: readonly string[]
  commands: readonly ControlItem[]
}

/**
 * Absent units become an empty list, so that merging and comparing can rely on `nids`.
 */
export const shortcutOf = (stored: QuickControlDetail): Shortcut => {
  const { id, name, remark, icon, onOff, origin, isAll } = stored
  return { id, name, remark, icon, onOff, origin, isAll, nids: stored.deviceNids ?? [], commands: commandsOf(stored) }
}

interface Words {
  /** the command in words, long and short */
  summaryOf(commands: readonly ControlItem[]): string
  orderName(commands: readonly ControlItem[]): string
  /** the units chosen here */
  units(): readonly Pick<PickedDevice, 'deviceNid' | 'deviceSn'>[]
  /** what is sent in the end; nothing if something is missing */
  check(shortcut: Shortcut): Promise<Shortcut | undefined>
}

/** Keeps a shortcut, a new one if its draft has no id. */
export function useShortcut(draft: Ref<Shortcut>, { summaryOf, orderName, units, check }: Words) {
  // Taken once, when the page sets this up: a project chosen later does not change where the
  // shortcut is kept.
  const projectId = session.project.value?.id ?? ''
  // The units are not among these parts: `merge` and `agree` treat `nids` apart, as a choice whose
  // order does not count.
  const parts: readonly Part<Shortcut>[] = [
    { of: ['name'], label: 'pages.shortcuts.name', say: ({ name }) => name },
    {
      of: ['onOff'],
      label: 'page.shortcuts.status',
      say: ({ onOff }) => t(onOff === 'ON' ? 'common.switchOn' : 'common.switchOff'),
    },
    { of: ['remark'], label: 'page.shortcuts.remark', say: ({ remark = '' }) => remark },
    { of: ['icon'], label: 'page.shortcuts.icon', say: (one) => iconWord(iconOf(one)) },
    { of: ['commands'], label: 'page.shortcuts.instructList', say: ({ commands }) => summaryOf(commands) },
  ]
  /** the serial numbers of units by their `nid`, also of units that others have added meanwhile */
  const sns = new Map<string, string>()

  const saving = useSaving(draft, {
    async read(quickControlId) {
      const { data } = await quietly(() => api.postQuickControlGetById({ quickControlId }))
      // The two lists run in parallel: nids a, b with the serial numbers s1 alone give a → s1 and
      // b → ''.
      data?.deviceNids?.forEach((nid, i) => sns.set(nid, data.deviceSns[i] ?? ''))
      return data && shortcutOf(data)
    },
    beside: async () => (await quietly(() => api.postQuickControlList({ projectId }))).data ?? [],
    unique: true,
    async merge(drafts) {
      const { base, mine, now, tell } = drafts
      const ids = { base: base.nids, mine: mine.nids, now: now.nids, tell }
      const nids = mergedChoice(ids, 'page.enterprise.details.device')
      // `nids` comes last, so that the merged choice replaces whatever the merged parts carry
      // under that name.
      return { ...(await merged(parts, drafts)), nids }
    },
    // Sorted copies are compared because `send` may put the units in another order than the draft:
    // b, a agrees with a, b.
    agree: (sent, now) => agree(parts, sent, now) && same([...sent.nids].sort(), [...now.nids].sort()),
    check,
    // `kind` collects what is left, among it `origin` and `isAll`, by which `isBuiltIn` decides.
    async send({ id, name, icon, remark, onOff, nids, commands, ...kind }) {
      const wanted = new Set(nids)
      // The order of the page goes first, then units it does not list. With a, b, c on the page
      // and c, x, a in the draft, a, c, x is sent. A set keeps the place of an entry that is added
      // again.
      const inOrder = new Set(units().flatMap(({ deviceNid }) => (wanted.has(deviceNid) ? deviceNid : [])))
      for (const nid of nids) inOrder.add(nid) // others have added it meanwhile
      // The page's numbers replace those read before, but an empty one must not wipe out a number
      // already known.
      for (const { deviceNid, deviceSn } of units()) if (deviceSn) sns.set(deviceNid, deviceSn)
      const form = {
        name,
        icon,
        remark,
        onOff,
        projectId,
        deviceNids: [...inOrder],
        deviceSns: Array.from(inOrder, (nid) => sns.get(nid) ?? ''),
        isAll: isBuiltIn(kind) ? (1 as const) : (0 as const),
        propertyList: [...commands],
        summary: summaryOf(commands),
        ordername: orderName(commands),
      }
      if (id) await quietly(() => api.postQuickControlUpdate({ id, ...form }))
      // A changed shortcut keeps its id; a new one gets it from the answer, and has none if the
      // answer brings no data.
      return id ?? (await quietly(() => api.postQuickControlAdd(form))).data?.id
    },
  })

  return {
    ...saving,
    async save() {
      // Read before saving, so that a draft altered meanwhile cannot turn a new shortcut into an
      // edited one in the usage records.
      const { id: old, icon } = draft.value
      const id = await saving.save()
      // Without an id nothing counts as saved, and no usage is recorded.
      if (id === undefined) return undefined
      usage.record('bav2b_click', { pageId: 'SHORTCUTS', key: 'ZEF_SELECTICON', name: '选择图标', icon })
      if (old) usage.click('SHORTCUTS', 'ZEF_UPDATESHORTCUTS_SUCCESS', '编辑快捷控制')
      else usage.click('SHORTCUTS', 'ZEF_ADDSHORTCUTS_SUCCESS', '新建快捷控制')
      return id
    },
  }
}

/** Deletes a shortcut if the user really wants that, and says whether it is gone. */
export function useShortcutRemoval() {
  const { run } = useRemoving<QuickControl>({
    read: async ({ id }) => (await api.postQuickControlGetById({ quickControlId: id })).data,
    say: (shortcut) => deletionOf(shortcutName(shortcut), ...askedLines(shortcut)),
    send: ({ id }) => api.postQuickControlDelete([id]),
  })
  return async (shortcut: QuickControl): Promise<boolean> => {
    // Any other ending leaves the shortcut on the pages, since the event makes them drop it.
    if ((await run(shortcut)).ending !== 'done') return false
    shortcutRemoved.emit(shortcut.id)
    return true
  }
}
