import type { ActionItem, ControlItem } from '../../src/api/calls/control'
import type { TaskStatus, TaskUnit } from '../../src/api/calls/tasks'
import { asOf, chance, localText, now } from '../core/clock'
import { sites } from '../projects'
import { has, type Family, type Labelled, type Words, type Building, type Unit } from '../model/machines'
import { buildingOf, change, knownBuildings } from './units'

type Due = (building: Building, time: number) => void
const dues: Due[] = []
/** Registers work that is done in a building whenever its clock is brought up to date. */
export const whenDue = (due: Due) => dues.push(due)

/** What somebody commanded, or had commanded. */
export type TaskKind = 'one unit' | 'many units' | 'schedule' | 'shortcut'

interface Try {
  endsAt: number
  outcome: 'SUCCESS' | 'FAIL'
  /** in both languages */
  reason?: Words
  done: boolean
}
export interface Step extends Try {
  unit: Unit
  /** a failed one can be sent once more */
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
  /** what it belongs to: a schedule or a shortcut */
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
  for (const due of dues) due(building, now()) // what ran before stands first
  return log
}
/** An id tells the project and the place in its log. */
const IDS = 1_000_000

const OFFLINE: Words = ['设备离线', '设备离线'] // the app knows this text as a code
const SILENT: Words = ['The unit did not answer in time', '设备未及时响应']

const HOUR = 3_600_000
/** when a unit last missed a command */
const missed = new WeakMap<Unit, number>()
/** Some units miss a command now and then. They hear it when it is given again. */
function misses(unit: Unit, at: number): boolean {
  if (!unit.nid.endsWith('13') || at - (missed.get(unit) ?? -Infinity) < HOUR) return false
  missed.set(unit, at)
  return true
}

/** What will come of a command. */
function attempt(unit: Unit, controls: readonly ControlItem[], at: number, seed: string | number): Try {
  const reason = unit.offline
    ? OFFLINE
    : (unit.family.held?.(unit, controls) ?? (misses(unit, at) ? SILENT : undefined))
  return {
    endsAt: at + (unit.family.answersIn ?? 1000) + chance(unit.nid, seed) * 2000,
    outcome: reason ? 'FAIL' : 'SUCCESS',
    reason,
    done: false,
  }
}

/** Gives a command to units of one project. It takes them a moment, and not every one obeys. */
export function command({
  kind,
  units,
  controls,
  of,
  at = now(),
}: Pick<Task, 'kind' | 'controls' | 'of'> & { units: readonly Unit[]; at?: number }): Task {
  const { siteId, family } = units[0]!
  const { tasks, waiting } = logOf(siteId)
  const number = tasks.length + 1
  const task: Task = {
    id: String(Number(siteId) * IDS + number),
    siteId,
    kind,
    family,
    at,
    controls,
    of,
    steps: units.flatMap((unit) => {
      const own = attempt(unit, controls, at, number)
      // whoever follows it does so once it obeys
      const followed = (one: Unit) => (own.reason ? own : { ...attempt(one, controls, at, number), endsAt: own.endsAt })
      const others = unit.family.followers?.(unit) ?? []
      return [{ unit, ...own }, ...others.map((one) => ({ unit: one, ...followed(one) }))]
    }),
  }
  tasks.push(task)
  waiting.add(task)
  return task
}

const lastTry = (step: Step): Try => step.again ?? step

/** The units that can be told once more: each that failed, for an hour. */
export const retryable = ({ at, steps }: Task): Step[] =>
  now() - at < HOUR ? steps.filter(({ done, outcome, again }) => done && outcome === 'FAIL' && !again) : []

export function retry(task: Task, steps: readonly Step[]) {
  for (const step of steps) step.again = attempt(step.unit, task.controls, now(), task.id)
  logOf(task.siteId).waiting.add(taskOf(task.id)!) // the caller may see only a part of it
}

/** What a unit was told and did, the oldest first. */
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
/** after a longer leap of the clock only the last days are caught up with */
export const MOST = 60 * 86_400_000
/** everything up to here has happened */
let settled = 0

/** Carries out whatever is due by now. Called before every answer, so nothing has to run by itself. */
export function settle() {
  const time = now()
  for (const building of knownBuildings()) {
    // after a leap of the clock things happen one after another, as if somebody had looked all the time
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
/** Puts into the log what was over before anybody looked. */
export function remember(task: Task) {
  for (const step of task.steps) step.done = true
  logOf(task.siteId).waiting.delete(task)
}

export const taskOf = (id: string): Task | undefined => {
  const siteId = String(Math.floor(Number(id) / IDS))
  return sites.has(siteId) ? logOf(siteId).tasks[(Number(id) % IDS) - 1] : undefined
}
/** The newest first. What fell due while nobody looked is logged late, but stands where it ran. */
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
  done ? reason?.[language === 'cn' ? 1 : 0] : undefined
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
    .map(([name, { labels, more, sets }]) => ({
      name,
      ...more,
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
    // a unit that answers to neither on nor off could not be reached any more
    if (String(value) === '1' && controls.some((one) => one.name === ability.ousts && String(one.value) === '1'))
      return `${name} and ${ability.ousts} cannot both be on`
    const { limit, relateCtrl = [] } = ability.more ?? {}
    const ranges = limit ? [limit] : relateCtrl.flatMap((relation) => rangesOf(relation, controls))
    const inside = ({ min, max }: Limit) => Number(value) >= Number(min) && Number(value) <= Number(max)
    if (ranges.length && !ranges.some(inside)) return `${name} cannot be ${value}`
  }
  return undefined
}
