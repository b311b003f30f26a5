import { computed } from 'vue'
import type { GroupNode } from '@/api/calls/devices'
import { deletionOf, useRemoving } from '@/api/acting'
import { unlessRefused, useChange, type Ending } from '@/api/change'
import { api, quietly } from '@/api/client'
import { useLoad } from '@/api/load'
import { useValue } from '@/api/saving'
import type { Route } from '@/config/pages'
import { t, type TextKey } from '@/locale'
import { loading, toast } from '@/shell/notices'
import { session } from '@/store/session'
import { groupsChanged } from './changes'

/** The cloud's calls for the groups of a kind of units. */
export interface GroupCalls {
  /** the cloud's word for the kind of units */
  deviceType: string
  tree: typeof api.getTreeWithDevice
  addGroup: typeof api.app_addGroup
  editGroup: typeof api.app_editGroup
  deleteGroups: typeof api.deleteGroup
  nameByGroups: typeof api.app_smartRename
  /** missing where another page moves them */
  moveUnits?: typeof api.app_removeDeviceToGroup
  /** the reason why a group cannot have this name, if there is one */
  wrongName?(name: string, old?: string): string | undefined
  /** the page on which many units are moved at once: an empty group leads there */
  fills?: Route
  /** explains which names are allowed */
  nameRule?: TextKey
  /** how many levels there can be */
  deepest?: number
  /** what else is lost with a deleted group, to be said in the question before */
  alsoMeans?(group: GroupNode): Promise<string | undefined>
  /** their order cannot be changed */
  still?: boolean
  /** a change leads back to the top level */
  toTop?: boolean
  /** other texts, where they are not called groups */
  words?: Partial<typeof groupWords>
  /** the event that tells of changes, if it is not `groupsChanged` */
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
    | 'takesGroups'
    | 'freesUnits',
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
  takesGroups: 'page.group.takesGroups',
  freesUnits: 'page.group.freesUnits',
}

export const indoorGroups: GroupCalls = {
  deviceType: 'indoor',
  tree: api.getTreeWithDevice,
  addGroup: api.app_addGroup,
  editGroup: api.app_editGroup,
  deleteGroups: api.deleteGroup,
  nameByGroups: api.app_smartRename,
  moveUnits: api.app_removeDeviceToGroup,
  fills: 'pages/zef-topology/index',
}

const idsIn = (groups: readonly GroupNode[] | null = []): (string | number)[] =>
  (groups ?? []).flatMap(({ id, children }) => [id, ...idsIn(children)])
export const unitsIn = ({ groupDeviceDtoList, children }: GroupNode): number =>
  (groupDeviceDtoList?.length ?? 0) + (children ?? []).reduce((sum, one) => sum + unitsIn(one), 0)
function find(
  groups: readonly GroupNode[] | null | undefined,
  wanted: (group: GroupNode) => boolean,
): GroupNode | undefined {
  for (const group of groups ?? []) {
    const found = wanted(group) ? group : find(group.children, wanted)
    if (found) return found
  }
  return undefined
}

/** The groups of the current project, and the changes to them. */
export function useProjectGroups(calls = indoorGroups) {
  const projectId = session.project.value?.id ?? ''
  const tree = () =>
    calls.tree({ projectId, deviceType: calls.deviceType, showUngroupDevice: true, showUngroup: false })
  const { data, failed, run } = useLoad(tree)
  const groups = computed({ get: () => data.value ?? [], set: (now) => void (data.value = now) })
  const waiting = <T>(work: Promise<T>) => work.finally(loading())
  const load = () => waiting(run())

  type New = Parameters<GroupCalls['addGroup']>[0]
  /**
   * the ids of all groups before one is added: if no answer comes, this tells the new group from an older one of that
   * name
   */
  let before: ReadonlySet<string | number> = new Set()
  function create(group: New) {
    before = new Set(idsIn(groups.value))
    return calls.addGroup(group)
  }
  const added = useChange(create, {
    async found({ name, parentId }) {
      const { data: now } = await tree()
      const level = parentId ? find(now, ({ id }) => id === parentId)?.children : now
      const made = level?.find((one) => one.name === name && !before.has(one.id))
      return made && { data: made.id }
    },
  })
  const renamed = useValue('page.shortcuts.name', {
    read: async (id: string | number) => find((await tree()).data, (one) => one.id === id)?.name,
    send: (name: string, id) => calls.editGroup({ id, name }),
  })
  const words = { ...groupWords, ...calls.words }
  const removed = useRemoving<GroupNode>({
    read: async ({ id }) => find((await tree()).data, (one) => one.id === id),
    async say(group) {
      const below = idsIn(group.children).length
      const units = unitsIn(group)
      return deletionOf(
        group.name,
        below > 0 && t(words.takesGroups, { n: below }),
        units > 0 && t(words.freesUnits, { n: units }),
        await quietly(async () => calls.alsoMeans?.(group)).catch(unlessRefused),
      )
    },
    send: ({ id }) => calls.deleteGroups([id]),
  })

  /** waits for a change and returns whether it was made; the user has read why a refused one was not */
  async function ended(run: Promise<Ending<unknown>>, said?: string): Promise<boolean> {
    const { ending } = await waiting(run)
    if (ending === 'done' && said) toast(said)
    return ending === 'done'
  }

  const tellOthers = () => (calls.changed ?? groupsChanged).emit()

  return {
    projectId,
    groups,
    tellOthers,
    state: computed(() => (data.value ? 'ready' : failed.value ? 'failed' : 'loading')),
    load,
    ended,
    add(name: string, parent?: GroupNode, said?: string) {
      const { id: parentId = null, level = 0, code = null } = parent ?? {}
      return ended(added.run({ name, projectId, parentId, level: level + 1, code }), said)
    },
    async rename({ id, name: old }: GroupNode, name: string) {
      const done = await waiting(renamed.save(name, old, id))
      if (done) tellOthers()
      if (done === true) toast(t('page.device.edit.editSuccess'))
      return done
    },
    /** asks first; `left` is called after the deletion, before the groups are loaded again */
    async remove(group: GroupNode, left?: () => void) {
      if ((await removed.run(group)).ending !== 'done') return
      toast(t('page.group.deleteSuccess'))
      tellOthers()
      left?.()
      await load()
    },
  }
}
