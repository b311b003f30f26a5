import { ref, shallowRef } from 'vue'
import type { ScheduleConflict } from '@/api/calls/schedules'
import { api } from '@/api/client'
import { dateText } from '@/components/DateWheels'
import { commandUnits } from '@/features/control/command'
import { switchOffSchedule, temperatureLock, type Suggestion } from '@/features/energy/suggestions'
import { session } from '@/store/session'

/** Sends what is ticked. Each suggestion is settled by itself: what has succeeded is never sent again. */
export function useCarryOut(plan: { name: string; years: number }) {
  const busy = ref(false)
  const conflicts = shallowRef<readonly ScheduleConflict[]>([])
  const made = shallowRef<readonly { id: string; name: string }[]>([])
  const formOf = (row: Suggestion) =>
    switchOffSchedule(row, { ...plan, projectId: session.project.value?.id ?? '', today: dateText('day') })

  async function whileBusy<T>(run: () => Promise<T>): Promise<T | undefined> {
    if (busy.value) return undefined
    busy.value = true
    try {
      return await run()
    } catch {
      return undefined // the request client has told why
    } finally {
      busy.value = false
    }
  }

  async function send(row: Suggestion) {
    if (row.kind === 'off') {
      const { data } = await api.scheduleAdd(formOf(row))
      if (data) made.value = [...made.value, data]
    } else await commandUnits(row.units, { deviceType: 'indoor', controls: temperatureLock(row) })
    Object.assign(row, { done: true, ticked: false })
  }

  return {
    busy,
    conflicts,
    made,
    /** Whether other schedules leave these units alone at these times. Units that are locked have no such question. */
    check: (rows: readonly Suggestion[]) =>
      whileBusy(async () => {
        const times = rows.filter(({ kind }) => kind === 'off')
        const found = await Promise.all(
          times.map(async (row) => (await api.qryConflictSchedule(formOf(row))).data ?? []),
        )
        times.forEach((row, i) => (row.conflicts = found[i]!))
        conflicts.value = found.flat()
        return !conflicts.value.length
      }),
    /** True when all of them have succeeded. */
    carryOut: (rows: readonly Suggestion[]) =>
      whileBusy(async () => {
        const results = await Promise.allSettled(rows.map(send))
        return results.every(({ status }) => status === 'fulfilled')
      }),
  }
}
