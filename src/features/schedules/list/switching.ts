import { computed, ref } from 'vue'
import type { CalendarTask } from '@/api/calls/schedules'
import { useChange } from '@/api/change'
import { quietly } from '@/api/client'
import { usage } from '@/api/usage'
import { t, type TextKey } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { toast } from '@/shell/notices'
import { open } from '@/shell/stack'
import { session } from '@/store/session'
import { isSameId } from '@/utils/same'
import type { ScheduleKind, Standing, SwitchedKind } from '../kind'
import { othersIn } from '../wizard/conflicts'
import { draftOf, storedForm } from '../wizard/draft'
import { sureOfNights } from '../wizard/nights'

/**
 * Whether a schedule, or one of its commands, can be switched on. If another schedule is in the way, the user is told;
 * if units would stay on for long, they are asked.
 */
async function isFree({ calls, page }: SwitchedKind, scheduleId: string, command?: string | number): Promise<boolean> {
  const { data } = await quietly(() => calls.read({ scheduleId }))
  if (!data || (command !== undefined && data.status !== 'ENABLE')) return true
  const form = storedForm(data, session.project.value?.id ?? '', ({ id, status }) =>
    command === undefined ? status === 'ENABLE' : isSameId(id, command),
  )
  if (!form.taskInstructList.length) return true
  const others = othersIn((await quietly(() => calls.conflicts(form))).data ?? [])
  if (!others.length) {
    const on = draftOf(data, false)
    const commands = on.commands.map((one) => (isSameId(one.id, command) ? { ...one, status: 'ENABLE' as const } : one))
    return sureOfNights(on, commands, t('page.remoteControl.open'))
  }
  const answer = await dialogs.confirm({
    title: t('schedule.staysOff'),
    content: others.map(({ names, times, why }) => `${names} ${times}\n${why}`).join('\n\n'),
    confirmText: t('page.virtualFactory.detail'),
    cancelText: t('page.device.know'),
  })
  if (answer === 'confirm') open(page, { id: others[0]!.first.scheduleId, mode: 'view' })
  return false
}

/** The switch of a schedule in a list. `changed` is called once the cloud has accepted it. */
export function useSwitch(
  kind: SwitchedKind & { usage?: ScheduleKind['usage'] },
  row: () => Pick<CalendarTask, 'scheduleId'> & { status: string },
  changed: (to: Standing) => void,
  said: { on: TextKey; off: TextKey } = {
    on: 'page.schedule.home.onScheduleSuccess',
    off: 'page.schedule.home.offScheduleSuccess',
  },
) {
  const { busy, run } = useChange(
    async (ask: { enable: boolean; scheduleId: string }) =>
      !ask.enable || (await isFree(kind, ask.scheduleId)) ? quietly(() => kind.calls.enable(ask)) : undefined,
    { again: true },
  )
  const on = computed(() => row().status === 'ENABLE')

  async function turn() {
    const enable = !on.value
    if (kind.usage) usage.click(kind.usage.page, `${kind.usage.prefix}_RCJH_QT`, '日程计划-启停')
    const { ending } = await run({ enable, scheduleId: row().scheduleId })
    if (ending !== 'done') return
    changed(enable ? 'ENABLE' : 'DISABLE')
    toast(t(enable ? said.on : said.off))
  }
  return { on, busy, turn }
}

/**
 * The switches on the page of a schedule: its own, and one for each command. Each stays busy until the schedule is
 * loaded again.
 */
export function useSwitches(kind: SwitchedKind, scheduleId: () => string, reload: () => Promise<unknown>) {
  const { enable, enableCommand } = kind.calls
  const { run } = useChange(
    async (on: boolean, command?: string | number) => {
      if (on && !(await isFree(kind, scheduleId(), command))) return undefined
      return quietly(() =>
        command === undefined
          ? enable({ scheduleId: scheduleId(), enable: on })
          : enableCommand({ scheduleTaskId: command, enable: on }),
      )
    },
    { again: true },
  )
  /** the id of what is being switched */
  const switching = ref<string | number>()
  async function turn(on: boolean, { command, said }: { command?: string | number; said?: TextKey } = {}) {
    if (switching.value !== undefined) return
    switching.value = command ?? scheduleId()
    try {
      const { ending } = await run(on, command)
      if (ending === 'done' && said) toast(t(said))
      await reload()
    } finally {
      switching.value = undefined
    }
  }
  return { switching, turn }
}
