import { computed, ref, shallowRef } from 'vue'
import dayjs from 'dayjs'
import type { CalendarDay } from '@/api/calls/schedules'
import { dateText } from '@/components/DateWheels'
import { t, type TextKey } from '@/locale'
import { session } from '@/store/session'
import { listed } from '@/utils/words'
import { schedulesChanged, type Line, type ScheduleKind, type ScheduleRow, type Tab } from '../kind'
import { repeatText } from '../rule/rule'
import { whenText } from '../rule/terms'

export type Span = 'day' | 'month' | 'year'

/** By whether they will run again. */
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
    text: named(excludeDate?.split(',')),
  }),
}
export const usualLines = (row: ScheduleRow) => [lines.area(row.area), lines.repeat(row), lines.excluded(row)]
export const validity = (row: ScheduleRow) => whenText({ ...row, startDate: row.startTime, endDate: row.endTime })

/** The first and the last day of what a date stands for. */
export const spanOf = (span: Span, date: string) => ({
  start: dayjs(date).startOf(span).format('YYYY-MM-DD'),
  end: dayjs(date).endOf(span).format('YYYY-MM-DD'),
})

/** Each schedule that runs within these days once, those that will run again first. */
export function rowsOf(
  days: readonly CalendarDay[],
  { start, end }: { start: string; end: string },
  now = dateText('minute'),
): ScheduleRow[] {
  const rows = new Map<string, ScheduleRow>()
  for (const { day, tasks } of days)
    if (day >= start && day <= end)
      for (const task of tasks) {
        if (rows.has(task.scheduleId)) continue
        // on its last day a schedule is over with its last command
        const all = tasks.filter(({ scheduleId }) => scheduleId === task.scheduleId)
        const on = all.filter(({ taskStatus }) => taskStatus !== 'DISABLE')
        const last = (on.length ? on : all)
          .map(({ runTime }) => runTime)
          .sort()
          .at(-1)
        const isActive = task.dateRange.some((one) => `${one} ${last}` > now)
        rows.set(task.scheduleId, { ...task, isActive, commandsOff: !on.length })
      }
  return [...rows.values()].sort((a, b) => Number(b.isActive) - Number(a.isActive))
}

/** The schedules of the current project, by the days on which they run. */
export function useSchedules(kind: ScheduleKind, savings: boolean) {
  const span = ref<Span>('day')
  const date = ref(dateText('day'))
  const days = shallowRef<readonly CalendarDay[]>([])
  const failed = ref(false)
  /** what the days were asked for; those without a schedule may be missing among them */
  const told = ref({ start: '', end: '' })
  /** all months that were looked at */
  const wanted = ref({ start: '', end: '' })
  let latest = 0

  async function load() {
    const mine = ++latest
    const projectId = session.project.value?.id ?? ''
    const { start, end } = span.value === 'year' ? spanOf('year', date.value) : wanted.value
    failed.value = false
    try {
      const { data } = await kind.calls.period({ start, end, projectId, ...(savings && { isIntelligence: true }) })
      if (mine !== latest) return
      days.value = data ?? []
      told.value = { start, end }
    } catch {
      if (mine === latest) failed.value = true
    }
  }

  /** the month of the date, and those beside it, into which a swipe leads */
  function reach() {
    const start = dayjs(date.value).subtract(1, 'month').startOf('month').startOf('week').format('YYYY-MM-DD')
    const end = dayjs(date.value).add(1, 'month').endOf('month').endOf('week').format('YYYY-MM-DD')
    const { start: first, end: last } = wanted.value
    if (first && first <= start && last >= end) return false
    // what lies far away is asked for alone
    const near = first && dayjs(start).diff(last, 'day') < 1 && dayjs(first).diff(end, 'day') < 1
    wanted.value = near ? { start: first < start ? first : start, end: last > end ? last : end } : { start, end }
    return true
  }
  reach()
  void load()
  schedulesChanged.on(() => void load())

  const period = computed(() => spanOf(span.value, date.value))
  return {
    span,
    date,
    days,
    failed,
    load,
    rows: computed(() => rowsOf(days.value, period.value)),
    /** the days in question have been answered */
    known: computed(() => told.value.start <= period.value.start && period.value.start <= told.value.end),
    pick(day: string) {
      date.value = day
      if (span.value === 'year' || reach()) void load()
    },
    turn(to: Span) {
      if (to === span.value) return
      const leaves = span.value === 'year'
      span.value = to
      if (leaves) date.value = dateText('day')
      reach()
      if (leaves || to === 'year') void load()
    },
  }
}
