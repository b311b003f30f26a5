import { ref, shallowRef } from 'vue'
import type { ScheduleConflict, ScheduleForm } from '@/api/calls/schedules'
import { useChange, type Ending } from '@/api/change'
import { api } from '@/api/client'
import { dateText } from '@/utils/dates'
import { commandUnits } from '@/features/control/send'
import { switchOffSchedule, temperatureLock, type Suggestion } from '@/features/energy/suggestions'
import { onHold } from '@/shell/page'
import { session } from '@/store/session'
import { isSameId, sameChoice } from '@/utils/same'

/** Sends what is ticked. Each suggestion is settled by itself: what has succeeded is never sent again. */
export function useCarryOut(plan: { name: string; years: number }) {
  const busy = ref(false)
  const conflicts = shallowRef<readonly ScheduleConflict[]>([])
  const made = shallowRef<readonly { id: string; name: string }[]>([])
  const formOf = (row: Suggestion) =>
    switchOffSchedule(row, { ...plan, projectId: session.project.value?.id ?? '', today: dateText('day') })

  onHold(() => busy.value)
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

  /** Finds the new schedule if no answer came, by its name and units. `check` has seen that there was none before. */
  async function found({ projectId, name, startDate: day, taskInstructList: [command] }: ScheduleForm) {
    const { data } = await api.calendarPeriod({ start: day, end: day, projectId })
    const units = new Set(command!.deviceNids)
    const task = data?.[0]?.tasks.find(
      ({ scheduleName, taskInstruct }) => scheduleName === name && sameChoice(taskInstruct.deviceNids, units),
    )
    return task && { data: { id: task.scheduleId, name } }
  }
  /** One for each suggestion, as they are sent side by side. Its schedule may be there already: `check` ignores it. */
  const adding = new Map<string, { run: (form: ScheduleForm) => Promise<Ending<{ id: string; name: string }>> }>()

  async function send(row: Suggestion): Promise<boolean> {
    if (row.kind === 'off') {
      const add = adding.get(row.key) ?? useChange(api.scheduleAdd, { found })
      adding.set(row.key, add)
      const ended = await add.run(formOf(row))
      if (ended.ending !== 'done') return false
      if (ended.data) made.value = [...made.value, ended.data]
    } else await commandUnits(row.units, { deviceType: 'indoor', controls: temperatureLock(row) })
    Object.assign(row, { done: true, ticked: false })
    return true
  }

  return {
    busy,
    conflicts,
    made,
    /** Whether no other schedule commands these units at the same times. Temperature locks have no times. */
    check: (rows: readonly Suggestion[]) =>
      whileBusy(async () => {
        const times = rows.filter(({ kind }) => kind === 'off')
        const found = await Promise.all(
          times.map(async (row) => {
            const form = formOf(row)
            const { data } = await api.qryConflictSchedule(form)
            const isOwn = ({ id, name }: ScheduleConflict['scheduleDto']) =>
              made.value.some((one) => isSameId(one.id, id)) || (adding.has(row.key) && name === form.name)
            return (data ?? []).filter(({ scheduleDto }) => !isOwn(scheduleDto))
          }),
        )
        times.forEach((row, i) => (row.conflicts = found[i]!))
        // eslint-disable-next-line velacor/late-answers -- nothing else is asked until this has ended
        conflicts.value = found.flat()
        return !conflicts.value.length
      }),
    /** True when all of them have succeeded. */
    carryOut: (rows: readonly Suggestion[]) =>
      whileBusy(async () => {
        const results = await Promise.allSettled(rows.map(send))
        return results.every((one) => one.status === 'fulfilled' && one.value)
      }),
  }
}
