import { computed, ref, watch } from 'vue'
import type { CalendarTask } from '@/api/calls/schedules'
import { usage } from '@/api/usage'
import { t } from '@/locale'
import { toast } from '@/shell/notices'
import type { ScheduleKind } from '../kind'

/** The switch of a schedule in a list. What the cloud has granted shows at once, until the list is read again. */
export function useSwitch(
  { calls, usage: { page, prefix } }: ScheduleKind,
  row: () => Pick<CalendarTask, 'scheduleId' | 'status'>,
  changed: () => void,
) {
  const busy = ref(false)
  const granted = ref<boolean>()
  watch(row, () => (granted.value = undefined))
  const on = computed(() => granted.value ?? row().status === 'ENABLE')

  async function turn() {
    const enable = !on.value
    usage.click(page, `${prefix}_RCJH_QT`, '日程计划-启停')
    busy.value = true
    try {
      await calls.enable({ enable, scheduleId: row().scheduleId })
      granted.value = enable
      toast(t(enable ? 'page.schedule.home.onScheduleSuccess' : 'page.schedule.home.offScheduleSuccess'))
      changed()
    } catch {
      // the client has said why; the switch shows what is stored
    } finally {
      busy.value = false
    }
  }
  return { on, busy, turn }
}
