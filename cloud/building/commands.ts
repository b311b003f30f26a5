import type { ActionItem, ControlItem } from '../../src/api/calls/control'
import type { TaskStatus, TaskUnit } from '../../src/api/calls/tasks'
import { chance, localText, now } from '../core/clock'
import { sites } from '../projects'
import type { Ability, Family, Labelled } from './family'
import { buildingOf, change, knownBuildings, type Building, type Unit } from './units'

type Due = (building: Building, time: number) => void
const dues: Due[] = []
/** Names what else has to happen in a building as time passes. */
export const whenDue = (due: Due) => dues.push(due)

/** 0 many units, 1 a schedule, 2 a shortcut, 3 one unit */
export type TaskKind = 0 | 1 | 2 | 3

interface Step {
  unit: Unit
  endsAt: number
  outcome: 'SUCCESS' | 'FAIL'
  reason?: string
  done: boolean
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

/** Gives a command to units. It takes them a moment, and not every one obeys. */
export function command(
  siteId: string,
  kind: TaskKind,
  units: readonly Unit[],
  controls: readonly ControlItem[],
  of?: string,
  at = now(),
): Task {
  const { tasks, waiting } = logOf(siteId)
  const number = tasks.length + 1
  const task: Task = {
    id: String(Number(siteId) * IDS + number),
    siteId,
    kind,
    family: units[0]!.family,
    at,
    controls,
    of,
    steps: units.map((unit) => ({
      unit,
      endsAt: at + 1000 + chance(unit.nid, number) * 2000,
      outcome: unit.offline || unit.nid.endsWith('13') ? 'FAIL' : 'SUCCESS',
      reason: unit.offline ? '设备离线' : unit.nid.endsWith('13') ? 'The unit did not answer in time' : undefined,
      done: false,
    })),
  }
  tasks.push(task)
  waiting.add(task)
  return task
}

/** Carries out whatever is due by now. Called before every answer, so nothing has to run by itself. */
export function settle() {
  const time = now()
  for (const building of knownBuildings()) {
    for (const due of dues) due(building, time)
    const waiting = logs.get(building)?.waiting ?? []
    for (const task of waiting) {
      for (const step of task.steps)
        if (!step.done && step.endsAt <= time) {
          step.done = true
          if (step.outcome === 'SUCCESS') change(step.unit, task.controls, step.endsAt)
        }
      if (task.steps.every(({ done }) => done)) logs.get(building)!.waiting.delete(task)
    }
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
export const tasksOf = (siteId: string) => logOf(siteId).tasks.toReversed()

export function statusOfTask({ steps }: Task): TaskStatus {
  if (steps.some(({ done }) => !done)) return 1
  const good = steps.filter(({ outcome }) => outcome === 'SUCCESS').length
  return good === steps.length ? 3 : good ? 2 : 4
}

export const stepStatus = ({ done, outcome }: Step): TaskUnit['status'] => (done ? outcome : 'PROCESSING')
export const timeText = (task: Task) => localText(task.at, sites.get(task.siteId)?.zone ?? 0)

const enums = (labels: Labelled, language: 'en' | 'cn'): ActionItem['propertyEnums'] =>
  labels.map(([val, en, cn]) => ({ val, desc: { en, cn, i18n: language === 'cn' ? cn : en } }))

const has = ({ not, only }: Ability, type: string) => !not?.includes(type) && (!only || only.includes(type))

/** What a unit can be told, with its present values; without a unit what can be told to any of its sort. */
export const abilities = (language: 'en' | 'cn', family: Family, unit?: Unit): ActionItem[] =>
  Object.entries(family.abilities)
    .filter(([, ability]) => !unit || has(ability, unit.type.code))
    .map(([name, { labels, more, sets }]) => ({
      name,
      value: unit?.settings[sets ?? name],
      propertyEnums: labels && enums(labels, language),
      ...more,
    }))

/** Why a command cannot be given, or nothing. */
export function wrong(controls: readonly ControlItem[], { abilities: known }: Family): string | undefined {
  if (!Array.isArray(controls) || !controls.length) return 'There is no command'
  for (const { name, value } of controls) {
    const ability = Object.hasOwn(known, name) ? known[name]! : undefined
    if (!ability) return `Unknown command: ${name}`
    if (ability.labels && !ability.labels.some(([val]) => val === String(value))) return `${name} cannot be ${value}`
    const limit = ability.more?.limit
    if (limit && !(Number(value) >= Number(limit.min) && Number(value) <= Number(limit.max)))
      return `${name} cannot be ${value}`
  }
  return undefined
}
