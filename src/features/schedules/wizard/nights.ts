/*
 * Finds out how long units would stay on under a schedule and has the user confirm it.
 * sureOfNights groups commands by type, has longRun judge each group, and told puts each run found
 * into a sentence. With no run it gives true without asking.
 */
import dayjs from 'dayjs'
import type { ControlItem } from '@/api/calls/control'
import { t } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { zoned } from '@/utils/time'
import { switchesOn, valueOf } from '../commands/words'
import { dayName } from '../rule/rule'
import { longRun, type LongRun } from '../rule/runDays'

/** "Fri 2027-01-01 22:00" */
const moment = (time: string) => `${dayName(dayjs(time).day())} ${zoned(time)}`

function told({ on, off, holidays }: LongRun): string {
  // Without a space there is no date, only a time of day, so this comes before moment, which needs
  // a date for the weekday.
  if (!on.includes(' ')) return t('schedule.onOverHolidays', { on: zoned(on), off: zoned(off) })
  if (!off) return t('schedule.onForGood', { on: moment(on) })
  const until = t('schedule.onUntil', { on: moment(on), off: moment(off) })
  return holidays ? `${until}\n${t('schedule.orLonger')}` : until
}

/** Asks before a schedule that switches on and off is to leave units on for more than a day, or for good. */
export async function sureOfNights(
  times: Parameters<typeof longRun>[0],
  commands: readonly { type: string; status?: string; runTime: string; items: readonly ControlItem[] }[],
  yes: string,
): Promise<boolean> {
  const types = new Map<string, { runTime: string; on: boolean }[]>()
  // Commands that are disabled or leave onOff alone do not count.
  for (const { type, status, runTime, items } of commands)
    if (status !== 'DISABLE' && valueOf(items, 'onOff') !== undefined)
      types.set(type, [...(types.get(type) ?? []), { runTime, on: switchesOn(items) }])
  const runs = await Promise.all(Array.from(types.values(), (own) => longRun(times, own)))
  // A set, so types with the same run share one line.
  const lines = new Set(runs.flatMap((run) => (run ? told(run) : [])))
  if (!lines.size) return true
  const answer = await dialogs.confirm({
    title: t('schedule.staysOn'),
    content: [...lines, t('schedule.forNights')].join('\n\n'),
    confirmText: yes,
    cancelText: t('common.back'),
  })
  return answer === 'confirm'
}
