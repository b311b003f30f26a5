import { computed } from 'vue'
import { api } from '@/api/client'
import { useLoad } from '@/api/load'
import { t } from '@/locale'
import { toast } from '@/shell/notices'
import { session } from '@/store/session'
import { sameChoice } from '@/utils/same'
import { groupsWithDevices } from './shapes'
import { useTickTree } from './tickTree'

/** The units of the project in their groups, to choose some. `given` are those that are chosen already. */
export function useUnitTree(given: readonly string[] = [], ask = api.getTreeWithDevice) {
  const indoor = { projectId: session.project.value?.id ?? '', deviceType: 'indoor' }
  const { data, failed, run: load } = useLoad(() => ask({ ...indoor, showUngroup: true, showUngroupDevice: true }))
  const groups = computed(() => data.value ?? [])
  const state = computed(() => (data.value ? 'ready' : failed.value ? 'failed' : 'loading'))
  const tree = useTickTree(groups, groupsWithDevices, { keeps: 'leaves' })
  tree.ticked.value = new Set(given)
  const chosen = computed(() => tree.chosen.value.filter(({ leaf }) => leaf !== undefined))

  void load()

  return {
    tree,
    state,
    load,
    /** for pages that hand the choice back: others guard what they save of it */
    changed: () => !sameChoice(given, tree.ticked.value as ReadonlySet<string>),
    units: computed(() => chosen.value.flatMap(({ leaf }) => leaf ?? [])),
    /** the names of the top groups in which they are */
    topGroups: computed(() => [...new Set(chosen.value.map((node) => tree.path(node)[0]!.name))]),
    /** whether there is a choice to go on with; if not, the user is told why */
    complete() {
      if (state.value !== 'ready') return false
      if (!chosen.value.length)
        toast(t(groups.value.length ? 'page.schedule.create.validSelectDevice' : 'page.group.noGroupTip'))
      return chosen.value.length > 0
    },
  }
}
