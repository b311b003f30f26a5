import { computed, ref } from 'vue'
import type { CalendarDay, CalendarTask } from '@/api/calls/schedules'
import { useLoad } from '@/api/load'
import { dateText } from '@/utils/dates'
import { addDays, addMonths, spanOf } from '@/utils/days'
import { t, type TextKey } from '@/locale'
import { appEvent } from '@/shell/events'
import { session } from '@/store/session'
import { listed } from '@/utils/words'
import type { Line, ScheduleKind, ScheduleRow, Standing, Tab } from '../kind'
import { leftOutText, repeatText } from '../rule/rule'
import { whenText } from '../rule/terms'

export type Span = 'day' | 'month' | 'year'

/** Tabs for the schedules that will run again, for those that will not, and for all. */
export const standingTabs: readonly Tab[] = [
  { key: 'ENABLE', text: 'page.zef.schedule.activeSchedule', has: ({ isActive }) => isActive },
  { key: 'DISABLE', text: 'page.zef.schedule.inactiveSchedule', has: ({ isActive }) => !isActive },
  { key: 'all', text: 'page.schedule.all', has: () => true },
]

const named = (names: readonly string[] | null | undefined) => listed(names?.filter(Boolean) ?? []) || '-'
export const lines = {
  area: (names: readonly string[], label: TextKey = 'page.repair.areaName'): Line => ({
    label: t(label),
    text: named(names),
  }),
  repeat: (row: ScheduleRow): Line => ({ label: t('page.schedule.create.repeatCycle'), text: repeatText(row) || '-' }),
  excluded: ({ excludeDate }: ScheduleRow): Line => ({
    label: t('page.zef.schedule.excludeDate'),
    text: leftOutText(excludeDate) || '-',
  }),
}
export const usualLines = (row: ScheduleRow) => [lines.area(row.area), lines.repeat(row), lines.excluded(row)]
export const periodOf = ({
  alwaysEnable,
  startTime,
  endTime,
}: Pick<CalendarTask, 'alwaysEnable' | 'startTime' | 'endTime'>) => ({
  alwaysEnable,
  startDate: startTime.slice(0, 10),
  endDate: endTime.slice(0, 10),
})
export const validity = (row: ScheduleRow) => whenText(periodOf(row))

/** Each schedule that runs within these days once, those that will run again first. */
export function rowsOf(
  days: readonly CalendarDay[],
  { start, end }: { start: string; end: string },
  today = dateText('day'),
): ScheduleRow[] {
  const rows = new Map<string, ScheduleRow>()
  /** the run of each schedule that names its units: the cloud names them only once */
  const telling = new Map<string, CalendarTask>()
  for (const { tasks } of days)
    for (const task of tasks) {
      const known = telling.get(task.scheduleId)
      if (!known || known.taskInstruct.deviceNids.length < task.taskInstruct.deviceNids.length)
        telling.set(task.scheduleId, task)
    }
  for (const { day, tasks } of days)
    if (day >= start && day <= end)
      for (const task of tasks) {
        if (rows.has(task.scheduleId)) continue
        const runs = tasks.filter(({ scheduleId }) => scheduleId === task.scheduleId)
        const isActive = task.dateRange.some((one) => one >= today)
        const { area, hpArea, taskInstruct } = telling.get(task.scheduleId)!
        const reached = { area, hpArea, units: taskInstruct.deviceNids.length }
        rows.set(task.scheduleId, { ...task, ...reached, isActive, runs })
      }
  return [...rows.values()].sort((a, b) => Number(b.isActive) - Number(a.isActive))
}

/** A new schedule, with the first day on which it runs: a list that waits below turns to that day. */
export const scheduleMade = appEvent<string>()

/** The schedules of the current project, by the days on which they run. */
export function useSchedules(kind: ScheduleKind, savings: boolean) {
  const span = ref<Span>('day')
  /** undefined: today, also after midnight */
  const chosen = ref<string>()
  const date = computed(() => chosen.value ?? dateText('day'))
  /** the days that were asked for: all months that were looked at */
  const wanted = ref({ start: '', end: '' })

  /**
   * Adds the month of the date and those beside it, to which a swipe leads. False if they were all asked for already.
   */
  function widen() {
    const start = spanOf('week', addMonths(date.value, -1)).start
    const end = spanOf('week', addDays(addMonths(date.value, 2), -1)).end
    const { start: first, end: last } = wanted.value
    if (first && first <= start && last >= end) return false
    // a month far from the others is loaded alone, without all that is between
    const near = first && start <= last && first <= end
    wanted.value = near ? { start: first < start ? first : start, end: last > end ? last : end } : { start, end }
    return true
  }

  /** The answer may lack days without a schedule: `start` and `end` tell which days were asked for. */
  const { data, failed, run } = useLoad(async () => {
    widen()
    const { start, end } = span.value === 'year' ? spanOf('year', date.value) : wanted.value
    const projectId = session.project.value?.id ?? ''
    const answer = await kind.calls.period({ start, end, projectId, ...(savings && { isIntelligence: true }) })
    return { data: { start, end, days: answer.data ?? [] } }
  })
  void run()
  function pick(day: string) {
    chosen.value = day === dateText('day') ? undefined : day
    if (span.value === 'year' || widen()) void run()
  }
  scheduleMade.on(pick)

  const days = computed((): readonly CalendarDay[] => data.value?.days ?? [])
  const period = computed(() => spanOf(span.value, date.value))
  const away = (day: string) => Math.abs(Date.parse(day) - Date.parse(date.value))
  return {
    span,
    date,
    days,
    failed,
    load: run,
    rows: computed(() => rowsOf(days.value, period.value)),
    /** the days of the current period are loaded */
    known: computed(
      () => !!data.value && data.value.start <= period.value.start && period.value.start <= data.value.end,
    ),
    pick,
    /** the closest day with such schedules, as far as it is loaded */
    nearest: (has: Tab['has'] = () => true) =>
      days.value
        .toSorted((a, b) => away(a.day) - away(b.day))
        .find((one) => rowsOf([one], { start: one.day, end: one.day }).some(has))?.day,
    turn(to: Span) {
      if (to === span.value) return
      const leaves = span.value === 'year'
      span.value = to
      if (leaves) chosen.value = undefined
      if (widen() || leaves || to === 'year') void run()
    },
    /** Shows a change to a schedule at once, before the list is loaded again. */
    note(id: string, status: Standing) {
      if (!data.value) return
      const tasks = (all: readonly CalendarTask[]) =>
        all.flatMap((one) => (one.scheduleId !== id ? one : status === 'GONE' ? [] : { ...one, status }))
      data.value = { ...data.value, days: days.value.map((day) => ({ ...day, tasks: tasks(day.tasks) })) }
    },
  }
}
