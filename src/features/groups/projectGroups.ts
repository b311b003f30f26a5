import { ref, shallowRef } from 'vue'
import type { GroupNode } from '@/api/calls/devices'
import { api } from '@/api/client'
import { t, type TextKey } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { loading, toast } from '@/shell/notices'
import { session } from '@/store/session'
import { groupsChanged } from './changes'

/** The cloud's calls for the groups of a kind of units. */
export interface GroupCalls {
  /** the cloud's word for the units */
  deviceType: string
  tree: typeof api.getTreeWithDevice
  addGroup: typeof api.app_addGroup
  editGroup: typeof api.app_editGroup
  deleteGroups: typeof api.deleteGroup
  nameByGroups: typeof api.app_smartRename
  /** left out where another page moves them */
  moveUnits?: typeof api.app_removeDeviceToGroup
  /** why a group cannot be called so */
  wrongName?(name: string, old?: string): string | undefined
  /** what may stand in one */
  nameRule?: TextKey
  /** how many levels there can be */
  deepest?: number
  /** what else the end of a group means, to be said before */
  alsoMeans?(group: GroupNode): Promise<string | undefined>
  /** their order cannot be changed */
  still?: boolean
  /** a change leads back to the top level */
  toTop?: boolean
  /** what they are called, if not groups */
  words?: Partial<typeof groupWords>
  /** told instead of the usual event */
  changed?: typeof groupsChanged
}

/** The texts that name groups. */
export const groupWords: Readonly<
  Record<
    | 'manage'
    | 'move'
    | 'all'
    | 'none'
    | 'create'
    | 'nameNew'
    | 'nameOld'
    | 'nameHint'
    | 'edit'
    | 'removeTitle'
    | 'remove'
    | 'removeFull',
    TextKey
  >
> = {
  manage: 'page.group.manage',
  move: 'page.device.move',
  all: 'page.group.allGroup',
  none: 'page.group.empty',
  create: 'page.group.create',
  nameNew: 'page.device.creatGroup.title',
  nameOld: 'page.device.editGroup.title',
  nameHint: 'pages.shortcuts.namePlaceholder',
  edit: 'page.group.edit',
  removeTitle: 'common.prompt',
  remove: 'page.group.deleteGroupTip',
  removeFull: 'page.group.deleteTipHasChild',
}

export const indoorGroups: GroupCalls = {
  deviceType: 'indoor',
  tree: api.getTreeWithDevice,
  addGroup: api.app_addGroup,
  editGroup: api.app_editGroup,
  deleteGroups: api.deleteGroup,
  nameByGroups: api.app_smartRename,
  moveUnits: api.app_removeDeviceToGroup,
}

/** The groups of the project in front, and what can be done to them. Each change is followed by the cloud's new tree. */
export function useProjectGroups(calls = indoorGroups) {
  const projectId = session.project.value?.id ?? ''
  const groups = shallowRef<GroupNode[]>([])
  const state = ref<'loading' | 'ready' | 'failed'>('loading')

  async function load() {
    const done = loading()
    try {
      const ask = { projectId, deviceType: calls.deviceType, showUngroupDevice: true, showUngroup: false }
      groups.value = (await calls.tree(ask)).data ?? []
      state.value = 'ready'
    } catch {
      if (!groups.value.length) state.value = 'failed'
    } finally {
      done()
    }
  }

  /** whether it was done; the reason of a refusal has been told */
  async function change(call: () => Promise<unknown>, said?: string): Promise<boolean> {
    const done = loading()
    try {
      await call()
    } catch {
      return false
    } finally {
      done()
    }
    if (said) toast(said)
    return true
  }

  return {
    projectId,
    groups,
    state,
    load,
    change,
    async add(name: string, parent?: GroupNode, said?: string) {
      const { id: parentId = null, level = 0, code = null } = parent ?? {}
      const done = await change(() => calls.addGroup({ name, projectId, parentId, level: level + 1, code }), said)
      if (done) void load()
      return done
    },
    async rename({ id }: GroupNode, name: string) {
      const done = await change(() => calls.editGroup({ id, name }), t('page.device.edit.editSuccess'))
      if (done) void load()
      return done
    },
    /** asks first; `before` runs between the deletion and the new tree */
    async remove(group: GroupNode, before?: () => void) {
      const words = { ...groupWords, ...calls.words }
      let also: string | undefined
      if (calls.alsoMeans && !(await change(async () => (also = await calls.alsoMeans!(group))))) return
      const content = [t(words[group.children?.length ? 'removeFull' : 'remove']), also].filter(Boolean).join(' ')
      if ((await dialogs.confirm({ title: t(words.removeTitle), content })) !== 'confirm') return
      if (!(await change(() => calls.deleteGroups([group.id]), t('page.group.deleteSuccess')))) return
      ;(calls.changed ?? groupsChanged).emit({ deleted: true })
      before?.()
      await load()
    },
  }
}
