import type { ScheduleConflict } from '@/api/calls/schedules'
import { session } from '@/store/session'
import type { ScheduleKind, Unit } from '../kind'
import { formOf, newKey, type Draft, type DraftCommand } from '../wizard/draft'
import type { Schedule } from '../wizard/editing'
import { question } from '../wizard/question'
import type { Timed } from './CommandPage.vue'

/** A command that is composed on a page of its own, which answers with two if it switches on and later off again. */
const composed = question<{ draft: Draft; units: readonly Unit[]; type: string; index?: number }, readonly Timed[]>(
  'schedule_command',
)

const made = (type: string, { runTime, orderName = '', propertyList: items }: Timed): DraftCommand => ({
  key: newKey(),
  status: 'ENABLE',
  type,
  runTime,
  orderName,
  items,
})

/** For the page of the schedule: asks for a command, or for a change of the one at `index`. */
export function useComposing({ draft, units, change }: Pick<Schedule, 'draft' | 'units' | 'change'>) {
  let asked: { type: string; index?: number } = { type: '' }
  const ask = composed.useAsk((given) => {
    const { type, index } = asked
    const commands = [...draft.value.commands]
    const old = index === undefined ? undefined : commands[index]
    const status = old?.status ?? 'ENABLE'
    // the first takes the place of the one that was changed, and is still that one for whoever changes it elsewhere
    const now = given.map((one, i): DraftCommand => {
      const command = { ...made(type, one), status }
      return i || !old ? command : { ...old, ...command, key: old.key }
    })
    commands.splice(index ?? commands.length, old ? 1 : 0, ...now)
    change({ commands })
  })
  return (type: string, index?: number) => {
    asked = { type, index }
    ask({ draft: draft.value, units: units.of(type), type, index })
  }
}

/** For the page that composes it: what it was asked for; nothing if it was opened by its address. */
export function askedCommand({ calls }: ScheduleKind) {
  const { ask, answer } = composed.take() ?? {}
  if (!ask || !answer) return undefined
  const { draft, units, type, index } = ask
  const old = index === undefined ? undefined : draft.commands[index]
  const about = { projectId: session.project.value?.id ?? '', deviceType: type }
  return {
    type,
    units,
    answer,
    props: {
      command: old && { ...old, propertyList: [...old.items] },
      taken: draft.commands.filter((one) => one !== old).map(({ runTime }) => runTime),
      async conflictsOf(timed: readonly Timed[]): Promise<readonly ScheduleConflict[]> {
        const commands = timed.map((one) => made(type, one))
        return (await calls.conflicts(formOf({ ...draft, commands }, about, () => units))).data ?? []
      },
    },
  }
}
