import type { ActionItem, ControlItem } from '../../src/api/calls/control'
import type { TaskStatus, TaskUnit } from '../../src/api/calls/tasks'
import { asOf, chance, localText, now } from '../core/clock'
import { sites } from '../projects'
import { has, knows, type Family, type Building, type Labelled, type Refusal, type Unit } from '../model/machines'
import { buildingOf, change, knownBuildings } from './units'

type Due = (building: Building, time: number) => void
const dues: Due[] = []
/** Registers work that falls due with time. It is called for every building before each answer, see `settle`. */
export const whenDue = (due: Due) => dues.push(due)

/** What a task was: a command to one unit or to many, or a run of a schedule or a shortcut. */
export type TaskKind = 'one unit' | 'many units' | 'schedule' | 'shortcut'

interface Try {
  endsAt: number
  outcome: 'SUCCESS' | 'FAIL'
  /** why it failed, or which lock it kept to */
  reason?: Refusal
  done: boolean
}
export interface Step extends Try {
  unit: Unit
  /** the second try, once somebody has sent a failed command again */
  again?: Try
}
export interface Task {
  id: string
  siteId: string
  kind: TaskKind
  family: Family
  at: number
  controls: readonly ControlItem[]
  steps: Step[]
  /** name of the schedule or shortcut that it ran for */
  of?: string
  /** of a schedule: its days and the command's time */
  period?: { startTime: string; endTime: string; prjScheduleTime: string }
  /** 4: the schedule belongs to a controller in the building */
  origin?: number
}

interface Log {
  /** the oldest first */
  tasks: Task[]
  waiting: Set<Task>
}
const logs = new WeakMap<Building, Log>()
function logOf(siteId: string): Log {
  const building = buildingOf(sites.get(siteId)!)
  const known = logs.get(building)
  if (known) return known
  const log: Log = { tasks: [], waiting: new Set() }
  logs.set(building, log)
  for (const due of dues) due(building, now()) // past runs of schedules come into the log before the first new command
  return log
}
/** The id of a task is the id of its project times this, plus its place in the log. */
const IDS = 1_000_000

// the app knows an offline unit by this text, in any language
const OFFLINE: Refusal = { because: 'state', words: ['设备离线', '设备离线'] }
const SILENT: Refusal = { because: 'state', words: ['The unit did not answer in time', '设备未及时响应'] }

const LACKING: Refusal = { because: 'type', words: ['The unit has no such function', '设备不支持该功能'] }

const HOUR = 3_600_000
/** when a unit last missed a command */
const missed = new WeakMap<Unit, number>()
/** Units whose id ends in 13 miss a command at most once an hour, so the next one reaches them. */
function misses(unit: Unit, at: number): boolean {
  if (!unit.nid.endsWith('13') || at - (missed.get(unit) ?? -Infinity) < HOUR) return false
  missed.set(unit, at)
  return true
}

/** Decides beforehand when a command will end, and how. A unit does what it can of it. */
function attempt(
  unit: Unit,
  { controls, kind }: Pick<Task, 'controls' | 'kind'>,
  at: number,
  seed: string | number,
): Try {
  const known = controls.filter(({ name }) => knows(unit, name))
  const held = unit.family.held?.(unit, known)
  const kept = kind === 'schedule' && held?.yields ? held : undefined
  const fault = unit.offline
    ? OFFLINE
    : ((kept ? undefined : held) ?? (misses(unit, at) ? SILENT : known.length ? undefined : LACKING))
  return {
    endsAt: at + (unit.family.answersIn ?? 1000) + chance(unit.nid, seed) * 2000,
    outcome: fault ? 'FAIL' : 'SUCCESS',
    reason: fault ?? kept,
    done: false,
  }
}

/** Gives a command to units of one project. It takes them a moment, and not every one obeys. */
export function command({
  units,
  at = now(),
  ...given
}: Pick<Task, 'kind' | 'controls' | 'of' | 'period' | 'origin'> & { units: readonly Unit[]; at?: number }): Task {
  const { siteId, family } = units[0]!
  const { tasks, waiting } = logOf(siteId)
  const number = tasks.length + 1
  const task: Task = {
    id: String(Number(siteId) * IDS + number),
    siteId,
    family,
    at,
    ...given,
    steps: units.flatMap((unit) => {
      const own = attempt(unit, given, at, number)
      // a follower obeys at the same time as its leader, and fails with it
      const followed = (one: Unit) =>
        own.outcome === 'FAIL' ? own : { ...attempt(one, given, at, number), endsAt: own.endsAt }
      const others = unit.family.followers?.(unit) ?? []
      return [{ unit, ...own }, ...others.map((one) => ({ unit: one, ...followed(one) }))]
    }),
  }
  tasks.push(task)
  waiting.add(task)
  return task
}

const lastTry = (step: Step): Try => step.again ?? step

/** The steps that can be sent once more: each that failed, for an hour. */
export const retryable = ({ at, steps }: Task): Step[] =>
  now() - at < HOUR ? steps.filter(({ done, outcome, again }) => done && outcome === 'FAIL' && !again) : []

export function retry(task: Task, steps: readonly Step[]) {
  for (const step of steps) step.again = attempt(step.unit, task, now(), task.id)
  // the given task may be a copy with only those units that the caller reaches
  logOf(task.siteId).waiting.add(taskOf(task.id)!)
}

/** The commands that a unit has obeyed, the oldest first. */
export const carriedOut = (unit: Unit) =>
  logOf(unit.siteId).tasks.flatMap(({ steps, controls }) => {
    const step = steps.find((one) => one.unit === unit)
    const last = step && lastTry(step)
    return last?.done && last.outcome === 'SUCCESS' ? [{ at: last.endsAt, controls }] : []
  })

/** The command that a unit is carrying out at this moment. */
export function underway(unit: Unit): Task | undefined {
  const waiting = logs.get(buildingOf(sites.get(unit.siteId)!))?.waiting ?? []
  const obeying = (step: Step) => step.unit === unit && !lastTry(step).done && lastTry(step).outcome === 'SUCCESS'
  return [...waiting].find(({ steps }) => steps.some(obeying))
}

const STEP = 1_800_000
/** ms: after a longer leap of the clock only what fell due in this last time is done */
export const MOST = 60 * 86_400_000
/** everything up to here has happened */
let settled = 0

/** Carries out whatever is due by now. Called before every answer, so nothing has to run by itself. */
export function settle() {
  const time = now()
  for (const building of knownBuildings()) {
    // a leap of the clock is worked through in steps, so that it leaves the same building as a watched day
    const from = Math.max(settled, building.since, time - MOST)
    for (let at = (Math.floor(from / STEP) + 1) * STEP; at < time; at += STEP) asOf(at, () => carryOut(building, at))
    carryOut(building, time)
  }
  settled = time
}
function carryOut(building: Building, time: number) {
  for (const due of dues) due(building, time)
  const waiting = logs.get(building)?.waiting ?? new Set()
  for (const task of waiting) {
    for (const step of task.steps) {
      const last = lastTry(step)
      if (last.done || last.endsAt > time) continue
      last.done = true
      step.outcome = last.outcome
      step.reason = last.reason
      if (last.outcome === 'SUCCESS') change(step.unit, task.controls, last.endsAt)
    }
    if (task.steps.every((step) => lastTry(step).done)) waiting.delete(task)
  }
}
/** Marks a task of the past as done, without changing its units now. */
export function markDone(task: Task) {
  for (const step of task.steps) step.done = true
  logOf(task.siteId).waiting.delete(task)
}

export const taskOf = (id: string): Task | undefined => {
  const siteId = String(Math.floor(Number(id) / IDS))
  return sites.has(siteId) ? logOf(siteId).tasks[(Number(id) % IDS) - 1] : undefined
}
/** The newest first by the time of running: a schedule's run may be logged after newer commands. */
export const tasksOf = (siteId: string) =>
  logOf(siteId)
    .tasks.toReversed()
    .sort((a, b) => b.at - a.at)

export function statusOfTask({ steps }: Task): TaskStatus {
  if (steps.some(({ done }) => !done)) return 1
  const good = steps.filter(({ outcome }) => outcome === 'SUCCESS').length
  return good === steps.length ? 3 : good ? 2 : 4
}

export const reasonOf = ({ done, reason }: Step, language: 'en' | 'cn') =>
  done ? reason?.words[language === 'cn' ? 1 : 0] : undefined
export const stepStatus = ({ done, outcome }: Step): TaskUnit['status'] => (done ? outcome : 'PROCESSING')
export const timeText = (task: Task) => localText(task.at, sites.get(task.siteId)?.zone ?? 0)

const enums = (labels: Labelled, language: 'en' | 'cn', type?: string): ActionItem['propertyEnums'] =>
  labels
    .filter(([, , , only]) => !type || !only || only.includes(type))
    .map(([val, en, cn]) => ({ val, key: en.toLowerCase(), desc: { en, cn, i18n: language === 'cn' ? cn : en } }))

/** What a unit can be told, with its present values; without a unit what can be told to any of its sort or type. */
export const abilities = (
  language: 'en' | 'cn',
  family: Family,
  unit?: Unit,
  type: string | undefined = unit?.type.code,
): ActionItem[] =>
  Object.entries(family.abilities)
    .filter(([, ability]) => !type || has(ability, type))
    .map(([name, { labels, more, sets, now: held }]) => ({
      name,
      ...more,
      ...(unit && held?.(unit.settings)),
      value: unit?.settings[sets ?? name] ?? more?.value,
      propertyEnums: labels && enums(labels, language, type),
    }))

type Relation = NonNullable<ActionItem['relateCtrl']>[number]
type Limit = NonNullable<ActionItem['limit']>
/** The limits that hold for the value of the command `fromCtrlName`; all of them, if that command is not given. */
const rangesOf = ({ fromCtrlName, value }: Relation, controls: readonly ControlItem[]): Limit[] => {
  const master = controls.find(({ name }) => name === fromCtrlName)
  return value.flatMap(({ masterValue, limit }) =>
    limit && (!master || masterValue === String(master.value)) ? limit : [],
  )
}

/** Why a command cannot be given, or nothing. */
export function wrong(controls: readonly ControlItem[], { abilities: known }: Family): string | undefined {
  if (!Array.isArray(controls) || !controls.length) return 'There is no command'
  if (new Set(controls.map(({ name }) => name)).size < controls.length) return 'One command is given twice'
  for (const { name, value } of controls) {
    const ability = Object.hasOwn(known, name) ? known[name]! : undefined
    if (!ability || ability.readOnly) return `Unknown command: ${name}`
    if (ability.labels && !ability.labels.some(([val]) => val === String(value))) return `${name} cannot be ${value}`
    // a unit with both locks on could never be switched again
    if (String(value) === '1' && controls.some((one) => one.name === ability.ousts && String(one.value) === '1'))
      return `${name} and ${ability.ousts} cannot both be on`
    const { limit, relateCtrl = [] } = ability.more ?? {}
    const ranges = limit ? [limit] : relateCtrl.flatMap((relation) => rangesOf(relation, controls))
    const inside = ({ min, max }: Limit) => Number(value) >= Number(min) && Number(value) <= Number(max)
    if (ranges.length && !ranges.some(inside)) return `${name} cannot be ${value}`
  }
  return undefined
}
