import { computed, shallowRef } from 'vue'
import type { Envelope } from '@/api/calls'
import { useLoad } from '@/api/load'
import { session } from '@/store/session'
import type { Period } from '../rule/rule'
import { comingPeriod } from '../rule/terms'

/** How many other schedules run within a period that was chosen. */
export function useOthers<R>(
  collect: (ask: { projectId: string; start: string; end: string }) => Promise<Envelope<readonly R[]>>,
  isOther: (row: R) => boolean,
) {
  const chosen = shallowRef<Period>()
  const { data, run } = useLoad(() =>
    collect({ projectId: session.project.value?.id ?? '', ...comingPeriod(chosen.value!) }),
  )
  function count(period: Period) {
    chosen.value = period
    data.value = undefined
    return run()
  }
  return { others: computed(() => data.value?.filter(isOther).length ?? 0), count }
}
