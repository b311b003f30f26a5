import type { ActionItem, ControlItem } from '../../src/api/calls/control'
import type { TaskStatus, TaskUnit } from '../../src/api/calls/tasks'
import { chance, localText, now } from '../core/clock'
import { sites } from '../projects'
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

type Labelled = readonly (readonly [val: string, en: string, cn: string])[]
const enums = (labels: Labelled, language: 'en' | 'cn'): ActionItem['propertyEnums'] =>
  labels.map(([val, en, cn]) => ({ val, desc: { en, cn, i18n: language === 'cn' ? cn : en } }))

const ON_OFF: Labelled = [
  ['0', 'Off', '关'],
  ['1', 'On', '开'],
]
const LOCK: Labelled = [
  ['0', 'Unlocked', '解锁'],
  ['1', 'Locked', '锁定'],
]
const SPEEDS: Labelled = ['1', '2', '3', '4', '5', '6', '7'].map((n) => [n, n, `${n}档风`] as const)
const MINUTES: Labelled = ['15', '30', '60'].map((n) => [n, `${n} min`, `${n}分钟`] as const)

interface Ability {
  labels?: Labelled
  title: readonly [en: string, cn: string]
  more?: Partial<ActionItem>
  /** types of unit that lack it */
  not?: readonly string[]
  /** the only types that have it */
  only?: readonly string[]
}

/** What indoor units can be told: names, values, limits, and what depends on what. */
export const ABILITIES: Readonly<Record<string, Ability>> = {
  onOff: {
    labels: ON_OFF,
    title: ['Power', '开关机'],
    more: {
      lockConfig: JSON.stringify([
        { name: 'lockOff', lockSetMapping: { 1: '0' } },
        { name: 'lockOn', lockSetMapping: { 1: '1' } },
      ]),
    },
  },
  runMode: {
    labels: [
      ['2', 'Cool', '制冷'],
      ['3', 'Heat', '制热'],
      ['1', 'Fan', '送风'],
      ['6', 'Dry', '除湿'],
      ['7', 'Auto', '自动'],
    ],
    title: ['Run mode', '运行模式'],
    not: ['13'],
    more: { lockConfig: JSON.stringify([{ name: 'lockMode', lockSetMapping: { 1: '2', 2: '3', 3: '1' } }]) },
  },
  hrv_runMode: {
    labels: [
      ['1', 'Free cooling', '免费制冷'],
      ['2', 'Heat exchange', '热交换'],
      ['3', 'Bypass', '旁通'],
    ],
    title: ['Fresh-air mode', '新风模式'],
    only: ['13'],
    more: { isShow: false, showRuleScript: 'unit.indoorType == "13" or contains(unit, "Fresh-air unit")' },
  },
  tempSetting: {
    title: ['Temperature', '设定温度'],
    not: ['13'],
    more: {
      unit: '℃',
      limit: { min: 16, max: 30, step: 0.5 },
      relateCtrl: [
        {
          fromCtrlName: 'runMode',
          value: [
            { masterValue: '2', limit: { min: 17, max: 30, step: 0.5 } },
            { masterValue: '3', limit: { min: 16, max: 28, step: 0.5 } },
          ],
        },
      ],
    },
  },
  dehumiditySetting: {
    title: ['Humidity', '设定湿度'],
    only: ['26'],
    more: { unit: '%', limit: { min: 35, max: 75, step: 1 } },
  },
  fan7SpeedSetting: { labels: [...SPEEDS, ['8', 'Auto', '自动风']], title: ['Fan speed', '风速'] },
  swingUpDown: {
    labels: [
      ['1', '1', '1'],
      ['2', '2', '2'],
      ['3', '3', '3'],
      ['4', '4', '4'],
      ['7', 'Swing', '摆动'],
    ],
    title: ['Air direction', '摆风'],
    not: ['3', '13', '26'],
  },
  lockOn: { labels: LOCK, title: ['Switching on only', '只响应开机'] },
  lockOff: { labels: LOCK, title: ['Switching off only', '只响应关机'] },
  lockMode: {
    labels: [
      ['0', 'Unlocked', '解锁'],
      ['1', 'Cooling only', '锁定制冷'],
      ['2', 'Heating only', '锁定制热'],
      ['3', 'Fan only', '锁定送风'],
    ],
    title: ['Mode lock', '锁定模式'],
    not: ['13'],
  },
  isLockCoolingTempLower: { labels: LOCK, title: ['Lowest cooling temperature', '制冷温度下限锁定'], not: ['13'] },
  lockCoolingTempLowerLimit: {
    title: ['Lowest cooling temperature', '制冷温度下限'],
    not: ['13'],
    more: { unit: '℃', limit: { min: 16, max: 30, step: 1 } },
  },
  isLockHeatingTempUpper: { labels: LOCK, title: ['Highest heating temperature', '制热温度上限锁定'], not: ['13'] },
  lockHeatingTempUpperLimit: {
    title: ['Highest heating temperature', '制热温度上限'],
    not: ['13'],
    more: { unit: '℃', limit: { min: 16, max: 30, step: 1 } },
  },
  lockFanSpeed: { labels: LOCK, title: ['Fan speed lock', '风速锁定'] },
  lockFan7Speed: { labels: SPEEDS, title: ['Locked fan speed', '锁定风速'] },
  lockRemoteController: { labels: LOCK, title: ['Remote control disabled', '禁用遥控器'] },
  lockLineController: { labels: LOCK, title: ['Wall control disabled', '禁用线控器'] },
  isEconomicRunning: {
    labels: [
      ['1', 'On', '开启'],
      ['0', 'Off', '关闭'],
    ],
    title: ['Energy saving', '节能运行'],
    not: ['13'],
  },
  humanSensorSetting: {
    labels: [
      ['0', 'Off', '关闭'],
      ['1', 'Step down when nobody is there', '无人时调节'],
      ['2', 'Switch off when nobody is there', '无人时关机'],
    ],
    title: ['Presence sensor', '人感节能'],
    only: ['1'],
  },
  humanSensorNomanTime: { labels: MINUTES, title: ['Interval', '时间间隔'], only: ['1'] },
  humanSensorDiffTemp: {
    title: ['Largest change', '最大调节温度'],
    only: ['1'],
    more: { unit: '℃', limit: { min: 1, max: 5, step: 1 } },
  },
  nomanStopDelayTimeSetting: { labels: MINUTES, title: ['Delay', '延时关机'], only: ['1'] },
}

const has = ({ not, only }: Ability, type: string) => !not?.includes(type) && (!only || only.includes(type))

/** the abilities of one unit with its present values, or of a scene for units of any type */
export const abilities = (language: 'en' | 'cn', unit?: Unit): ActionItem[] =>
  Object.entries(ABILITIES)
    .filter(([, ability]) => !unit || has(ability, unit.type.code))
    .map(([name, { labels, more }]) => ({
      name,
      value: unit?.settings[name === 'hrv_runMode' ? 'runMode' : name],
      propertyEnums: labels && enums(labels, language),
      ...more,
    }))

/** Why a command cannot be given, or nothing. */
export function wrong(controls: readonly ControlItem[]): string | undefined {
  if (!Array.isArray(controls) || !controls.length) return 'There is no command'
  for (const { name, value } of controls) {
    const ability = ABILITIES[name]
    if (!ability) return `Unknown command: ${name}`
    if (ability.labels && !ability.labels.some(([val]) => val === String(value))) return `${name} cannot be ${value}`
    const limit = ability.more?.limit
    if (limit && !(Number(value) >= Number(limit.min) && Number(value) <= Number(limit.max)))
      return `${name} cannot be ${value}`
  }
  return undefined
}
