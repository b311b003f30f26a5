import { ref } from 'vue'
import type { Envelope } from '@/api/calls'
import { session } from '@/store/session'
import type { Period } from '../rule/rule'
import { comingPeriod } from '../rule/terms'

/** How many other schedules run within a period that was chosen. */
export function useOthers<R>(
  collect: (ask: { projectId: string; start: string; end: string }) => Promise<Envelope<readonly R[]>>,
  isOther: (row: R) => boolean,
) {
  const others = ref(0)
  let latest = 0
  async function count(period: Period) {
    const mine = ++latest
    others.value = 0
    const answer = await collect({ projectId: session.project.value?.id ?? '', ...comingPeriod(period) }).catch(
      () => undefined,
    )
    if (mine === latest) others.value = answer?.data?.filter(isOther).length ?? 0
  }
  return { others, count }
}
