import { computed, ref, shallowRef } from 'vue'
import type { ScheduleConflict, ScheduleRecord } from '@/api/calls/schedules'
import { usage } from '@/api/usage'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { loading, toast } from '@/shell/notices'
import { session } from '@/store/session'
import { differs, draftOf, formOf, newDraft, type Draft } from './draft'
import { isFixed, schedulesChanged, type ScheduleKind } from '../kind'
import { everRuns } from '../rule/runDays'
import { useUnits } from './units'

export type Mode = 'add' | 'edit' | 'copy' | 'view'

export const sure = async (content: string, more?: { confirmText: string; cancelText?: string }) =>
  (await dialogs.confirm({ title: t('common.prompt'), content, ...more })) === 'confirm'

/** Asks whether what was filled in may be lost. */
export const sureToLeave = () => sure(t('page.schedule.create.validQuit'))

/** Asks before something is saved that no longer comes: the whole schedule, or what was just added to it. */
export async function sureOfRuns(
  draft: Parameters<typeof everRuns>[0] & { status?: string },
  commands: readonly { id?: unknown; status?: string; runTime: string }[],
): Promise<boolean> {
  const meant = commands.filter(({ status }) => status !== 'DISABLE')
  if (draft.status === 'DISABLE' || !meant.length) return true
  const runs = await Promise.all(meant.map(({ runTime }) => everRuns(draft, runTime)))
  if (!runs.includes(true)) return sure(t('schedule.neverRuns'))
  const late = meant.filter(({ id }, i) => id === undefined && !runs[i]).map(({ runTime }) => runTime)
  return !late.length || sure(t('schedule.timeOver', { time: late.sort().join(', ') }))
}

/** Asks whether a command may leave a schedule. */
export const sureToDrop = () =>
  sure(t('page.schedule.home.deleteInstructTip'), {
    confirmText: t('page.group.yes'),
    cancelText: t('page.group.no'),
  })

const sureToDelete = (shortly?: boolean) =>
  shortly
    ? sure(t('page.schedule.home.deleteInstructTip'), { confirmText: t('page.group.delete') })
    : sure(t('page.heatPump.schedule.deleteTipe'))

/** Deletes a schedule once the user has said so again; whether it is gone. */
export async function removeSchedule(
  { calls, usage: { page, prefix } }: ScheduleKind,
  id: string,
  shortly?: boolean,
): Promise<boolean> {
  if (!(await sureToDelete(shortly))) return false
  usage.click(page, `${prefix}_RCJH_SC`, '日程计划-删除')
  const done = loading()
  try {
    await calls.remove([id])
  } catch {
    return false
  } finally {
    done()
  }
  toast(t('page.schedule.home.deleteScheduleSuccess'))
  schedulesChanged.emit()
  return true
}

/** One schedule, from its first draft to the stored record. */
export function useSchedule(kind: ScheduleKind, start: { mode: Mode; id?: string }) {
  const mode = ref(start.mode)
  const id = ref(start.id)
  const record = shallowRef<ScheduleRecord>()
  const draft = shallowRef(newDraft())
  const state = ref<'loading' | 'ready' | 'failed'>('ready')
  const units = useUnits(kind, () => (kind.oneType ? (draft.value.masterType ?? '') : undefined))
  const conflicts = shallowRef<readonly ScheduleConflict[]>([])
  const saving = ref(false)
  /** as it was read or begun */
  let given = draft.value

  function take(now: ScheduleRecord) {
    record.value = now
    draft.value = draftOf(now, mode.value !== 'edit', kind.trees[0]!.types[0])
    // one for several types has to be given to one of them
    if (now.deviceType in kind.types && kind.oneType) draft.value.masterType = now.deviceType
    given = draft.value
    if (mode.value === 'view') return
    const { commands } = draft.value
    units.trees.forEach((tree, i) => {
      const nids = tree.types.flatMap((type) => {
        const own = commands.filter((one) => (kind.trees.length === 1 ? true : one.type === type))
        return (kind.firstDecides ? own.slice(0, 1) : own).flatMap((one) => one.nids ?? [])
      })
      // only the first tree can be chosen as a whole for good
      tree.choose(nids, i === 0 && now.isAll === 1 && nids.length > 0)
    })
  }

  let latest = 0
  async function load() {
    if (mode.value !== 'view') void units.load()
    if (!id.value) {
      if (mode.value === 'view') state.value = 'failed'
      return
    }
    const mine = ++latest
    if (!record.value || record.value.id !== id.value) state.value = 'loading'
    try {
      const { data } = await kind.calls.read({ scheduleId: id.value })
      if (mine !== latest) return
      // the cloud leaves out lists that are empty
      if (data) take({ ...data, scheduleTaskDtos: data.scheduleTaskDtos ?? [], deviceTree: data.deviceTree ?? [] })
      state.value = data ? 'ready' : 'failed'
    } catch {
      if (mine === latest) state.value = 'failed'
    }
  }
  void load()

  function turn(to: Mode, other = id.value) {
    mode.value = to
    id.value = other
    state.value = 'loading'
    return load()
  }

  /** Checks and stores the schedule, and gives its id; nothing when something is in the way. */
  async function store(): Promise<string | undefined> {
    conflicts.value = []
    const all = draft.value.commands
    const commands = all.filter(({ type }) => units.of(type).length)
    if (!commands.length) return void toast(t('page.schedule.create.addScheduleInstruct'))
    if (commands.length < all.length && !(await sure(t('schedule.withoutUnits', { n: all.length - commands.length }))))
      return undefined
    if (differs(commands) && !(await sure(t('schedule.otherUnits')))) return undefined
    const idle = Object.entries(kind.types).filter(
      ([type]) => units.of(type).length && !commands.some((one) => one.type === type),
    )
    const names = idle.map(([, { short, title }]) => t((short ?? title)!)).join(', ')
    if (idle.length && !(await sure(t('schedule.withoutCommands', { type: names })))) return undefined
    if (!(await sureOfRuns(draft.value, commands))) return undefined

    const types = new Set(commands.map(({ type }) => type))
    const form = formOf(
      { ...draft.value, commands },
      {
        projectId: session.project.value?.id ?? '',
        deviceType: kind.typeOf(types),
        isAll: units.trees[0]!.ticks.all.value ? 1 : 0,
      },
      units.of,
    )
    const done = loading(t('common.loading'))
    try {
      conflicts.value = (await kind.calls.conflicts(form)).data ?? []
      if (conflicts.value.length) return undefined
      if (mode.value === 'edit') await kind.calls.update(form)
      else id.value = (await kind.calls.add(form)).data?.id
    } catch {
      return undefined // the client has said why
    } finally {
      done()
    }
    draft.value = { ...draft.value, commands }
    schedulesChanged.emit()
    return id.value
  }

  return {
    mode,
    id,
    record,
    draft,
    state,
    units,
    conflicts,
    saving,
    load,
    turn,
    fixed: computed(() => isFixed(record.value)),
    change: (part: Partial<Draft>) => (draft.value = { ...draft.value, ...part }),
    /** something was filled in that is not stored */
    changed: () => mode.value !== 'view' && (draft.value !== given || units.trees.some((tree) => tree.touched())),
    /** other units have other commands */
    changeType(masterType: string) {
      if (masterType === draft.value.masterType) return
      draft.value = { ...draft.value, masterType, commands: [] }
      units.trees.forEach((tree) => tree.choose([]))
    },
    async save() {
      if (saving.value) return undefined
      saving.value = true
      try {
        return await store()
      } finally {
        saving.value = false
      }
    },
  }
}
