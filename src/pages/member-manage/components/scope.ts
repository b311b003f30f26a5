import { computed, ref, shallowRef } from 'vue'
import type { GroupNode } from '@/api/calls/devices'
import { api, CallError, quietly } from '@/api/client'
import { merged, mergedChoice } from '@/api/merge'
import { allRows } from '@/api/pages'
import { useSaving } from '@/api/saving'
import { groupsWithDevices } from '@/features/groups/shapes'
import { useTickTree } from '@/features/groups/tickTree'
import { devicesIn } from '@/features/members/authority'
import { rowOf } from '@/kinds'
import { reach as coils } from '@/kinds/fengjipanguan/members'
import { reach as rooms } from '@/kinds/zef/members'
import { reach as integrated } from '@/kinds/zir/members'
import { t } from '@/locale'
import { toast } from '@/shell/notices'
import { session } from '@/store/session'
import { isSameId } from '@/utils/same'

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

/**
 * The devices of the current project that a person is given access to or, with `held`, has access to now. Most kinds of
 * equipment have no `parts`: nobody is given single devices there.
 */
export function useScope(held?: Held) {
  const project = session.project.value
  const projectId = project?.id ?? ''
  const kind = rowOf({ zef: rooms, zir: integrated, fengjipanguan: coils })
  const parts = (kind?.trees ?? []).map(({ title, load }) => {
    const groups = shallowRef<readonly GroupNode[]>([])
    return { title, load, groups, tree: useTickTree(groups, groupsWithDevices, { keeps: 'leaves' }) }
  })
  const outdoor = ref(false)
  const state = ref<'loading' | 'ready' | 'failed'>('loading')
  const chosen = computed(() => new Set(parts.flatMap(({ tree }) => [...tree.ticked.value].map(String))))
  const reach = computed<Reach>({
    get: () => ({ nids: chosen.value, outdoor: outdoor.value }),
    set(given) {
      outdoor.value = given.outdoor
      // the first tree keeps what none of them shows, so that saving doesn't take it away
      const ofOthers = new Set(parts.slice(1).flatMap(({ groups }) => devicesIn(groups.value)))
      parts.forEach(({ tree, groups }, i) => {
        const own = new Set(devicesIn(groups.value))
        const belongs = (nid: string) => (i ? own.has(nid) : !ofOthers.has(nid))
        tree.ticked.value = new Set([...given.nids].filter(belongs))
      })
    },
  })

  async function askReach({ id, roleId, userName }: Held): Promise<Reach | undefined> {
    const members = await allRows(api.postMembersPage, { projectId, roleId, userName })
    const member = members.find((one) => isSameId(one.id, id))
    return member && { nids: new Set(devicesIn(member.groupDtoList ?? [])), outdoor: member.containOutdoor === 1 }
  }

  async function load() {
    state.value = 'loading'
    try {
      const [now, ...found] = await Promise.all([
        held && askReach(held),
        ...parts.map((part) => part.load({ id: projectId, code: project?.code ?? '' })),
      ])
      parts.forEach((part, i) => (part.groups.value = found[i]!))
      if (held && !now) throw new CallError('nobody holds this place any more')
      if (now) reach.value = now
      saving.begin()
      state.value = 'ready'
    } catch {
      state.value = 'failed'
    }
  }

  const saving = useSaving(reach, {
    read: () => quietly(() => askReach(held!)),
    async merge(drafts) {
      const { base, mine, now, tell } = drafts
      const ids = { base: base.nids, mine: mine.nids, now: now.nids, tell }
      const nids = new Set(mergedChoice(ids, 'page.enterprise.details.device'))
      return { ...(await merged([], drafts)), nids }
    },
    check: async (one) => (one.nids.size ? one : void toast(t('page.member.manage.noDevice'))),
    send: ({ nids, outdoor: withOutdoor }) =>
      quietly(() =>
        api.postAuthorityUpdateUserAndDevice({
          id: held!.id,
          deviceNidList: [...nids],
          projectCode: project?.code ?? '',
          containOutdoor: withOutdoor ? 1 : 0,
        }),
      ),
    unsaved: (): boolean | string => saving.changed() && t('page.member.manage.backTip1'),
  })

  return {
    parts,
    withOutdoor: !!kind?.outdoor,
    state,
    outdoor,
    chosen,
    load,
    /**
     * Of somebody who holds the role already. The same devices are not sent again: that would turn "the whole project"
     * into a list of today's devices.
     */
    save: async () => !saving.changed() || saving.save(),
  }
}
