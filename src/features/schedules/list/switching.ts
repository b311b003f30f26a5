import { computed, ref } from 'vue'
import type { CalendarTask } from '@/api/calls/schedules'
import { useChange } from '@/api/change'
import { usage } from '@/api/usage'
import { t, type TextKey } from '@/locale'
import { toast } from '@/shell/notices'
import type { ScheduleKind, Standing } from '../kind'

/** The switch of a schedule in a list. What the cloud has granted is told to the list. */
export function useSwitch(
  { calls, usage: { page, prefix } }: ScheduleKind,
  row: () => Pick<CalendarTask, 'scheduleId' | 'status'>,
  changed: (to: Standing) => void,
) {
  const { busy, run } = useChange(calls.enable, { again: true })
  const on = computed(() => row().status === 'ENABLE')

  async function turn() {
    const enable = !on.value
    usage.click(page, `${prefix}_RCJH_QT`, '日程计划-启停')
    const { ending } = await run({ enable, scheduleId: row().scheduleId })
    if (ending !== 'done') return
    changed(enable ? 'ENABLE' : 'DISABLE')
    toast(t(enable ? 'page.schedule.home.onScheduleSuccess' : 'page.schedule.home.offScheduleSuccess'))
  }
  return { on, busy, turn }
}

type Target = { scheduleId: string } | { scheduleTaskId: string | number }

/** The switches on the page of a schedule: its own, and one for each command. Each waits until the page is true again. */
export function useSwitches(
  { enable, enableCommand }: Pick<ScheduleKind['calls'], 'enable' | 'enableCommand'>,
  reload: () => Promise<unknown>,
) {
  const { run } = useChange(
    (target: Target, on: boolean) =>
      'scheduleId' in target ? enable({ ...target, enable: on }) : enableCommand({ ...target, enable: on }),
    { again: true },
  )
  /** the id of what is being switched */
  const switching = ref<string | number>()
  async function turn(target: Target, on: boolean, said?: TextKey) {
    if (switching.value !== undefined) return
    switching.value = 'scheduleId' in target ? target.scheduleId : target.scheduleTaskId
    try {
      const { ending } = await run(target, on)
      if (ending === 'done' && said) toast(t(said))
      await reload()
    } finally {
      switching.value = undefined
    }
  }
  return { switching, turn }
}
