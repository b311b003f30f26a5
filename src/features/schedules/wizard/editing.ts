import { computed, ref, shallowRef, watch } from 'vue'
import type { ScheduleConflict, ScheduleRecord } from '@/api/calls/schedules'
import { quietly } from '@/api/client'
import { useLoad } from '@/api/load'
import { useSaving } from '@/api/saving'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { loading, toast } from '@/shell/notices'
import { session } from '@/store/session'
import { isSameId, same } from '@/utils/same'
import { getTZLabel } from '@/utils/time'
import { differs, draftOf, formOf, newDraft, type Draft, type DraftCommand } from './draft'
import { isFixed, type ScheduleKind } from '../kind'
import { scheduleMade } from '../list/list'
import { addDays } from '@/utils/days'
import { everRuns, nextRun, nextStoredRun } from '../rule/runDays'
import { excludedIn } from '../rule/terms'
import { isStored, mergedWhole, type Whole } from './merging'
import { sureOfNights } from './nights'
import { useUnits } from './units'

/**
 * the first run can be so many days later than the app expects, because of public holidays that only the cloud knows
 */
const HOLIDAYS = 14
/** the first run can be that late if the app knows none of the days, which are public holidays */
const YEAR = 366

export type Mode = 'add' | 'edit' | 'copy' | 'view'

/** Shows that something is loading while the cloud is asked. The caller tells the user of a refusal. */
export function waiting<T>(ask: () => Promise<T>): Promise<T> {
  const done = loading(t('common.loading'))
  return quietly(ask).finally(done)
}

const sureToSave = async (content: string) =>
  (await dialogs.confirm({
    title: t('common.prompt'),
    content,
    cancelText: t('common.back'),
    confirmText: t('common.saveAnyway'),
  })) === 'confirm'

/** Whether a schedule runs on any day of its period; if not, the user is told. */
export async function daysCome(draft: Parameters<typeof everRuns>[0]): Promise<boolean> {
  const come = await everRuns({ ...draft, excludeDate: '' }, undefined, `${draft.startDate} 00:00`)
  if (!come) toast(t('page.schedule.create.conflictTime'))
  return come
}

/**
 * Refuses a schedule that can never run. Asks before saving one that will not run again, or to which a command was
 * added that will not.
 */
export async function sureOfRuns(
  draft: Parameters<typeof everRuns>[0] & { status?: string },
  commands: readonly { id?: unknown; status?: string; runTime: string }[],
): Promise<boolean> {
  const meant = commands.filter(({ status }) => status !== 'DISABLE')
  if (draft.status === 'DISABLE' || !meant.length) return true
  const runs = await Promise.all(meant.map(({ runTime }) => everRuns(draft, runTime)))
  if (!runs.includes(true)) return (await daysCome(draft)) && sureToSave(t('schedule.neverRuns'))
  const late = meant.filter(({ id }, i) => id === undefined && !runs[i]).map(({ runTime }) => runTime)
  return (
    !late.length ||
    sureToSave(t('schedule.timeOver', { time: getTZLabel(session.project.value, late.sort().join(', ')) }))
  )
}

const sureToEmpty = async () =>
  (await dialogs.confirm({
    title: t('common.prompt'),
    content: t('schedule.otherType'),
    cancelText: t('common.keep'),
    confirmText: t('schedule.changeType'),
    loses: true,
  })) === 'confirm'

/** One schedule, from its first draft to the stored record. */
export function useSchedule(kind: ScheduleKind, start: { mode: Mode; id?: string }) {
  const mode = ref(start.mode)
  const id = ref(start.id)
  const draft = shallowRef(newDraft())
  const units = useUnits(kind, () => (kind.oneType ? (draft.value.masterType ?? '') : undefined))
  const conflicts = shallowRef<readonly ScheduleConflict[]>([])
  /** the draft before the user has changed anything */
  let given = draft.value

  const stored = useLoad(() => kind.calls.read({ scheduleId: id.value! }))
  const record = computed(() => stored.data.value)
  /** the draft is filled in, or there is nothing to load */
  const begun = ref(start.mode !== 'view' && !start.id)
  const state = computed(() => {
    if (begun.value && (mode.value !== 'view' || record.value)) return 'ready'
    return stored.busy.value ? 'loading' : 'failed'
  })

  /** a record as it is changed, with the units that it commands in each tree */
  function read(now: ScheduleRecord, copied = false): Whole {
    const one = draftOf(now, copied, kind.trees[0]!.types[0])
    // if it was stored for several types, the user has to choose one of them
    if (now.deviceType in kind.types && kind.oneType) one.masterType = now.deviceType
    const ticked = units.trees.map(({ types }) =>
      types.flatMap((type) => {
        const own = one.commands.filter((command) => units.trees.length === 1 || command.type === type)
        return (kind.firstDecides ? own.slice(0, 1) : own).flatMap(({ nids }) => nids ?? [])
      }),
    )
    return { ...one, ticked }
  }
  const whole = computed<Whole>({
    get: () => ({
      ...draft.value,
      commands: draft.value.commands.map((one) => ({ ...one, status: one.status ?? 'ENABLE' })),
      ticked: units.trees.map(({ ticks }) => Array.from(ticks.ticked.value, String)),
    }),
    set({ ticked, ...one }) {
      draft.value = one
      units.trees.forEach((tree, i) => tree.choose(ticked[i]!))
    },
  })

  function take(now: ScheduleRecord) {
    const { ticked, ...one } = read(now, mode.value !== 'edit')
    given = draft.value = one
    // just the units that it names, also if it says that they are all: others may have come, or be in nobody's sight
    units.trees.forEach((tree, i) => tree.choose(ticked[i]!))
    saving.begin()
  }

  async function load() {
    if (mode.value !== 'view') void units.load()
    if (!id.value) return
    await stored.run()
    begin()
  }
  function begin() {
    if (begun.value || stored.busy.value || stored.failed.value || !record.value) return
    if (mode.value !== 'view') take(record.value)
    begun.value = true
  }
  watch([record, stored.failed], begin) // a lost answer is asked for again, and may come later

  function turn(to: Mode, other = id.value) {
    mode.value = to
    id.value = other
    begun.value = false
    return load()
  }

  /** Looks whether another schedule is in the way, and asks about whatever may be a mistake. */
  async function check(one: Whole): Promise<Whole | undefined> {
    conflicts.value = []
    // without the units nobody can tell which command has some
    if (!units.ready.value) await waiting(units.load)
    if (!units.ready.value) return void toast(t('common.noAnswer'))
    const all = one.commands
    const commands = all.filter(({ type }) => units.of(type).length)
    if (!commands.length) return void toast(t('page.schedule.create.addScheduleInstruct'))
    const nidsOf = ({ type }: DraftCommand) => units.of(type).map(({ nid }) => nid)
    const ready = {
      ...one,
      name: one.name.trim(),
      scheduleType: one.scheduleType || ('NORMAL' as const),
      excludeDate: excludedIn(one.excludeDate, one),
      commands,
    }
    conflicts.value = (await waiting(() => kind.calls.conflicts(written(ready)))).data ?? []
    if (conflicts.value.length) return undefined

    if (
      commands.length < all.length &&
      !(await sureToSave(t('schedule.withoutUnits', { n: all.length - commands.length })))
    )
      return undefined
    if (differs(commands) && !(await sureToSave(t('schedule.otherUnits')))) return undefined
    const idle = Object.entries(kind.types).filter(
      ([type]) => units.of(type).length && !commands.some((command) => command.type === type),
    )
    const names = idle.map(([, { short, title }]) => t((short ?? title)!)).join(', ')
    if (idle.length && !(await sureToSave(t('schedule.withoutCommands', { type: names })))) return undefined
    if (!(await sureOfRuns(one, commands))) return undefined
    if (one.status !== 'DISABLE' && !(await sureOfNights(one, commands, t('common.saveAnyway')))) return undefined
    return { ...ready, commands: commands.map((command) => ({ ...command, nids: nidsOf(command) })) }
  }
  const written = ({ ticked: _, ...one }: Whole) => ({
    ...formOf(
      one,
      {
        projectId: session.project.value?.id ?? '',
        deviceType: kind.typeOf(new Set(one.commands.map(({ type }) => type))),
        isAll: units.trees[0]!.ticks.all.value ? 1 : 0,
      },
      units.of,
      Object.keys(kind.types).length > 1,
    ),
    ...(record.value && kind.returned?.(record.value)),
  })

  const calendar = async (start: string, end: string) =>
    (await kind.calls.period({ start, end, projectId: session.project.value?.id ?? '' })).data ?? []

  const saving = useSaving(whole, {
    async read(scheduleId) {
      const { data } = await quietly(() => kind.calls.read({ scheduleId }))
      return data && read(data)
    },
    /** the schedules from its start until its first run, among which it must be if it was stored without an answer */
    async beside(one) {
      const first = await nextRun(one, '24:00', `${one.startDate} 00:00`)
      const last = first ? addDays(first, HOLIDAYS) : addDays(one.startDate, YEAR)
      const days = await waiting(() => calendar(one.startDate, last))
      return days.flatMap(({ tasks }) => tasks.map((task) => ({ id: task.scheduleId, name: task.scheduleName })))
    },
    merge: (drafts) => mergedWhole(kind, drafts),
    agree: (sent, now) => isStored(kind, sent, now),
    check,
    async send(one) {
      if (one.id) await waiting(() => kind.calls.update(written(one)))
      return one.id ?? (await waiting(() => kind.calls.add(written(one)))).data?.id
    },
    // units are also ticked by themselves, once their tree has loaded
    unsaved: () => mode.value !== 'view' && (!same(draft.value, given) || units.trees.some((tree) => tree.touched())),
  })
  void load()

  return {
    mode,
    id,
    record,
    draft,
    state,
    gone: stored.gone,
    units,
    conflicts,
    saving: saving.busy,
    made: saving.made,
    load,
    turn,
    fixed: computed(() => isFixed(record.value)),
    change: (part: Partial<Draft>) => (draft.value = { ...draft.value, ...part }),
    /** fills in what nobody has to choose: that is no change */
    preset(part: Partial<Draft>) {
      const untouched = same(draft.value, given)
      draft.value = { ...draft.value, ...part }
      if (untouched) given = draft.value
    },
    /** Another type has other units and other commands: both are emptied, which is asked about first. */
    async changeType(masterType: string) {
      if (masterType === draft.value.masterType) return
      if ((units.chosen.value.length || draft.value.commands.length) && !(await sureToEmpty())) return
      draft.value = { ...draft.value, masterType, matching: {}, commands: [] }
      units.trees.forEach((tree) => tree.choose([]))
    },
    async save() {
      const saved = await saving.save()
      if (!saved) return saved
      id.value = saved
      // commands without units were not stored
      const commands = draft.value.commands.filter(({ type }) => units.of(type).length)
      draft.value = { ...draft.value, commands }
      if (saving.made.value) {
        const times = commands.map(({ runTime }) => runTime).sort()
        // nobody waits for the list below to turn to its day
        const { startDate } = draft.value
        void nextStoredRun(draft.value, times.at(-1)!, async (start, end) => {
          const days = await quietly(() => calendar(start, end))
          return days.flatMap(({ day, tasks }) => (tasks.some((one) => isSameId(one.scheduleId, saved)) ? day : []))
        })
          .catch(() => undefined)
          .then((day) => scheduleMade.emit(day ?? startDate))
      }
      return saved
    },
  }
}
export type Schedule = ReturnType<typeof useSchedule>
