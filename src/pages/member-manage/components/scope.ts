import { computed, ref, shallowRef } from 'vue'
import type { GroupNode } from '@/api/calls/devices'
import { api, CallError } from '@/api/client'
import { groupsWithDevices } from '@/features/groups/shapes'
import { useTickTree } from '@/features/groups/tickTree'
import { devicesIn } from '@/features/members/authority'
import { currentOf } from '@/kinds'
import { reach as coils } from '@/kinds/fengjipanguan/members'
import { reach as rooms } from '@/kinds/zef/members'
import { reach as integrated } from '@/kinds/zir/members'
import { session } from '@/store/session'

/** That a person has a role. `id` is that of this record, not of the person. */
export interface Held {
  id: string
  roleId: string
  userName: string
}
interface Reach {
  nids: ReadonlySet<string>
  outdoor: boolean
}

/** The devices of the current project that a person is given access to or, with `held`, has access to now. */
export function useScope(held?: Held) {
  const project = session.project.value
  const projectId = project?.id ?? ''
  const kind = currentOf({ zef: rooms, zir: integrated, fengjipanguan: coils })
  const parts = kind.trees.map(({ title, load }) => {
    const groups = shallowRef<readonly GroupNode[]>([])
    return { title, load, groups, tree: useTickTree(groups, groupsWithDevices, { keeps: 'leaves' }) }
  })
  const outdoor = ref(false)
  const state = ref<'loading' | 'ready' | 'failed'>('loading')
  /** what the person had access to when it was loaded */
  let before: Reach | undefined

  async function askReach({ id, roleId, userName }: Held): Promise<Reach | undefined> {
    const { data } = await api.postMembersPage({ projectId, roleId, userName, pageIndex: 1, pageSize: 1000 })
    const member = data?.find((one) => one.id === id)
    return member && { nids: new Set(devicesIn(member.groupDtoList ?? [])), outdoor: member.containOutdoor === 1 }
  }

  async function load() {
    state.value = 'loading'
    try {
      const [reach, ...found] = await Promise.all([
        held && askReach(held),
        ...parts.map((part) => part.load({ id: projectId, code: project?.code ?? '' })),
      ])
      parts.forEach((part, i) => (part.groups.value = found[i]!))
      if (held && !reach) throw new CallError('nobody holds this place any more')
      if (reach) {
        before = reach
        outdoor.value = reach.outdoor
        // the first tree keeps what none of them shows, so that saving doesn't take it away
        const ofOthers = new Set(parts.slice(1).flatMap(({ groups }) => devicesIn(groups.value)))
        parts.forEach(({ tree, groups }, i) => {
          const own = new Set(devicesIn(groups.value))
          const belongs = (nid: string) => (i ? own.has(nid) : !ofOthers.has(nid))
          tree.ticked.value = new Set([...reach.nids].filter(belongs))
        })
      }
      state.value = 'ready'
    } catch {
      state.value = 'failed'
    }
  }

  const chosen = computed(() => new Set(parts.flatMap(({ tree }) => [...tree.ticked.value].map(String))))

  /** What to store: only what was changed here, so that what a colleague has given or taken meanwhile stays so. */
  async function result(): Promise<Reach> {
    const now = held && before && (await askReach(held))
    if (!now || !before) return { nids: chosen.value, outdoor: outdoor.value }
    const { nids: old, outdoor: oldOutdoor } = before
    const kept = [...now.nids].filter((nid) => chosen.value.has(nid) || !old.has(nid))
    const added = [...chosen.value].filter((nid) => !old.has(nid))
    return {
      nids: new Set([...kept, ...added]),
      outdoor: outdoor.value === oldOutdoor ? now.outdoor : outdoor.value,
    }
  }
  function isChanged(): boolean {
    const { nids, outdoor: old = outdoor.value } = before ?? { nids: new Set<string>() }
    return outdoor.value !== old || chosen.value.size !== nids.size || [...chosen.value].some((nid) => !nids.has(nid))
  }

  return { parts, withOutdoor: !!kind.outdoor, state, outdoor, chosen, load, result, isChanged }
}
