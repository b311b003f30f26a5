/*
 * Counts the rows that collect gives for a period and isOther accepts; the total is 0 before the
 * first answer.
 */
import { computed, shallowRef } from 'vue'
import type { Envelope } from '@/api/calls'
import { useLoad } from '@/api/load'
import { session } from '@/store/session'
import type { Period } from '../rule/rule'
import { comingPeriod } from '../rule/terms'

/** How many other schedules run within a period. The last count stays until there is a new one. */
export function useOthers<R>(
  collect: (ask: { projectId: string; start: string; end: string }) => Promise<Envelope<readonly R[]>>,
  isOther: (row: R) => boolean,
) {
  const period = shallowRef<Period>()
  const within = computed(() => (period.value ? comingPeriod(period.value) : { start: '', end: '' }))
  // Without a start date, or with a start after the end, nothing is asked and the count becomes 0.
  const { data, run } = useLoad(async () =>
    !period.value?.startDate || within.value.start > within.value.end
      ? { data: [] }
      : collect({ projectId: session.project.value?.id ?? '', ...within.value }),
  )
  function count(counted: Period) {
    // Set before run, as the loader reads the period from here.
    period.value = counted
    return run()
  }
  return { others: computed(() => data.value?.filter(isOther).length ?? 0), within, count }
}
