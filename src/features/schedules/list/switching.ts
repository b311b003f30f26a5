import { computed, ref } from 'vue'
import { deletionOf, useActing, useRemoving } from '@/api/acting'
import type { ScheduleRecord } from '@/api/calls/schedules'
import { quietly } from '@/api/client'
import { usage } from '@/api/usage'
import { t, type TextKey } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { toast } from '@/shell/notices'
import { open } from '@/shell/stack'
import { session } from '@/store/session'
import { isSameId } from '@/utils/same'
import { bracketed } from '@/utils/words'
import { switchesOn, valueOf } from '../commands/words'
import type { ScheduleKind, Standing, SwitchedKind } from '../kind'
import { othersIn } from '../wizard/conflicts'
import { draftOf, storedForm } from '../wizard/draft'
import { sureOfNights } from '../wizard/nights'
import { knownRecord, type Known } from './known'

/** Asks, as when a schedule is saved, if by switching it on, or one of its commands on or off, units stay on for long. */
async function sureOfRest(record: ScheduleRecord, on: boolean, command?: string | number): Promise<boolean> {
  const draft = draftOf(record, false)
  const turned = draft.commands.find(({ id }) => command !== undefined && isSameId(id, command))
  // only one more that switches on, or one less that switches off, leaves them on for longer
  if (turned && (switchesOn(turned.items) !== on || valueOf(turned.items, 'onOff') === undefined)) return true
  const status = on ? ('ENABLE' as const) : ('DISABLE' as const)
  const commands = draft.commands.map((one) => (one === turned ? { ...one, status } : one))
  return sureOfNights(draft, commands, t(on ? 'schedule.enable' : 'schedule.disableCommand'))
}

/** Whether a schedule, or one of its commands, can be switched on. If another schedule is in the way, the user is told. */
async function isFree(
  { calls, page }: SwitchedKind,
  record: ScheduleRecord,
  command?: string | number,
): Promise<boolean> {
  const form = storedForm(record, session.project.value?.id ?? '', ({ id, status }) =>
    command === undefined ? status === 'ENABLE' : isSameId(id, command),
  )
  if (!form.taskInstructList.length) return true
  const others = othersIn((await quietly(() => calls.conflicts(form))).data ?? [])
  if (!others.length) return true
  const answer = await dialogs.confirm({
    title: t('schedule.staysOff'),
    content: others.map(({ names, times, why }) => `${names} ${times}\n${why}`).join('\n\n'),
    confirmText: t('page.virtualFactory.detail'),
    cancelText: t('page.device.know'),
  })
  if (answer === 'confirm') open(page, { id: others[0]!.first.scheduleId, mode: 'view' })
  return false
}

const readIn =
  (kind: { calls: Pick<ScheduleKind['calls'], 'read'>; types: ScheduleKind['types'] }) =>
  /** says no more of it than is known so far */
  async ({ id, commands }: Known): Promise<Known | undefined> => {
    const { data } = await kind.calls.read({ scheduleId: id })
    const now = data && knownRecord(kind, data)
    return now && { ...now, commands: commands && now.commands }
  }
const commandsIn = ({ commands, count }: Known) =>
  commands?.map(({ text, on }) => text + (on ? '' : bracketed(t('page.heatpump.schedule.off')))) ?? [
    t('schedule.commands', { n: count }),
  ]

/** Switches a schedule, or one of its commands, if it still does what the screen says. */
const useTurning = (kind: SwitchedKind) =>
  useActing<Known, [on: boolean, command?: string | number]>({
    async read(shown, _on, command) {
      const now = await readIn(kind)(shown)
      return command === undefined || now?.commands?.some(({ id }) => isSameId(id, command)) ? now : undefined
    },
    say(one, on, command) {
      const meant = one.commands?.find(({ id }) => isSameId(id, command))
      const name = meant ? `${one.name}: ${meant.text}` : one.name
      return {
        title: t(on ? 'schedule.enableIt' : 'schedule.disableIt', { name }),
        content: [...one.terms, ...(meant ? [] : commandsIn(one))].join('\n'),
        cancelText: t('common.cancel'),
        confirmText: t(on ? 'schedule.enable' : 'schedule.disable'),
      }
    },
    async send(one, enable, command) {
      const { record } = one
      // a command of a schedule that is off switches nothing
      if (record && (command === undefined ? enable : record.status === 'ENABLE')) {
        if (enable && !(await isFree(kind, record, command))) return undefined
        if (!(await sureOfRest(record, enable, command))) return undefined
      }
      return quietly(() =>
        command === undefined
          ? kind.calls.enable({ enable, scheduleId: one.id })
          : kind.calls.enableCommand({ enable, scheduleTaskId: command }),
      )
    },
  })

/** The switch of a schedule in a list. `changed` is called once the cloud has accepted it. */
export function useSwitch(
  kind: SwitchedKind & { usage?: ScheduleKind['usage'] },
  row: () => Known,
  changed: (to: Standing) => void,
  said: { on: TextKey; off: TextKey } = {
    on: 'page.schedule.home.onScheduleSuccess',
    off: 'page.schedule.home.offScheduleSuccess',
  },
) {
  const { busy, run } = useTurning(kind)
  async function turn() {
    const enable = !row().on
    if (kind.usage) usage.click(kind.usage.page, `${kind.usage.prefix}_RCJH_QT`, '日程计划-启停')
    const { ending } = await run(row(), enable)
    if (ending !== 'done') return
    changed(enable ? 'ENABLE' : 'DISABLE')
    toast(t(enable ? said.on : said.off))
  }
  return { on: computed(() => row().on), busy, turn }
}

/**
 * The switches on the page of a schedule: its own, and one for each command. Each stays busy until the schedule is
 * loaded again.
 */
export function useSwitches(kind: SwitchedKind, record: () => ScheduleRecord, reload: () => Promise<unknown>) {
  const { run } = useTurning(kind)
  /** the id of what is being switched */
  const switching = ref<string | number>()
  async function turn(on: boolean, { command, said }: { command?: string | number; said?: TextKey } = {}) {
    if (switching.value !== undefined) return
    switching.value = command ?? record().id
    try {
      const { ending } = await run(knownRecord(kind, record()), on, command)
      if (ending === 'done' && said) toast(t(said))
      await reload()
    } finally {
      switching.value = undefined
    }
  }
  return { switching, turn }
}

/** Asks, then deletes a schedule. Returns whether it is gone. */
export function useRemoval(
  kind: Pick<ScheduleKind, 'types' | 'usage'> & { calls: Pick<ScheduleKind['calls'], 'read' | 'remove'> },
) {
  const { run } = useRemoving<Known>({
    read: readIn(kind),
    say: (one) => deletionOf(one.name, ...one.terms, ...commandsIn(one)),
    send({ id }) {
      if (kind.usage) usage.click(kind.usage.page, `${kind.usage.prefix}_RCJH_SC`, '日程计划-删除')
      return kind.calls.remove([id])
    },
  })
  return async (shown: Known): Promise<boolean> => {
    const { ending } = await run(shown)
    if (ending === 'done') toast(t('page.schedule.home.deleteScheduleSuccess'))
    return ending === 'done'
  }
}
