import { ref, shallowRef } from 'vue'
import type { GroupNode } from '@/api/calls/devices'
import { api } from '@/api/client'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { loading, toast } from '@/shell/notices'
import { session } from '@/store/session'
import { groupsChanged } from './changes'

/** The groups of the project in front, and what can be done to them. Each change is followed by the cloud's new tree. */
export function useProjectGroups() {
  const projectId = session.project.value?.id ?? ''
  const groups = shallowRef<GroupNode[]>([])
  const state = ref<'loading' | 'ready' | 'failed'>('loading')

  async function load() {
    const done = loading()
    try {
      const ask = { projectId, deviceType: 'indoor', showUngroupDevice: true, showUngroup: false }
      groups.value = (await api.getTreeWithDevice(ask)).data ?? []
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
      if (await change(() => api.app_addGroup({ name, projectId, parentId, level: level + 1, code }), said))
        await load()
    },
    async rename({ id }: GroupNode, name: string) {
      if (await change(() => api.app_editGroup({ id, name }), t('page.device.edit.editSuccess'))) await load()
    },
    /** asks first; `before` runs between the deletion and the new tree */
    async remove(group: GroupNode, before?: () => void) {
      const content = t(group.children?.length ? 'page.group.deleteTipHasChild' : 'page.group.deleteGroupTip')
      if ((await dialogs.confirm({ title: t('common.prompt'), content })) !== 'confirm') return
      if (!(await change(() => api.deleteGroup([group.id]), t('page.group.deleteSuccess')))) return
      groupsChanged.emit({ deleted: true })
      before?.()
      await load()
    },
  }
}
