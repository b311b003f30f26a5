import type { ControlItem } from '@/api/calls/control'
import { api, CallError, quietly } from '@/api/client'
import type { Route } from '@/config/pages'
import { telling } from '@/store/units'
import { t, type TextKey } from '@/locale'
import { dialogs } from '@/shell/dialogs'
import { toast } from '@/shell/notices'
import { open } from '@/shell/stack'
import { session } from '@/store/session'
import type { CommandEditor } from './editor'
import { sendAndFollow, type Command } from './follow'
import type { Section } from './spec'

/** The cloud's calls for commands; some kinds have their own. */
export interface ControlCalls {
  one: typeof api.deviceControl
  many: typeof api.batchDeviceControl
  record: typeof api.getActionTaskRecord
  conflicts: typeof api.postSingleControlLockConflictCheck
}
export const indoorControl: ControlCalls = {
  one: api.deviceControl,
  many: api.batchDeviceControl,
  record: api.getActionTaskRecord,
  conflicts: api.postSingleControlLockConflictCheck,
}

/** The question before many units are switched on, or off. */
interface Question {
  ask: TextKey
  /** how many are not so yet, and will be */
  turns: TextKey
  /** all are so already */
  already: TextKey
}
const QUESTIONS: Record<'on' | 'off', Question> = {
  on: { ask: 'page.device.edit.isOpen', turns: 'page.device.edit.takeCareTipOff', already: 'control.onAlready' },
  off: { ask: 'page.device.edit.isClose', turns: 'page.device.edit.takeCareTipOn', already: 'control.offAlready' },
}

/** How units of a kind are switched on and off. */
export interface Power<U> {
  deviceType: string
  calls?: ControlCalls
  /** the command's name */
  name: string
  isOn(unit: U): boolean
  /** where not the listed units themselves are switched, but something in them */
  questions?: typeof QUESTIONS
  /** why it cannot be switched now, where that is known before it is sent */
  held?(unit: U): TextKey | undefined
  /** it counts as on, and only waits: a tap starts it, and "off" keeps it from starting by itself */
  waits?(unit: U): boolean
  /** it has not finished starting or stopping */
  turns?(unit: U): boolean
  /** the names of machines that do what this one is told */
  followers?(unit: U): readonly string[]
}

interface Told {
  /** the cloud's word for what is commanded: "indoor", "elevator" … */
  deviceType: string
  controls: ControlItem[]
  calls?: ControlCalls
  /** the id that commands use for the unit, if it is not the `nid` */
  sysId?: string
}

const projectId = () => session.project.value?.id ?? ''

/**
 * Commands one unit and says what became of it. With `checked` the cloud is asked first whether a lock prevents it.
 * `sending` is called right before that, `taken` once the cloud has accepted the command, `done` once the unit has
 * obeyed; `tell` says the outcome in place of the toast.
 */
export const commandUnit = (
  nid: string,
  { deviceType, controls, calls = indoorControl, sysId = nid }: Told,
  {
    checked = false,
    sending,
    taken,
    ...after
  }: { checked?: boolean; sending?(): void; taken?(recordId: string): void } & Pick<Command, 'done' | 'tell'> = {},
) =>
  sendAndFollow({
    key: nid,
    async check() {
      if (!checked) return true
      const { data } = await calls.conflicts({ nid, controls })
      if (data?.isConflict) toast(data.conflictDesc || t('page.device.instructFail'))
      return !data?.isConflict
    },
    async send() {
      sending?.()
      const { data } = await calls.one({ controls, deviceType, nid: sysId, projectId: projectId() })
      if (data) taken?.(data)
      return data
    },
    read: async (recordId, options) => (await calls.record({ recordId }, options)).data,
    ...after,
  })

/** ms after which a command is sent without having looked */
export const LOOK_LIMIT = 5000
/**
 * Looks at the units once more before they are commanded, and gives the commands as they were on the screen at the tap.
 * Nothing if these do not apply any more, since somebody has switched the units off meanwhile, chosen another mode or
 * the like. The user is told. What has to go with every command goes by the units as they are now.
 */
export async function commandsNow(editor: CommandEditor, section: Section, reload?: () => Promise<void>) {
  const wanted = editor.output(section)
  if (reload) await quietly(reload, LOOK_LIMIT)
  await quietly(() => editor.load(true), LOOK_LIMIT)
  const now = editor.output(section)
  const stands = ({ name, value }: ControlItem) =>
    now.some((one) => one.name === name) || editor.has(name) === String(value)
  const renewed = editor.renewed()
  const besides = now.filter(({ name }) => renewed.includes(name) && !wanted.some((one) => one.name === name))
  if (wanted.every(stands)) return [...wanted, ...besides]
  return void toast(t('control.changedMeanwhile'))
}

/** Commands exactly the units named, and gives the id of the task that tells what becomes of each. */
export async function commandUnits(
  units: readonly { nid: string; sysId?: string }[],
  { deviceType, controls, calls = indoorControl }: Told,
) {
  const ask = {
    controls,
    nidList: units.map(({ nid, sysId }) => sysId ?? nid),
    projectId: projectId(),
    deviceType,
    repeatCheck: false,
    isAll: 0 as const,
  }
  const nids = units.map(({ nid }) => nid)
  return (await telling(calls.many(ask), nids)).data
}

/**
 * To be called when `commandUnits` has failed. Says whether the units may have been commanded all the same: then it
 * offers the log, which knows.
 */
export function mayHaveArrived(error: unknown, log: Route = 'pages/reports/report-list/index'): boolean {
  if (!(error instanceof CallError)) throw error
  if (error.answer) return false // the client has said why it was refused
  void dialogs
    .confirm({
      title: t('common.prompt'),
      content: t('control.seeLog'),
      cancelText: t('page.device.detail.close'),
      confirmText: t('page.home.report'),
    })
    .then((answer) => answer === 'confirm' && open(log, { type: 0 }))
  return true
}

/** Names the units of a command: the first ones and, if there are more, how many in all. */
export function namesOf(units: readonly { nid: string; name?: string }[], first = 4): string {
  const some = units.slice(0, first).map(({ name, nid }) => name || nid)
  const names = some.join(t('page.device.detail.separator'))
  if (units.length <= first) return names
  return `${names}… ${t('page.heatpump.device.showControlDetailTotal', { n: units.length })}`
}

/** Names the units of a command for the question about it. The first `away` of them, which are out of sight, come first. */
export function named(units: readonly { nid: string; name?: string }[], away = 0): string[] {
  if (!away) return [namesOf(units)]
  const here = units.slice(away)
  return [
    `${t('control.away', { n: away })}\n${namesOf(units.slice(0, away), 12)}`,
    ...(here.length ? [`${t('control.here')}\n${namesOf(here)}`] : []),
  ]
}

/** Asks whether so many units shall be switched on or off. */
export const questionOf = <U>(on: boolean, { questions = QUESTIONS }: Power<U>, n: number) =>
  t(questions[on ? 'on' : 'off'].ask, { n })

/** How many units a command will switch on or off, in words, and which of them a lock keeps as they are. */
export function switched<U extends { nid: string; name?: string }>(
  units: readonly U[],
  on: boolean,
  { isOn, held, questions = QUESTIONS }: Power<U>,
): string[] {
  const { turns, already } = questions[on ? 'on' : 'off']
  const others = units.filter((unit) => isOn(unit) !== on)
  const locked = others.filter((unit) => held?.(unit))
  if (!others.length) return [t(already, { n: units.length })]
  const n = others.length - locked.length
  return [
    ...(n ? [t(turns, { n })] : []),
    ...(locked.length
      ? [t(on ? 'control.staysOff' : 'control.staysOn', { n: locked.length, names: namesOf(locked) })]
      : []),
  ]
}

/** What a command to these units does besides, in words: to machines that follow them, and to those that wait. */
export function besides<U>(units: readonly U[], on: boolean | undefined, { waits, followers }: Power<U>): string[] {
  const waiting = on === undefined ? 0 : units.filter((unit) => waits?.(unit)).length
  const names = units.flatMap((unit) => followers?.(unit) ?? [])
  return [
    ...(waiting ? [t(on ? 'control.startsNow' : 'control.endsStandby', { n: waiting })] : []),
    ...(names.length ? [t('control.followers', { names: namesOf(names.map((name) => ({ nid: name }))) })] : []),
  ]
}

/** Says what became of a command to many units, once all of them have answered. */
export const tellOutcome = (taskId: string | undefined) =>
  sendAndFollow({
    key: taskId ?? '',
    send: async () => taskId,
    async read(_, options) {
      const { data } = await api.getActionTaskDetail({ taskId: taskId! }, options)
      return data && { status: taskStates[data.status] }
    },
  })
const taskStates = { 1: 'PROCESSING', 2: 'PARTIAL_FAIL', 3: 'SUCCESS', 4: 'FAIL' } as const
