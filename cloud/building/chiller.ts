/*
 * Puts chillers into a building as systems of one to four machines and tells how they take
 * commands. The exported install creates machines from a plan, so that another family can use it
 * too; the chiller family supplies its own plan in fill. The machines of a system share one team
 * array, whose first member has the others as followers. A command is judged by held, while obeyed
 * logs the switching in turns, from which the wear of a machine learns when it ran.
 */
import { chance, now } from '../core/clock'
import {
  addFamily,
  type Family,
  type Labelled,
  type Words,
  type Building,
  type Settings,
  type Unit,
} from '../model/machines'
import { faultOf, firstGroup, named } from './units'
import { Wear, type Fault } from '../model/wear'

interface Model {
  code: string
  name: string
  cn: string
  picture: string
  /** name of the model, as on its nameplate */
  plate: string
  /** at full load: cooling in kW or compressed air in m³/min, and the electric kW that it takes */
  gives: number
  takes: number
}

/** A chiller or an air compressor. */
export interface Machine extends Unit {
  type: Model
  /** "1" leads the chillers of its system, "2" follows, "" is alone in it */
  role: '' | '1' | '2'
  /** the machines of its system; the others do what the first one is told */
  team: readonly Machine[]
  /** how it was set when it was installed */
  first: Readonly<Settings>
  installed: number
  /** when it was switched on or off */
  turns: { at: number; on: boolean }[]
}

/**
 * The system number picks the model, so all machines of a system are alike, and repeated rows make
 * a model more frequent. Another order would change which chillers a building gets.
 */
const MODELS: readonly Model[] = (
  [
    ['waterCooledChiller', 'Water-cooled screw chiller', '水冷螺杆机组', 'VC-W1100', 1100, 205],
    ['waterCooledChiller', 'Water-cooled screw chiller', '水冷螺杆机组', 'VC-W700', 700, 136],
    ['centrifugalChiller', 'Centrifugal chiller', '离心式冷水机组', 'VC-C2400', 2400, 400],
    ['waterCooledChiller', 'Water-cooled screw chiller', '水冷螺杆机组', 'VC-W700', 700, 136],
    ['magneticLevitationChiller', 'Magnetic bearing chiller', '磁悬浮冷水机组', 'VC-M900', 900, 139],
    ['airCooledChiller', 'Air-cooled chiller', '风冷冷水机组', 'VC-A450', 450, 142],
    ['waterCooledChiller', 'Water-cooled screw chiller', '水冷螺杆机组', 'VC-W1100', 1100, 205],
    ['scrollChiller', 'Scroll chiller', '涡旋式冷水机组', 'VC-S260', 260, 64],
  ] as const
).map(([code, name, cn, plate, gives, takes]) => ({ code, name, cn, picture: 'chiller', plate, gives, takes }))

interface Plan {
  family: Family
  models: readonly Model[]
  /** how many machines stand in one system, system by system */
  systems: readonly number[]
  name: Words
  rooms: readonly Words[]
  /** first settings of the machine number `i` */
  first(i: number): Settings
}

const DAY = 86_400_000
const ROOM_IDS = 1900

/** Puts machines into a building, one system after another. */
export function install({ site, units, groups, systems }: Building, many: number, plan: Plan) {
  const { family, models, rooms } = plan
  // The time is local to the site: it is read as UTC and shifted by the zone, so 09:00 in zone 1
  // becomes 08:00 UTC. Without a date this is NaN, and installed below falls back to 900 days
  // before now.
  const opened = Date.parse(`${site.deviceEarliestCreateTime?.replace(' ', 'T')}Z`) - site.zone * 3_600_000
  // Only the inner loop advances i, so the plan needs sizes of at least 1, or this would not end.
  for (let i = 0, system = 0; i < many; system++) {
    // The last system takes what remains: with sizes 3, 1, 2 and five machines the systems hold 3,
    // 1 and 1.
    const size = Math.min(plan.systems[system % plan.systems.length]!, many - i)
    const systemId = `sys-${site.id}-${system + 1}`
    systems.push({ nid: systemId, name: named(site, [`System ${system + 1}`, `系统${system + 1}`]) })
    const room = system % rooms.length
    const groupId = firstGroup(site) + ROOM_IDS + room
    groups.set(groupId, { family: family.id, id: groupId, parentId: 0, level: 1, name: named(site, rooms[room]!) })
    const team: Machine[] = []
    for (let place = 0; place < size; place++, i++) {
      const nid = `n${site.id}-${i + 1}`
      const first = plan.first(i)
      // The function given to Wear reads machine, which exists only once this literal is complete,
      // so it must not run inside the constructor. It takes the last turn up to the asked time;
      // the entry at 0 covers the time before the first command.
      const machine: Machine = {
        family,
        nid,
        siteId: site.id,
        name: named(site, [`${plan.name[0]} ${i + 1}`, `${i + 1}号${plan.name[1]}`]),
        number: `${site.code}-${String(i + 1).padStart(3, '0')}`,
        type: models[system % models.length]!,
        role: size === 1 ? '' : place ? '2' : '1',
        team,
        groupId,
        systemId,
        first,
        turns: [{ at: 0, on: first.onOff === '1' }],
        settings: { ...first },
        installed: (opened || now() - 900 * DAY) + system * 9 * DAY,
        since: now(),
        from: 14,
        offline: i === 8,
        wear: new Wear(nid, family.faults, i === 8 ? 'never' : i % 7 === 3 ? 'now' : 'at times', 0.02, (time) =>
          Boolean(machine.turns.findLast(({ at }) => at <= time)?.on),
        ),
        vip: false,
      }
      team.push(machine)
      units.set(nid, machine)
    }
  }
}

const ONCE: Labelled = [['1', 'Do it', '执行']]
const CONTROLLED = ['waterCooledChiller']

export const MODES: Labelled = [
  ['0', 'On site', '本地'],
  ['1', 'Contact', '远程触点'],
  ['2', 'Building control', '楼宇自控'],
  ['4', 'Brisvel', 'Brisvel'],
]
/** The mode in which the cloud's commands are obeyed. */
export const OURS = '4'

const abilities: Family['abilities'] = {
  control_mode: { title: ['Control mode', '控制模式'], labels: MODES, only: CONTROLLED },
  i_start: { title: ['Switch on', '开机'], labels: ONCE, only: CONTROLLED, sets: 'onOff', as: '1' },
  i_stop: { title: ['Switch off', '关机'], labels: ONCE, only: CONTROLLED, sets: 'onOff', as: '0' },
  w_reset: { title: ['Alarm reset', '故障复位'], labels: ONCE, only: CONTROLLED },
  i_target_temp: {
    title: ['Target temperature', '目标温度'],
    only: CONTROLLED,
    more: { unit: '℃', limit: { min: 5, max: 15, step: 0.5 } },
  },
  i_load_limit: {
    title: ['Highest load', '负荷上限'],
    only: CONTROLLED,
    more: { unit: '%', limit: { min: 40, max: 100, step: 5 } },
  },
  i_restart_diff: {
    title: ['Restart difference', '加载温差'],
    only: CONTROLLED,
    more: { unit: '℃', limit: { min: 1, max: 5, step: 0.5 } },
  },
}

/** Whether the cause of an alarm still lasts. The alarm itself stays on after that, until somebody resets it. */
const isCaused = ({ since, until }: Fault, time: number) => time < since + Math.min(DAY / 2, (until - since) / 2)
const resets = (controls: readonly { name: string }[]) => controls.some(({ name }) => name === 'w_reset')

export const chiller: Family = {
  id: 'chiller',
  abilities,
  scenes: [],
  offCode: '6',
  answersIn: 4500,
  faults: [
    { code: 'C01', level: '1', name: 'Condenser pressure too high', cn: '冷凝压力过高' },
    { code: 'C02', level: '1', name: 'Chilled water does not flow', cn: '冷冻水断流' },
    { code: 'C03', level: '2', name: 'Compressor discharge too hot', cn: '压缩机排气温度过高' },
    { code: 'C04', level: '2', name: 'Oil pressure too low', cn: '油压差过低' },
    { code: 'C05', level: '3', name: 'Sensor of the return water', cn: '回水温度传感器故障', atRest: true },
    { code: 'C06', level: '3', name: 'Refrigerant runs low', cn: '制冷剂不足' },
  ],
  power: (unit) => (unit as Machine).type.takes * 0.6,
  held(unit, controls) {
    const fault = faultOf(unit)
    // Names must be keys of abilities: switching goes through i_start and i_stop, and a bare onOff
    // is refused.
    if (controls.some(({ name }) => !(name in abilities)))
      return { because: 'type', words: ['The chiller does not know this command', '机组不支持该指令'] }
    // The cause lasts for the first half of a fault but at most 12 hours, so a fault of 10 hours
    // refuses a reset for 5 hours. A reset without a fault passes.
    return fault && resets(controls) && isCaused(fault, now())
      ? { because: 'state', words: ['The cause of the alarm is still there', '报警原因尚未消除'] }
      : undefined
  },
  obeyed(unit, controls, time) {
    const { turns, settings } = unit as Machine
    // Reads the setting as it stands now, so the settings have to be changed before this call.
    // Entries must come in order of time, as the wear looks from the end for the last fitting one.
    turns.push({ at: time, on: settings.onOff === '1' })
    const fault = resets(controls) && faultOf(unit)
    if (fault && !isCaused(fault, time)) unit.wear.mend(fault.id, time)
  },
  // Empty for a machine that is not the first of its team, so a command to a follower goes no
  // further.
  followers: (unit) => (unit === (unit as Machine).team[0] ? (unit as Machine).team.slice(1) : []),
  usual: 1500,
  aim: ({ settings: { onOff, i_target_temp } }) => (onOff === '1' ? Number(i_target_temp) : 14),
  fill: (building, many) =>
    install(building, many, {
      family: chiller,
      models: MODELS,
      systems: [3, 1, 2, 1, 4, 1, 2],
      name: ['Chiller', '冷水机组'],
      rooms: [
        ['Plant room north', '北机房'],
        ['Plant room south', '南机房'],
      ],
      // Indexes 5, 11 and so on start switched off. The targets go from 6 to 8 in half degrees: a
      // chance of 0.7 gives 3.5, cut to 3, and so 7.5.
      first: (i) => ({
        onOff: i % 6 === 5 ? '0' : '1',
        control_mode: i % 7 === 6 ? '2' : OURS,
        i_target_temp: String(6 + Math.floor(chance(building.site.id, i, 'target') * 5) / 2),
        i_load_limit: '100',
        i_restart_diff: '2',
      }),
    }),
}
addFamily(chiller)
