import type { CalendarDay, CalendarTask } from '@/api/calls/schedules'

/** A bar of a month calendar on one day: a schedule, with its name where the bar begins. */
export interface Bar {
  task: CalendarTask
  begins: boolean
}
/** The bars of a day, one below the other; undefined where a lane is empty. */
export type Lanes = readonly (Bar | undefined)[]

const LANES = 3

/** One entry for each schedule, the earliest first. */
export function earliest(tasks: readonly CalendarTask[]): CalendarTask[] {
  const first = new Map<string, CalendarTask>()
  for (const task of tasks) if (!first.has(task.scheduleId)) first.set(task.scheduleId, task)
  return [...first.values()].sort((a, b) => a.runTime.localeCompare(b.runTime))
}

/** A schedule keeps its lane from day to day; new ones take what is free, and those left over are not drawn. */
export function lanesOf(days: readonly CalendarDay[]): ReadonlyMap<string, Lanes> {
  const all = new Map<string, Lanes>()
  let before: Lanes = []
  for (const { day, tasks } of days) {
    const left = new Map(earliest(tasks).map((task) => [task.scheduleId, task]))
    const lanes = Array.from({ length: LANES }, (_, i): Bar | undefined => {
      const task = left.get(before[i]?.task.scheduleId ?? '')
      if (task) left.delete(task.scheduleId)
      return task && { task, begins: false }
    })
    for (const task of left.values()) {
      const free = lanes.indexOf(undefined)
      if (free >= 0) lanes[free] = { task, begins: true }
    }
    all.set(day, lanes)
    before = lanes
  }
  return all
}
