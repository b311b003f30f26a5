import type { ControlItem } from '@/api/calls/control'
import { agree, merged, mergedChoice, mergedList, type Part, type Three } from '@/api/merge'
import { t } from '@/locale'
import { session } from '@/store/session'
import { getTZLabel } from '@/utils/time'
import { bracketed } from '@/utils/words'
import { orderName, stateText, type ChipOf } from '../commands/words'
import type { ScheduleKind } from '../kind'
import { leftOutText, repeatText, type Period, type Repeat } from '../rule/rule'
import { typeText, whenText } from '../rule/terms'
import type { Draft, DraftCommand } from './draft'

/** The fields of a schedule that are merged when two people change it at the same time. */

interface Terms extends Period, Partial<Repeat> {
  name: string
  status: 'ENABLE' | 'DISABLE'
  scheduleType: string
  excludeDate: string
}
const statusText = ({ status }: { status?: string }) =>
  t(status === 'DISABLE' ? 'page.heatpump.schedule.off' : 'page.heatpump.schedule.on')

export const termParts: readonly Part<Terms>[] = [
  { of: ['name'], label: 'page.schedule.create.scheduleTitle', say: ({ name }) => name },
  { of: ['status'], label: 'page.heatpump.schedule.scheduleStatus', say: statusText },
  { of: ['scheduleType'], label: 'page.schedule.home.scheduleType', say: ({ scheduleType }) => typeText(scheduleType) },
  { of: ['startDate', 'endDate', 'alwaysEnable'], label: 'page.schedule.detail.runTime', say: whenText },
  {
    of: ['repeatMode', 'scheduleRule', 'ignoreHoliday', 'holidaySchedule'],
    label: 'page.schedule.create.repeatCycle',
    say: repeatText,
  },
  {
    of: ['excludeDate'],
    label: 'page.zef.schedule.excludeDate',
    say: ({ excludeDate }) => leftOutText(excludeDate),
  },
]

/** "ON Cool 24℃" */
export function spoken(items: readonly ControlItem[], chipOf: ChipOf): string {
  const chips = items.flatMap((item) => chipOf(item)?.text ?? [])
  // the chip of a fan speed is a bare number, which needs a word here
  const words = chips.map((text) => (/^\d$/.test(text) ? `${t('page.device.detail.windSpeed')} ${text}` : text))
  return [stateText(items), ...words].join(' ')
}

/** "07:30 ON", and that it is switched off */
export const saidOf = ({ runTime, status }: { runTime: string; status?: string }, deed: string) =>
  `${getTZLabel(session.project.value, runTime)} ${deed}` +
  (status === 'DISABLE' ? bracketed(t('page.heatpump.schedule.off')) : '')

/** "Command 18:00 OFF" */
const commandName = ({ runTime, items }: DraftCommand) =>
  [t('page.policy.view.command'), runTime, stateText(items)].filter(Boolean).join(' ')
/** For merging commands, in whichever record they are stored. `say` tells in words what one does. */
export const commandParts = <C extends { runTime: string; status?: string }>(
  time: readonly (keyof C)[],
  deed: readonly (keyof C)[],
  say: (command: C) => string,
): Part<C>[] => [
  { of: time, say: ({ runTime }) => runTime },
  { of: deed, say },
  { of: ['status'], say: statusText },
]
const partsFor = ({ types }: ScheduleKind) =>
  commandParts<DraftCommand>(['type', 'runTime'], ['items'], ({ type, items }) => spoken(items, types[type]!.chipOf))

/** All that is saved of a schedule: besides the draft the units that are ticked in each tree. */
export type Whole = Draft & { ticked: readonly (readonly string[])[] }

export async function mergedWhole(kind: ScheduleKind, drafts: Three<Whole>): Promise<Whole> {
  const { base, mine, now, tell } = drafts
  const lists = { base: base.commands, mine: mine.commands, now: now.commands, tell }
  const commands = await mergedList(partsFor(kind), lists, commandName)
  return {
    ...(await merged(termParts as readonly Part<Whole>[], drafts)),
    commands: commands.map((one) => ({ ...one, orderName: orderName(one.runTime, one.items) })),
    ticked: mine.ticked.map((ticked, i) =>
      mergedChoice(
        { base: base.ticked[i]!, mine: ticked, now: now.ticked[i]!, tell },
        'page.enterprise.details.device',
      ),
    ),
  }
}

const written = (nids: readonly string[] = []) => [...nids].sort().join()
/** Whether a stored schedule says what was sent, to the same units. */
export const isStored = (kind: ScheduleKind, sent: Draft, now: Draft) =>
  agree(termParts as readonly Part<Draft>[], sent, now) &&
  sent.commands.length === now.commands.length &&
  sent.commands.every((one) =>
    now.commands.some((stored) => agree(partsFor(kind), one, stored) && written(one.nids) === written(stored.nids)),
  )
