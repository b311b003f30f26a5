/*
 * Makes up the fan coil units of a site and registers them as the family AC_FCU. One table of
 * abilities tells what a unit can be told and how its settings are first drawn. From it fill
 * builds wings, floors and units, with draws keyed to the site and the unit's position. Commands
 * are then judged by held against the unit's state, type, mode and locks. The unit's settings are
 * the state that these share: aim and power read them too, for the temperature of the room and the
 * load.
 */
import type { ActionItem } from '../../src/api/calls/control'
import { chance, now } from '../core/clock'
import {
  addFamily,
  AIR_MODES,
  LOCK,
  ON_OFF,
  type Family,
  type Words,
  type Building,
  type Unit,
} from '../model/machines'
import { brokenLock, keepToLocks } from './locks'
import { firstGroup, firstSettings, named } from './units'
import { Wear } from '../model/wear'

/**
 * The order counts: fill picks by position and favours the front of the list, so moving an entry
 * changes how common that type is.
 */
const MODELS = [
  { code: 'concealed', name: 'Concealed unit', cn: '卧式暗装', picture: 'fan-coil' },
  { code: 'cassette', name: 'Cassette', cn: '卡式', picture: 'cassette' },
  { code: 'standing', name: 'Standing unit', cn: '立式明装', picture: 'floor' },
  { code: 'duct', name: 'High-pressure duct unit', cn: '高静压风管式', picture: 'duct' },
] as const
/** How a unit is built, in words. */
export const buildOf = ({ type }: Unit): Words => [type.name, MODELS.find(({ code }) => code === type.code)!.cn]

/**
 * Codes from MODELS. The list serves twice, in the label "Fan only" of lockMode and, through
 * canOnlyBlow, in the refusal by held, so that both go by the same types.
 */
const ONLY_BLOWS = ['concealed', 'duct']
/** Can be locked so that it only blows. */
export const canOnlyBlow = ({ type }: Unit) => ONLY_BLOWS.includes(type.code)

/** The temperatures that each mode allows. */
const RANGES: Readonly<Record<string, readonly [min: number, max: number]>> = { 2: [18, 30], 3: [16, 28], 7: [18, 28] }
const limit = ([min, max]: readonly [number, number]): ActionItem['limit'] => ({ min, max, step: 1 })
/**
 * Turns a table of locks into the JSON text of lockConfig. Each inner table leads from a value of
 * the lock to the value that it holds the setting at: in lockMode, 1 (cooling only) leads to run
 * mode 2.
 */
const lockedBy = (by: Record<string, Record<string, string>>) => ({
  lockConfig: JSON.stringify(Object.entries(by).map(([name, lockSetMapping]) => ({ name, lockSetMapping }))),
})

/** The first value of a setting: `value` in this share of the units, otherwise "0". */
const often =
  (what: string, share: number, value = '1') =>
  (dice: (what: string) => number) =>
    dice(what) < share ? value : '0'

const abilities: Family['abilities'] = {
  onOff: {
    title: ['Power', '开关机'],
    labels: ON_OFF,
    first: often('on', 0.75),
    more: lockedBy({ lockOff: { 1: '0' }, lockOn: { 1: '1' } }),
  },
  runMode: {
    title: ['Run mode', '运行模式'],
    labels: AIR_MODES,
    // The limits add up: a draw below 0.6 gives 2, below 0.85 gives 3, below 0.93 gives 1, and the
    // rest 7. A draw of 0.9 thus gives 1. This counts on dice giving the same number each time it
    // is asked for "mode".
    first: (dice) => (dice('mode') < 0.6 ? '2' : dice('mode') < 0.85 ? '3' : dice('mode') < 0.93 ? '1' : '7'),
    more: lockedBy({ lockMode: { 1: '2', 2: '3', 3: '1' } }),
  },
  tempSetting: {
    title: ['Temperature', '设定温度'],
    // Heating starts at 20 to 23 degrees, other modes at 23 to 26, which lies within each entry of
    // RANGES. A draw of 0.6 in mode 2 gives 23 + 2 = 25.
    first: (dice, { runMode }) => String((runMode === '3' ? 20 : 23) + Math.floor(dice('temp') * 4)),
    more: {
      unit: '℃',
      limit: limit([16, 30]),
      relateCtrl: [
        {
          fromCtrlName: 'runMode',
          value: Object.entries(RANGES).map(([masterValue, range]) => ({ masterValue, limit: limit(range) })),
        },
      ],
    },
  },
  fanSpeedSetting: {
    title: ['Fan speed', '风速'],
    // The draw must stay below 1, or the index would run past the four speeds: 0.8 gives index 3,
    // which is "8", automatic.
    first: (dice) => ['1', '2', '3', '8'][Math.floor(dice('fan') * 4)]!,
    labels: [
      ['1', 'Low', '低速'],
      ['2', 'Medium', '中速'],
      ['3', 'High', '高速'],
      ['8', 'Auto', '自动'],
    ],
    more: lockedBy({ lockFanSpeed: { 1: '1', 2: '2', 3: '3' } }),
  },
  sterilizationSetting: {
    title: ['Sterilization', '除菌'],
    labels: ON_OFF,
    not: ['concealed', 'standing', 'duct'],
    more: {
      isShow: false,
      showRuleScript: 'function (unit) { return (unit.vrfIndoorTypeName || unit).indexOf("Cassette") > -1 }',
    },
  },
  lockOn: { title: ['Switching on only', '只响应开机'], ousts: 'lockOff', labels: LOCK },
  lockOff: { title: ['Switching off only', '只响应关机'], ousts: 'lockOn', labels: LOCK },
  lockMode: {
    title: ['Mode lock', '锁定模式'],
    // The reverse of the mapping in lockMode above: a unit that cools can only start locked to
    // cooling, and one that heats to heating. Other modes give "0" whatever the draw, so no unit
    // starts with a lock that its own mode breaks.
    first: (dice, { runMode }) => often('mode lock', 0.05, { 2: '1', 3: '2' }[runMode!] ?? '0')(dice),
    labels: [
      ['0', 'Unlocked', '解锁'],
      ['1', 'Cooling only', '锁定制冷'],
      ['2', 'Heating only', '锁定制热'],
      ['3', 'Fan only', '锁定送风', ONLY_BLOWS],
    ],
  },
  isLockCoolingTempLower: {
    title: ['Lowest temperature locked', '温度下限锁定'],
    labels: LOCK,
    first: often('lowest', 0.06),
  },
  lockCoolingTempLowerLimit: {
    title: ['Lowest temperature', '温度下限'],
    first: '22',
    more: { unit: '℃', limit: limit(RANGES[2]!) },
  },
  isLockHeatingTempUpper: {
    title: ['Highest temperature locked', '温度上限锁定'],
    labels: LOCK,
    first: often('highest', 0.05),
  },
  lockHeatingTempUpperLimit: {
    title: ['Highest temperature', '温度上限'],
    first: '24',
    more: { unit: '℃', limit: limit(RANGES[3]!) },
  },
  lockFanSpeed: {
    title: ['Fan speed lock', '锁定风速'],
    // There is no lock for automatic speed, so "8" starts unlocked. For the other speeds the lock
    // has the same number as the speed: speed 2 can only start with lock 2.
    first: (dice, { fanSpeedSetting: speed }) => (speed === '8' ? '0' : often('speed lock', 0.04, speed)(dice)),
    labels: [
      ['0', 'Unlocked', '解锁'],
      ['1', 'Low only', '锁定低速'],
      ['2', 'Medium only', '锁定中速'],
      ['3', 'High only', '锁定高速'],
    ],
  },
  lockRemoteController: {
    title: ['Remote control disabled', '禁用遥控器'],
    labels: LOCK,
    first: often('remote', 0.05),
  },
  lockLineController: { title: ['Wall control disabled', '禁用线控器'], labels: LOCK, first: often('line', 0.03) },
}

/**
 * Taken in turn by the unit's position; the repeated office makes three rooms of eight an office.
 */
const ROOMS: readonly Words[] = [
  ['Office', '办公室'],
  ['Meeting', '会议室'],
  ['Office', '办公室'],
  ['Corridor', '走廊'],
  ['Office', '办公室'],
  ['Lounge', '休息区'],
  ['Archive', '档案室'],
  ['Kitchen', '茶水间'],
]
/**
 * With FLOORS this makes 60 units a wing. Position 75 is on floor 6 counted from 0, so in wing 1
 * (B) on storey 2, as the fourth unit there: B2-04.
 */
const ON_FLOOR = 12
const FLOORS = 5

function fill({ site, units, groups }: Building, many: number) {
  // Wings take the ids from here on and floors those from 100 further on. Floors are counted
  // through all wings, so two wings never share a floor's id.
  const first = firstGroup(site) + 1500
  // Asked again for each unit, so a group that exists already is left alone. Without a parent it
  // is a wing on level 1, otherwise a floor on level 2.
  const group = (id: number, name: string, parentId = 0) =>
    groups.has(id) || groups.set(id, { family: 'AC_FCU', id, parentId, level: parentId ? 2 : 1, name })
  for (let i = 0; i < many; i++) {
    const floor = Math.floor(i / ON_FLOOR)
    const wing = Math.floor(floor / FLOORS)
    const letter = 'ABCDEFGH'[wing] ?? wing + 1
    const storey = (floor % FLOORS) + 1
    const floorId = first + 100 + floor
    group(first + wing, named(site, [`Wing-${letter}`, `${letter}座`]))
    group(floorId, named(site, [`Floor-${storey}`, `${storey}层`]), first + wing)
    const dice = (what: string) => chance(site.id, 'fan-coil', i, what)
    // unitFor finds the site of a unit by the start of this id, up to the hyphen. The letter c
    // keeps these ids apart from the h of the heat pumps.
    const nid = `n${site.id}-c${i + 1}`
    // The power pulls draws towards 0 and so towards the first models: 0.5 becomes about 0.35,
    // which gives index 1 instead of 2.
    const type = MODELS[Math.floor(dice('type') ** 1.5 * MODELS.length)]!
    const number = `FC${site.id}${String(i + 1).padStart(4, '0')}`
    const place = `${letter}${storey}-${String((i % ON_FLOOR) + 1).padStart(2, '0')}`
    // Reads fanCoil, which is declared further down, so fill must not run before that constant is
    // set. The fixed remainders spread the special cases, such as units offline, run on site or
    // without a group, evenly over the positions.
    units.set(nid, {
      family: fanCoil,
      nid,
      siteId: site.id,
      // some were never named after they were installed
      name: i % 23 === 16 ? number : `${named(site, ROOMS[i % ROOMS.length]!)}-${place}`,
      number,
      type,
      // one unit of each wing stands in the wing's own group, and a few stand in none
      groupId: i % 29 === 28 ? 0 : i % (ON_FLOOR * FLOORS) === 3 ? first + wing : floorId,
      systemId: '',
      settings: {
        ...firstSettings(abilities, type.code, dice),
        isEconomicRunning: often('saving', 0.15)(dice),
        onSite: i % 37 === 9 ? '1' : '0',
      },
      since: now() - 6 * 3_600_000,
      from: 19 + dice('room') * 8,
      offline: i % 19 === 11,
      wear: new Wear(nid, fanCoil.faults, i % 31 === 5 ? 'now' : i % 8 === 2 ? 'at times' : 'never'),
      vip: false,
    })
  }
}

export const fanCoil: Family = {
  id: 'AC_FCU',
  abilities,
  scenes: ['single', 'ac_fcu_batch', 'ac_fcu_schedule'],
  faults: [
    { code: 'E6', level: '1', name: 'The fan does not turn', cn: '风机故障' },
    { code: 'EE', level: '1', name: 'The condensate does not drain', cn: '水位开关故障' },
    { code: 'E2', level: '2', name: 'Sensor of the room temperature', cn: '室温传感器故障' },
    { code: 'F1', level: '4', name: 'Filter due for cleaning', cn: '滤网需要清洗' },
  ],
  // Returns the first reason to refuse, or what brokenLock says if there is none before. A unit
  // run on site refuses whatever the controls are.
  held(unit, controls) {
    if (unit.settings.onSite === '1') return { because: 'state', words: ['The unit is run on site', '设备由现场控制'] }
    // Values become strings, as the settings are. If a name comes twice, the last one counts.
    const told = Object.fromEntries(controls.map(({ name, value }) => [name, String(value)]))
    if (told.lockMode === '3' && !canOnlyBlow(unit))
      return { because: 'type', words: ['The unit has no such lock', '设备不支持锁定送风'] }
    // A mode in the same command goes before the present one: mode 3 together with 29 degrees is
    // refused on a cooling unit, as heating ends at 28. Modes without a range, such as 1, allow
    // any temperature.
    const [min, max] = RANGES[told.runMode ?? unit.settings.runMode!] ?? [-Infinity, Infinity]
    // Without a temperature in the command this compares NaN, which is false both times, so
    // nothing is refused.
    if (Number(told.tempSetting) < min || Number(told.tempSetting) > max)
      return { because: 'mode', words: ['The mode has no such temperature', '超出该模式的温度范围'] }
    return brokenLock(unit, controls)
  },
  obeyed: (unit) => keepToLocks(unit, ['runMode', 'fanSpeedSetting'], RANGES),
  // Speed 8, automatic, is not in the table and takes 0.05. Whether the unit is on is not asked
  // here.
  power: ({ settings }) => ({ 1: 0.04, 2: 0.06, 3: 0.09 })[Number(settings.fanSpeedSetting)] ?? 0.05,
  usual: 0.8,
  aim({ nid, offline, settings: { onOff, runMode, tempSetting } }) {
    // A unit that only blows does not bring the room to the set temperature, so it counts as idle
    // here.
    const works = onOff === '1' && !offline && runMode !== '1'
    // The room settles slightly short of the setting: at 24 it goes to 24.7 when cooling and to
    // 23.5 when heating. Idle rooms go to a value from 19 to 27 that is drawn by the unit's id.
    return works ? Number(tempSetting) + (runMode === '3' ? -0.5 : 0.7) : 19 + chance(nid, 'idle') * 8
  },
  fill,
}
// Happens when the module is loaded. familyFor takes the family of a project from the map without
// a check, so it must have been added by then.
addFamily(fanCoil)

/** Takes commands from the cloud now. */
export const obeys = ({ offline, settings }: Unit) => !offline && settings.onSite === '0'
