/*
 * Makes schedules of each kind with the logic of the wizard, notes which runs the calendar
 * promises, sets the clock 48 hours ahead and compares the cloud's log with the promise. Phone and
 * cloud share one moment but not one time zone. The cloud, its clock, the session, `loses` and
 * `questions` outlive a single test, so each test sets the clock, seeds the cloud and enters a
 * project before it does anything else.
 */
import { mount } from '@vue/test-utils'
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { effectScope, watch } from 'vue'
import { api } from '@/api/client'
import { allRows } from '@/api/pages'
import { build } from '@/config/build'
import type { KindId } from '@/config/kinds'
import CommandStep from '@/features/schedules/commands/CommandStep.vue'
import type { ScheduleKind } from '@/features/schedules/kind'
import { useSchedules } from '@/features/schedules/list/list'
import { knownRecord, knownRow } from '@/features/schedules/list/known'
import { useRemoval, useSwitch } from '@/features/schedules/list/switching'
import { addDays } from '@/utils/days'
import { repeatOf } from '@/features/schedules/rule/rule'
import { firstPeriod } from '@/features/schedules/rule/terms'
import type { DraftCommand } from '@/features/schedules/wizard/draft'
import { useSchedule, type Mode } from '@/features/schedules/wizard/editing'
import { allTexts, t } from '@/locale'
import { openDialogs } from '@/shell/dialogs'
import { sessionToken } from '@/store/keys'
import { session } from '@/store/session'
import { getPasswordByRSA } from '@/utils/password'
import { setClock } from '../../cloud/core/clock'
import { startCloud } from '../../cloud/main'
import { sites } from '../../cloud/projects'
import { PASSWORD, seed } from '../../cloud/seed'
import { schedules as fanCoils } from './fengjipanguan/schedule'
import { allSchedules, commandsOf } from './heatPump/schedule'
import { onePage, schedules as heatPumps } from './heatPump/scheduleKind'
import { schedules as rooms } from './zef/schedule'
import { schedules as hotel } from './zir/schedule'

/** Schedules run exactly when the calendar says, also when the phone is in another time zone than the machines. */
let cloud: Awaited<ReturnType<typeof startCloud>>
/**
 * Kept from before the stub takes its place, since the stub itself has to reach the network.
 */
const real = globalThis.fetch
const HOUR = 3_600_000

/** the next call to a matching address is carried out, but its answer gets lost */
let loses: RegExp | undefined

beforeAll(async () => {
  document.body.innerHTML = '<div id="overlays"></div>'
  await allTexts()
  cloud = await startCloud()
  // The signal is left out because it is jsdom's, which the `fetch` of Node does not take.
  vi.stubGlobal('fetch', async (url: string, { signal: _, ...init }: RequestInit) => {
    const answer = await real(url.replace(location.origin, cloud.url.slice(0, -1)), init)
    if (!loses?.test(url)) return answer
    // The cloud has already done its work here. Clearing the pattern before throwing limits the
    // loss to one call, so whatever is asked next gets its answer.
    loses = undefined
    throw new TypeError('the line is gone')
  })
})
afterAll(() => cloud.close())

/** the questions of all dialogs, each of which is confirmed at once */
const questions: (string | undefined)[] = []
// With the `sync` flush a dialog is noted and confirmed as soon as it opens, so that no step of
// `makeAll` waits for a user.
watch(
  () => openDialogs.length,
  () =>
    openDialogs.forEach((dialog) => {
      questions.push(dialog.content)
      dialog.answer('confirm')
    }),
  { flush: 'sync' },
)
// `makeAll` compares the whole list of questions, so those of the test before have to go.
beforeEach(() => void (questions.length = 0))
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

/** sets the phone and the cloud to the same moment, whatever time zones they are in */
function at(moment: number) {
  // Only `Date` is replaced. Real timers go on, which `vi.waitFor` and the calls to the cloud
  // need.
  vi.useFakeTimers({ toFake: ['Date'], now: moment })
  setClock(moment, 0)
}

/**
 * The token is set before the project is asked for, so that this call is made as the user who has
 * just logged in.
 */
async function enter(who: string, projectId: string, kind: KindId) {
  const form = { ...getPasswordByRSA(PASSWORD, build.RSA_PUBLIC_KEY), personalEmail: `${who}@velacor.example` }
  sessionToken.set((await api.loginByAccount(form)).data!)
  session.setKind(kind)
  session.setProject((await api.queryProjectById({ projectId })).data!)
}

/**
 * Runs the wizard's state outside a component, in a scope of its own, and returns it only when
 * both the schedule and its units are loaded; before that, ticks and changes would have nothing to
 * work on.
 */
async function opened(kind: ScheduleKind, mode: Mode, id?: string) {
  const schedule = effectScope().run(() => useSchedule(kind, { mode, id }))!
  await vi.waitFor(() => expect([schedule.state.value, schedule.units.ready.value]).toEqual(['ready', true]))
  return schedule
}
/** a new command, as the wizard's step for commands composes it */
async function composed(kind: ScheduleKind, { draft, units }: Awaited<ReturnType<typeof opened>>, type: string) {
  const props = { type, spec: kind.types[type]!, units: units.of(type), commands: draft.value.commands }
  const step = mount(CommandStep, { props })
  // Saving is tried again until the step emits 'done' for the first time, since it may not be
  // ready right after mounting.
  await vi.waitFor(() => {
    step.vm.save()
    expect(step.emitted('done')).toHaveLength(1)
  })
  return step.emitted<[DraftCommand]>('done')![0]![0]
}

/**
 * The times differ from each other because the runs of heat pumps carry no name: there the minute
 * alone tells which schedule has run.
 */
type Times = Record<'made' | 'changed' | 'copied' | 'off' | 'deleted', string>

/**
 * Leaves behind schedules of which 'Changed' and 'Today' have to run, and others that must not:
 * one with its commands switched off, one without a day or time left, one that is disabled and one
 * that is deleted. Each copy starts from the first schedule, so it needs another time, day or
 * status to stay clear of it.
 */
async function makeAll(kind: ScheduleKind, times: Times) {
  const moved = (commands: readonly DraftCommand[], runTime: string) => commands.map((one) => ({ ...one, runTime }))

  const made = await opened(kind, 'add')
  // A kind with `oneType` gets only its first type of command; for the others `slice` ends at
  // undefined and keeps them all.
  const types = Object.keys(kind.types).slice(0, kind.oneType ? 1 : undefined)
  if (kind.oneType) await made.changeType(types[0]!)
  for (const { ticks } of made.units.trees) ticks.toggleShown()
  made.change({ name: 'Made', ...repeatOf(1), startDate: firstPeriod().start, endDate: firstPeriod().end })
  // One type after another, because `composed` hands the step the commands that are already in the
  // draft.
  for (const type of types) made.change({ commands: [...made.draft.value.commands, await composed(kind, made, type)] })
  made.change({ commands: moved(made.draft.value.commands, times.made) })
  loses = /schedule\/add/i
  const id = await made.save()
  // That `loses` is empty proves that an answer was lost; that there is an id all the same proves
  // that saving coped with it.
  expect([typeof id, loses], 'it is found again').toEqual(['string', undefined])

  const changed = await opened(kind, 'edit', id)
  changed.change({ name: 'Changed', commands: moved(changed.draft.value.commands, times.changed) })
  expect(await changed.save()).toBe(id)

  const copy = await opened(kind, 'copy', id)
  // The unchanged copy tells the same units the same things at the same times as 'Changed', so
  // saving gives no id and names the conflict instead.
  expect(await copy.save(), 'two schedules tell the same units something at the same time').toBeUndefined()
  expect(copy.conflicts.value[0]).toMatchObject({ scheduleDto: { name: 'Changed' } })
  const { start: today } = firstPeriod()
  copy.change({
    name: 'Today',
    startDate: today,
    endDate: today,
    commands: moved(copy.draft.value.commands, times.copied),
  })
  expect(await copy.save()).toBeTruthy()

  const off = await opened(kind, 'copy', id)
  off.change({ name: 'Switched off', commands: moved(off.draft.value.commands, times.off) })
  // Opened before the commands are switched off, so that this draft is out of date when it is
  // saved below.
  const stored = await opened(kind, 'edit', await off.save())
  for (const { id: one } of stored.draft.value.commands)
    await kind.calls.enableCommand({ enable: false, scheduleTaskId: one! })
  // `stored` was read before its commands were switched off, and must not switch them on again
  stored.change({ name: 'Still switched off' })
  const { draft: kept } = await opened(kind, 'edit', await stored.save())
  expect(kept.value).toMatchObject({ name: 'Still switched off', commands: types.map(() => ({ status: 'DISABLE' })) })

  const never = await opened(kind, 'copy', id)
  // Both ways leave no run: 00:00 has passed by the time the test starts, and the other kinds
  // exclude the single day that the schedule covers.
  const over = kind.unbroken ? { commands: moved(never.draft.value.commands, '00:00') } : { excludeDate: today }
  never.change({ name: 'Never', startDate: today, endDate: today, ...over })
  loses = /schedule\/add/i
  expect([typeof (await never.save()), loses], 'it is found again').toEqual(['string', undefined])

  const double = await opened(kind, 'copy', id)
  double.change({ name: 'Stays off', status: 'DISABLE' })
  // Reads the record afresh and brings it into the form of a row, which switching and removing
  // take.
  const shown = async (scheduleId?: string) =>
    knownRecord(kind, (await kind.calls.read({ scheduleId: scheduleId! })).data!)
  const row = await shown(await double.save())
  // Its times are still those of 'Changed', so switching it on has to meet that conflict.
  await effectScope()
    .run(() => useSwitch(kind, () => row, vi.fn()))!
    .turn()

  const gone = await opened(kind, 'copy', id)
  gone.change({ name: 'Deleted', commands: moved(gone.draft.value.commands, times.deleted) })
  expect(await useRemoval(kind)(await shown(await gone.save()))).toBe(true)
  // In the order in which they were asked: by saving 'Never', by switching on 'Stays off' and by
  // removing 'Deleted'. A question too many fails here as well.
  expect(questions).toEqual([
    t('schedule.neverRuns'),
    expect.stringContaining('“Changed” already commands'),
    expect.stringContaining(t('acting.forGood')),
  ])
}

interface Run {
  /** "2026-12-17 08:00" */
  at: string
  /**
   * The name of the schedule, which the runs of heat pumps lack.
   */
  of?: string
}
/**
 * Keeps the runs after `from` up to and including `until`. Comparing the texts is enough, since
 * "YYYY-MM-DD HH:mm" sorts by time. Sorting makes the order of the sources irrelevant.
 */
const written = (runs: readonly Run[], from: string, until: string) =>
  runs.flatMap((run) => (run.at > from && run.at <= until ? `${run.at} ${run.of ?? ''}` : [])).sort()

const isOn = (status?: string) => status === 'ENABLE'
/** the runs of three days as the calendar shows them */
async function announced(kind: ScheduleKind): Promise<Run[]> {
  const { date, days, rows, known } = effectScope().run(() => useSchedules(kind, false))!
  await vi.waitFor(() => expect(known.value).toBe(true))
  expect(rows.value.filter(({ isActive }) => isActive).map(({ scheduleName }) => scheduleName)).toEqual(
    expect.arrayContaining(['Changed', 'Today']),
  )
  // a row that tells something else than the record would make every tap on it ask whether it was changed
  for (const row of rows.value) {
    // `record` is taken out because a row of the list does not carry it; the rest must equal what
    // is made from the row.
    const { record, ...stored } = knownRecord(kind, (await kind.calls.read({ scheduleId: row.scheduleId })).data!)
    expect(knownRow(kind, row), record!.name).toEqual(stored)
  }
  // The 48 hours begin during a day, so they touch three dates.
  const shown = [date.value, addDays(date.value, 1), addDays(date.value, 2)]
  // A run is promised only if both the schedule and its command are enabled and the task has a
  // date range.
  return days.value
    .filter(({ day }) => shown.includes(day))
    .flatMap(({ day, tasks }) =>
      tasks
        .filter(({ status, taskStatus, dateRange }) => [status, taskStatus].every(isOn) && dateRange.length)
        .map(({ runTime, scheduleName }) => ({ at: `${day} ${runTime}`, of: scheduleName })),
    )
}

const ask = (type: number) => ({
  projectId: session.project.value!.id,
  type,
  orderBy: 'run_time',
  orderDirection: 'DESC',
  startTime: '2026-12-01',
  endTime: '2026-12-31',
  status: '' as const,
})
/**
 * Joins the logs of several types into one list of runs. The time is cut after the minute to match
 * the calendar, so "2026-12-17 05:23:00" becomes "2026-12-17 05:23".
 */
const logOf =
  (call: typeof api.getPageScheduleTask, ...types: number[]) =>
  async (): Promise<Run[]> =>
    (await Promise.all(types.map((type) => allRows(call, ask(type)))))
      .flat()
      .map(({ prjRunTime, scheduleTask }) => ({ at: prjRunTime!.slice(0, 16), of: scheduleTask?.scheduleName }))

/**
 * Asks for the schedules of each of the three days by itself. The commands tell only a time, so
 * the place of a list in the answers gives back its day.
 */
async function announcedHeatPumps(): Promise<Run[]> {
  const { start } = firstPeriod()
  const days = [0, 1, 2].map((many) => addDays(start, many))
  const projectId = session.project.value!.id
  const lists = await Promise.all(
    days.map((day) => allRows(api.postSchedulePage, { ...allSchedules, startTime: day, endTime: day, projectId })),
  )
  return lists.flatMap((list, i) =>
    list
      .filter(({ status }) => status === 'ENABLE')
      .flatMap(commandsOf)
      .filter((command) => command.status === 'ENABLE')
      .map(({ runTime }) => ({ at: `${days[i]} ${runTime}` })),
  )
}

const wizard = (kind: ScheduleKind) => ({
  make: (times: Times) => makeAll(kind, times),
  announced: () => announced(kind),
  log: logOf(api.getPageScheduleTask, 1, 4),
})
/**
 * Where an entry has its own `log`, it stands after the spread of `wizard`, whose log it replaces.
 */
const kinds = [
  { name: 'rooms', who: 'marta', projectId: '1001', of: 'zef', ...wizard(rooms) },
  { name: 'rooms beside a controller', who: 'marta', projectId: '1002', of: 'zef', ...wizard(rooms) },
  {
    name: 'fan-coils',
    who: 'frida',
    projectId: '1008',
    of: 'fengjipanguan',
    ...wizard(fanCoils),
    log: logOf(api.getPageScheduleTaskFCU, 10),
  },
  { name: 'a hotel', who: 'theo', projectId: '1005', of: 'zir', ...wizard(hotel) },
  { name: 'heat pumps', who: 'theo', projectId: '1007', of: 'heatPump', ...wizard(heatPumps) },
  {
    name: 'heat pumps on one page',
    who: 'theo',
    projectId: '1007',
    of: 'heatPump',
    make: (times: Times) => makeAll(onePage, times),
    announced: announcedHeatPumps,
    // These runs are left without a name, as in `announcedHeatPumps`, or the two lists could not
    // be equal.
    log: async () =>
      (await allRows(api.getHeatpumpPageScheduleTaskV2, ask(0))).map(({ runTime }) => ({ at: runTime.slice(0, 16) })),
  },
] as const
/**
 * The signs of the Etc zones are reversed: Etc/GMT+7 is seven hours behind UTC and Etc/GMT-9 nine
 * ahead. Against machines at +01:00, 03:10 on the 17th is 19:10 on the 16th for the first phone,
 * and 20:10 is 04:10 on the 18th for the second.
 */
const places = [
  { ahead: 'eight hours ahead of', phone: 'Etc/GMT+7', hour: 3 },
  { ahead: 'eight hours behind', phone: 'Etc/GMT-9', hour: 20 },
]
test.each(kinds.flatMap((kind) => places.map((place) => ({ ...kind, ...place }))))(
  'schedules for $name, $ahead the phone, do what the calendar says',
  async ({ make, announced, log, who, projectId, of, phone, hour }) => {
    // With `hour` 3, `time(1, 17)` is '04:17'. The largest sum is 20 + 3, so the runs stay within
    // the day. Minutes are not padded and need two digits.
    const time = (later: number, minute: number) => `${String(hour + later).padStart(2, '0')}:${minute}`
    const day = '2026-12-17'
    const start = Date.parse(`${day}T${time(0, 10)}+01:00`)
    vi.stubEnv('TZ', phone)
    expect(new Date(start).getDate(), 'the phone has another date').not.toBe(17)
    // The clock is set before seeding, so that the cloud is filled as of this moment.
    at(start)
    seed()
    sites.get(projectId)!.accounts = 0 // no tasks of the power grid, which this calendar does not show
    await enter(who, projectId, of)

    await make({ made: time(1, 17), changed: time(2, 23), copied: time(3, 41), off: time(1, 29), deleted: time(1, 11) })
    const span = [`${day} ${time(0, 10)}`, `${addDays(day, 2)} ${time(0, 10)}`] as const
    const promised = written(await announced(), ...span)
    // Two empty lists would be equal too, so the runs that matter are asked for by time: 'Changed'
    // on both days and 'Today' on the first.
    for (const run of [`${day} ${time(2, 23)}`, `${addDays(day, 1)} ${time(2, 23)}`, `${day} ${time(3, 41)}`])
      expect(promised.join()).toContain(run)
    // Two days pass at once for the phone and the cloud, after which the log must hold exactly the
    // promised runs.
    at(start + 48 * HOUR)
    expect(written(await log(), ...span)).toEqual(promised)
  },
)

// The moment below is a Thursday. The next day is New Year's Day, a public holiday, and a weekend
// follows, so the next working day is Monday, 4 January.
test.each([
  ['working days', 2, '2027-01-04'],
  ['public holidays', 4, '2027-01-01'],
])('whoever has saved a schedule for %s finds it in the list below', async (name, mode, day) => {
  at(Date.parse('2026-12-31T12:00+01:00'))
  seed()
  await enter('frida', '1008', 'fengjipanguan')
  // The list is open before the schedule is made, so it has to move to the right day by itself
  // once that is saved.
  const { date, rows } = effectScope().run(() => useSchedules(fanCoils, false))!
  const made = await opened(fanCoils, 'add')
  made.units.trees[0]!.ticks.toggleShown()
  const { start: startDate, end: endDate } = firstPeriod()
  const commands = [await composed(fanCoils, made, 'AC_FCU')]
  made.change({ name, ...repeatOf(mode), startDate, endDate, commands })
  await made.save()
  // The date is awaited before the rows, since the new schedule is to be found among those of that
  // day.
  await vi.waitFor(() => expect(date.value).toBe(day))
  await vi.waitFor(() => expect(rows.value.map(({ scheduleName }) => scheduleName)).toContain(name))
})
