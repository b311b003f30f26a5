/*
 * Describes the air-conditioning units inside a building and makes up a believable stock of them
 * for a project. A table of abilities drives it: one table says which types have a setting, how it
 * starts and which locks hold it, and it becomes the action list for the app once display rules
 * are added. The fill step turns an index and repeatable draws into groups, systems and units
 * whose settings come from that table. Commands are then checked against the locks, and a unit's
 * settings are bent to them afterwards. At the end a unit is flattened into the detail record that
 * the API returns.
 */
import type { ActionItem } from '../../src/api/calls/control'
import type { IndoorUnitDetail } from '../../src/api/calls/devices'
import { chance, now } from '../core/clock'
import {
  addFamily,
  AIR_MODES,
  has,
  LOCK,
  ON_OFF,
  type Ability,
  type Family,
  type Labelled,
  type Words,
  type Building,
  type Unit,
} from '../model/machines'
import { brokenLock, keepToLocks } from './locks'
import { faultOf, firstGroup, firstSettings, named, statusOf, tenths, warmthOf } from './units'
import { standbyHours, Wear } from '../model/wear'

/**
 * The order matters: fill squares its draw, so entries near the top come up more often than those
 * near the end. The codes are what `only` and `not` refer to in the abilities, and the English
 * names also end up in the scripts of shown.
 */
export const TYPES = [
  { code: '1', name: 'Four-way cassette', cn: '四面出风嵌入机', picture: 'cassette' },
  { code: '2', name: 'One-way cassette', cn: '一面出风嵌入机', picture: 'cassette-one-way' },
  { code: '3', name: 'Duct unit', cn: '风管机', picture: 'duct' },
  { code: '4', name: 'Wall unit', cn: '壁挂机', picture: 'wall' },
  { code: '5', name: 'Ceiling unit', cn: '吊落机', picture: 'ceiling' },
  { code: '6', name: 'Floor unit', cn: '落地机', picture: 'floor' },
  { code: '13', name: 'HRV', cn: '全热交换器', picture: 'fresh-air' },
  { code: '26', name: 'DX air handler', cn: '直膨空调箱', picture: 'air-handler' },
]
/**
 * Picked by index modulo the length, so adding a room renames most units. fill compares with the
 * English 'Server room' to set `always`; the two spellings must stay the same.
 */
const ROOMS: readonly Words[] = [
  ['Office', '办公室'],
  ['Meeting room', '会议室'],
  ['Corridor', '走廊'],
  ['Open space', '开放办公区'],
  ['Kitchenette', '茶水间'],
  ['Server room', '机房'],
  ['Archive', '档案室'],
  ['Print room', '文印室'],
  ['Reception', '前台'],
  ['Lounge', '休息区'],
]

/**
 * Shared by the fan speed and by its lock, so that a locked speed from 1 to 7 can be used as a
 * speed without translation. Both add their own number for auto.
 */
const SPEEDS: Labelled = ['1', '2', '3', '4', '5', '6', '7'].map((n) => [n, n, `${n}档风`] as const)
const MINUTES: Labelled = ['15', '30', '60'].map((n) => [n, `${n} min`, `${n}分钟`] as const)

/**
 * Gives a number for a word. It has to stay below 1: at exactly 1 the first fan speed would become
 * 9, which has no label.
 */
type Dice = (what: string) => number
/** The first value of a setting: "1" in this share of the units, otherwise "0". */
const often = (what: string, share: number) => (dice: Dice) => (dice(what) < share ? '1' : '0')
/** the mode lock that goes with a mode */
const LOCK_OF: Readonly<Record<string, string>> = { 1: '3', 2: '1', 3: '2' }

/**
 * The thresholds lie on one scale, so dice must return the same number whenever it is asked for
 * 'mode': 0.6 gives '3', 0.9 gives '1' and 0.95 gives '6'.
 */
function firstMode(dice: Dice, type: string): string {
  // For type 13 the value '2' means heat exchange, because hrv_runMode stores its choice in the
  // same runMode setting.
  if (type === '13' || dice('mode') < 0.55) return '2'
  return dice('mode') < 0.85 ? '3' : dice('mode') < 0.93 ? '1' : '6'
}

/** the temperatures of the modes that have some of their own */
const RANGES = { 2: [17, 30], 3: [16, 28] } as const
/** the only type that can be locked so that it only blows */
const DUCT = '3'
/** types without any lock, and those whose locks are not about cooling and heating */
const OPEN = ['26']
/**
 * Built from OPEN, so a type without locks also loses the mode and temperature locks.
 */
const VENTS = ['13', ...OPEN]

/**
 * A lockConfig is JSON that heldAt in locks.ts parses again: the current value of the named lock
 * picks the one value still allowed. With lockMode at '1' runMode is held at '2'; a lock value
 * missing from the mapping, such as '0', holds nothing. The first values of tempSetting and
 * lockMode read runMode, so it must be filled before them.
 */
const all: Family['abilities'] = {
  onOff: {
    labels: ON_OFF,
    title: ['Power', '开关机'],
    first: often('on', 0.78),
    more: {
      lockConfig: JSON.stringify([
        { name: 'lockOff', lockSetMapping: { 1: '0' } },
        { name: 'lockOn', lockSetMapping: { 1: '1' } },
      ]),
    },
  },
  runMode: {
    labels: AIR_MODES,
    title: ['Run mode', '运行模式'],
    first: (dice, _, type) => firstMode(dice, type),
    not: ['13'],
    more: { lockConfig: JSON.stringify([{ name: 'lockMode', lockSetMapping: { 1: '2', 2: '3', 3: '1' } }]) },
  },
  hrv_runMode: {
    labels: [
      ['1', 'Free cooling', '免费制冷'],
      ['2', 'Heat exchange', '热交换'],
      ['3', 'Bypass', '旁通'],
      ['7', 'Auto', '自动'],
    ],
    title: ['Fresh-air mode', '新风模式'],
    sets: 'runMode',
    only: ['13'],
    more: {
      lockConfig: JSON.stringify([{ name: 'hrv_lockMode', lockSetMapping: { 1: '1', 2: '2', 3: '3', 7: '7' } }]),
    },
  },
  tempSetting: {
    title: ['Temperature', '设定温度'],
    // Heating starts at 21 to 24, other modes at 22 to 26. Both spans fit RANGES as well as the
    // default lock limits of 26 for heating and 22 for cooling, so a lock that is on from the
    // start is not broken.
    first: (dice, { runMode }) =>
      String(runMode === '3' ? 21 + Math.floor(dice('temp') * 4) : 22 + Math.floor(dice('temp') * 5)),
    not: ['13'],
    more: {
      unit: '℃',
      limit: { min: 16, max: 30, step: 0.5 },
      relateCtrl: [
        {
          fromCtrlName: 'runMode',
          value: Object.entries(RANGES).map(([masterValue, [min, max]]) => ({
            masterValue,
            limit: { min, max, step: 0.5 },
          })),
        },
      ],
    },
  },
  dehumiditySetting: {
    title: ['Humidity', '设定湿度'],
    first: '50',
    only: ['26'],
    more: {
      unit: '%',
      limit: { min: 35, max: 75, step: 1 },
    },
  },
  fan7SpeedSetting: {
    labels: [...SPEEDS, ['8', 'Auto', '自动风']],
    title: ['Fan speed', '风速'],
    // Eight equally wide steps, from 1 to 8, where 8 is auto: a draw of 0.5 gives '5'.
    first: (dice) => String(1 + Math.floor(dice('fan') * 8)),
    // two settings lock the fan: whether it is locked, and to which speed. While drying it has no speed to choose.
    now: ({ lockFanSpeed, lockFan7Speed, runMode }) =>
      lockFanSpeed === '1' && runMode !== '6'
        ? {
            lockConfig: JSON.stringify([
              { name: 'lockFanSpeed', lockSetMapping: { 1: lockFan7Speed === '14' ? '8' : lockFan7Speed } },
            ]),
          }
        : undefined,
  },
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
  sterilizationSetting: {
    labels: ON_OFF,
    title: ['Sterilization', '除菌'],
    only: ['1'],
  },
  lockOn: { labels: LOCK, title: ['Switching on only', '只响应开机'], ousts: 'lockOff', not: OPEN },
  lockOff: { labels: LOCK, title: ['Switching off only', '只响应关机'], ousts: 'lockOn', not: OPEN },
  lockMode: {
    labels: [
      ['0', 'Unlocked', '解锁'],
      ['1', 'Cooling only', '锁定制冷'],
      ['2', 'Heating only', '锁定制热'],
      ['3', 'Fan only', '锁定送风', [DUCT]],
    ],
    title: ['Mode lock', '锁定模式'],
    // A starting lock always matches the mode already running, for example '1' for mode '2', so no
    // unit begins in breach of it. Fan only needs the duct type, and mode '6' has no entry in
    // LOCK_OF and falls through to '0'.
    first: (dice, { runMode = '' }, type) =>
      (dice('lock') < 0.04 && (runMode !== '1' || type === DUCT) && LOCK_OF[runMode]) || '0',
    not: VENTS,
  },
  hrv_lockMode: {
    labels: [
      ['0', 'Unlocked', '解锁'],
      ['1', 'Free cooling only', '锁定免费制冷'],
      ['2', 'Heat exchange only', '锁定热交换'],
      ['3', 'Bypass only', '锁定旁通'],
      ['7', 'Auto only', '锁定自动'],
    ],
    title: ['Fresh-air mode lock', '锁定新风模式'],
    only: ['13'],
  },
  isLockCoolingTempLower: {
    labels: LOCK,
    title: ['Lowest cooling temperature', '制冷温度下限锁定'],
    first: often('lock', 0.12),
    not: VENTS,
  },
  lockCoolingTempLowerLimit: {
    title: ['Lowest cooling temperature', '制冷温度下限'],
    first: '22',
    not: VENTS,
    more: { unit: '℃', limit: { min: 16, max: 30, step: 1 } },
  },
  isLockHeatingTempUpper: { labels: LOCK, title: ['Highest heating temperature', '制热温度上限锁定'], not: VENTS },
  lockHeatingTempUpperLimit: {
    title: ['Highest heating temperature', '制热温度上限'],
    first: '26',
    not: VENTS,
    more: { unit: '℃', limit: { min: 16, max: 30, step: 1 } },
  },
  lockFanSpeed: { labels: LOCK, title: ['Fan speed lock', '风速锁定'], not: OPEN },
  // the lock has another number for "auto" than the speed itself
  lockFan7Speed: { labels: [...SPEEDS, ['14', 'Auto', '自动风']], title: ['Locked fan speed', '锁定风速'], first: '3' },
  lockRemoteController: {
    labels: LOCK,
    title: ['Remote control disabled', '禁用遥控器'],
    first: often('remote', 0.05),
    not: OPEN,
  },
  lockLineController: { labels: LOCK, title: ['Wall control disabled', '禁用线控器'], not: OPEN },
  isEconomicRunning: {
    labels: [
      ['1', 'On', '开启'],
      ['0', 'Off', '关闭'],
    ],
    title: ['Energy saving', '节能运行'],
    first: often('eco', 0.2),
    not: ['13'],
    more: {
      relateCtrl: [
        {
          fromCtrlName: 'runMode',
          // "1", only moving the air, has no energy saving
          value: ['2', '3', '6', '7'].map((masterValue) => ({ masterValue, slaveValue: ['0', '1'] })),
        },
      ],
    },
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
    labels: ['1', '2', '3', '4', '5'].map((n) => [n, `${n}℃`, `${n}℃`] as const),
    title: ['Largest change', '最大调节温度'],
    first: '2',
    only: ['1'],
    more: { unit: '℃' },
  },
  nomanStopDelayTimeSetting: { labels: MINUTES, title: ['Delay', '延时关机'], only: ['1'] },
}

/** offered whatever is chosen: the app says how many of the units can do it */
const COUNTED = /^(isEconomic|humanSensor|noman)/
/** In a list for many units, a command is shown if one of them knows it. */
function shown(ability: Ability): Partial<ActionItem> {
  const able = TYPES.filter(({ code }) => has(ability, code))
  // An ability that all types have needs no rule and stays visible.
  if (able.length === TYPES.length) return {}
  // Either the type code or the English name may match. For sterilizationSetting this gives:
  // unit.indoorType == "1" or contains(unit, "Four-way cassette").
  const rule = able.map(({ code, name }) => `unit.indoorType == "${code}" or contains(unit, "${name}")`)
  return { isShow: false, showRuleScript: rule.join(' or ') }
}
/**
 * Runs once at load and makes new objects, leaving `all` as it was. The result is used both for
 * the family and for the first settings in fill.
 */
const abilities: Family['abilities'] = Object.fromEntries(
  Object.entries(all).map(([name, ability]) => {
    // Spreading `false` adds nothing, so counted abilities keep just their own `more`. The rule
    // comes last and would win over an isShow written in the table.
    const more = { ...ability.more, ...(!COUNTED.test(name) && shown(ability)) }
    return [name, { ...ability, more }]
  }),
)

/** The outdoor unit of a floor. */
function outdoorOf(site: Building['site'], floor: number, groupId: number): Unit {
  // The "o" keeps this id apart from the indoor unit with the same number: n7-o3 and n7-3. nidIn
  // in repairs.ts finds the id inside a fault id and expects no further hyphen after the first.
  const nid = `n${site.id}-o${floor + 1}`
  // Must be spelled like the systemId of the indoor units and the nid of the system in fill, since
  // these three are what tie a floor together.
  const systemId = `vrf-${site.id}-${floor + 1}`
  // `outdoor` is declared further down, so this may run only after the module has loaded. For the
  // wear, 'now' is tested first: floor 5 fits both conditions and gets 'now'.
  return {
    family: outdoor,
    nid,
    siteId: site.id,
    name: named(site, [`Outdoor unit ${floor + 1}`, `室外机${floor + 1}`]),
    number: outdoorNumber(systemId),
    type: { code: 'outdoor', name: 'Outdoor unit', cn: '室外机', picture: 'outdoor' },
    groupId,
    systemId,
    settings: {},
    since: now(),
    from: 20,
    offline: false,
    wear: new Wear(nid, outdoor.faults, floor % 13 === 5 ? 'now' : floor % 4 === 1 ? 'at times' : 'never'),
    vip: false,
  }
}
export const gatewayOf = ({ id }: Building['site']) => `GW${id.padStart(8, '0')}`
/**
 * Keeps only the digits and pads them to ten: vrf-7-3 becomes ODU0000000073.
 */
export const outdoorNumber = (system: string) => `ODU${system.replace(/\D/g, '').padStart(10, '0')}`

/**
 * Adds to the maps and the list of the building in place. Nearly everything follows from the
 * index, so changing a divisor or a remainder moves names, faults and groups to other units.
 */
function fill({ site, units, groups, systems }: Building, many: number) {
  const began = now() - 6 * 3_600_000
  // 1000 units fill 50 floors of 20, but 1001 units fill 11 floors of 100.
  const perFloor = many > 1000 ? 100 : 20
  for (let i = 0; i < many; i++) {
    // With 20 units to a floor, index 245 gives floor 12, tower 1, letter B and the place 13.06.
    // Floors and towers count from zero here and from one in names.
    const floor = Math.floor(i / perFloor)
    const tower = Math.floor(floor / 10)
    // After the tenth tower the letters run out and the number takes over, starting with 11.
    const letter = 'ABCDEFGHIJ'[tower] ?? tower + 1
    // Towers and floors share one range of ids. The offsets keep them apart as long as there are
    // fewer than 900 towers.
    const towerId = firstGroup(site) + 100 + tower
    const floorId = firstGroup(site) + 1000 + floor
    if (!groups.has(towerId))
      groups.set(towerId, {
        family: 'indoor',
        id: towerId,
        parentId: 0,
        level: 1,
        name: named(site, [`Tower ${letter}`, `${letter}座`]),
      })
    if (!groups.has(floorId))
      groups.set(floorId, {
        family: 'indoor',
        id: floorId,
        parentId: towerId,
        level: 2,
        name: named(site, [`Floor ${floor + 1}`, `${floor + 1}层`]),
      })
    // Only the first unit of a floor adds the system, so that it is listed once.
    if (i % perFloor === 0)
      systems.push({
        nid: `vrf-${site.id}-${floor + 1}`,
        name: named(site, [`System ${floor + 1}`, `系统${floor + 1}`]),
        outdoor: outdoorOf(site, floor, floorId),
      })
    // The draws depend on project, index and word, so two settings that ask for the same word get
    // related results.
    const dice = (what: string) => chance(site.id, i, what)
    // Squaring pulls draws towards the start of the list: 0.5 becomes 0.25, which is index 2, the
    // duct unit.
    const type = TYPES[Math.floor(dice('type') ** 2 * TYPES.length)]!
    const nid = `n${site.id}-${i + 1}`
    const [room, local] = ROOMS[i % ROOMS.length]!
    const place = `${floor + 1}.${String((i % perFloor) + 1).padStart(2, '0')}`
    const aside = i % 37 === 5
    const number = `${site.code}-${String(i + 1).padStart(5, '0')}`
    // A groupId of 0 leaves one unit in fifty outside the floor groups, though its systemId still
    // names the floor's system. Index 11 fits both wear conditions and gets 'now', as that one is
    // tested first.
    units.set(nid, {
      family: indoor,
      nid,
      siteId: site.id,
      // some were never named after they were installed
      name:
        i % 89 === 60
          ? number
          : named(site, [
              `${room} ${place}${aside ? ', north side by the window' : ''}`,
              `${place}${local}${aside ? '北侧靠窗备用机柜区' : ''}`,
            ]),
      number,
      type,
      groupId: i % 50 === 49 ? 0 : floorId,
      systemId: `vrf-${site.id}-${floor + 1}`,
      settings: firstSettings(abilities, type.code, dice),
      since: began,
      from: 19 + dice('room') * 9,
      offline: i % 41 === 17,
      wear: new Wear(nid, indoor.faults, i % 53 === 11 ? 'now' : i % 9 === 2 ? 'at times' : 'never'),
      vip: i % 97 === 3,
      always: room === 'Server room',
    })
  }
}

/**
 * The outdoor family copies this object and replaces only some fields, so a change to the
 * functions here reaches it too.
 */
export const indoor: Family = {
  id: 'indoor',
  abilities,
  scenes: ['single', 'batch', 'quick', 'schedule'],
  faults: [
    {
      code: 'E1',
      level: '1',
      name: 'Communication between indoor and outdoor unit is interrupted',
      cn: '内外机通讯中断',
    },
    { code: 'E4', level: '2', name: 'Sensor of the outdoor temperature', cn: '室外温度传感器故障' },
    { code: 'P5', level: '4', name: 'Filter due for cleaning', cn: '滤网需要清洗' },
  ],
  held(unit, controls) {
    // Comes before the locks because the type can never gain this lock, whatever state the unit is
    // in. Values may arrive as numbers, hence the String.
    if (unit.type.code !== DUCT && controls.some(({ name, value }) => name === 'lockMode' && String(value) === '3'))
      return { because: 'type', words: ['The unit has no such lock', '设备不支持锁定送风'] }
    // Judges the settings as they would be after the command, so a command may lift a lock and
    // change the locked value in one go.
    return brokenLock(unit, controls)
  },
  // The mode has to be put right first, because the fan lock and the temperature range depend on
  // it. A unit cooling at 29 that gets lockMode '2' goes to mode '3' and then down to 28.
  obeyed: (unit) => keepToLocks(unit, ['runMode', 'hrv_runMode', 'fan7SpeedSetting'], RANGES),
  // Ignores onOff and offline, so the caller must know whether the unit runs. Cooling with energy
  // saving gives 0.19 × 0.85 = 0.1615.
  power: ({ settings }) => (settings.runMode === '1' ? 0.05 : 0.19) * (settings.isEconomicRunning === '1' ? 0.85 : 1),
  usual: 3.4,
  // The temperature that the room drifts towards. Moving air alone does not count as working, so
  // the setting has no effect in mode '1'.
  aim({ nid, settings: { onOff, runMode, tempSetting }, offline }) {
    const works = onOff === '1' && !offline && runMode !== '1'
    // The room stops a little short of the setting: cooling at 23 aims at 23.6, heating at 22 aims
    // at 21.6. An idle unit gets a value of its own between 20 and 28, drawn from its nid.
    return works ? Number(tempSetting) + (runMode === '3' ? -0.4 : 0.6) : 20 + chance(nid, 'idle') * 8
  },
  fill,
}
addFamily(indoor)

/** Outdoor units take no commands and are in no list of units. They only have faults. */
const outdoor: Family = {
  ...indoor,
  id: 'outdoor',
  abilities: {},
  scenes: [],
  faults: [
    { code: 'H5', level: '2', name: 'One of the compressors is held by its protection', cn: '一台压缩机保护停机' },
    { code: 'F3', level: '2', name: 'Sensor of the heat exchanger', cn: '换热器温度传感器故障' },
  ],
}

/**
 * Lists the switches only. The limits and lockFan7Speed start with values such as '22' and '3'
 * even when nothing is locked, so with them here units would count as locked from the start.
 */
const LOCKS = [
  'lockOn',
  'lockOff',
  'lockMode',
  'hrv_lockMode',
  'isLockCoolingTempLower',
  'isLockHeatingTempUpper',
  'lockFanSpeed',
  'lockRemoteController',
  'lockLineController',
]
/**
 * A lock that the type does not have is missing from the settings and counts as '0'.
 */
export const isLocked = (unit: Unit) => LOCKS.some((name) => (unit.settings[name] ?? '0') !== '0')

export function record(unit: Unit): IndoorUnitDetail {
  const { settings, type } = unit
  const fault = faultOf(unit)
  // A setting that the unit lacks gives an object with an undefined value, not a missing field.
  const value = (name: string) => ({ value: settings[name] })
  // One reading serves both roomTemp and t1Temp, so the two cannot differ.
  const room = tenths(warmthOf(unit))
  // Without a fault there is no standby time, and zero hours are left out as well, since
  // backupLeftTime tests for truth.
  const standby = fault && standbyHours(fault)
  // The isSupport fields differ in kind: a number for energy saving, a string for the presence
  // sensor, a boolean for the fan lock. A picture of the unit itself goes before that of its type.
  return {
    nid: unit.nid,
    name: unit.name,
    deviceNo: unit.number,
    status: statusOf(unit),
    controllable: !unit.offline,
    indoorType: type.code,
    vrfIndoorTypeName: type.name,
    modelId: 'zef-v6',
    onOff: value('onOff'),
    runMode: value('runMode'),
    tempSetting: value('tempSetting'),
    roomTemp: { value: room },
    t1Temp: { value: room },
    humidity: { value: tenths(40 + chance(unit.nid, 'wet') * 25) },
    dehumiditySetting: value('dehumiditySetting'),
    lock: { value: isLocked(unit) ? '1' : '0' },
    lockOn: value('lockOn'),
    lockOff: value('lockOff'),
    enableEconomic: Number(settings.isEconomicRunning),
    humanSensorSetting: settings.humanSensorSetting,
    vipIndoor: { value: unit.vip ? '1' : '0' },
    errorCode: fault ? { value: fault.code, name: fault.name } : {},
    errorCodeLevel: fault?.level ?? '',
    errorCodeId: fault?.id ?? '',
    backupLeftTime: standby ? String(standby) : undefined,
    deviceOssIcon: { url: `/static/device/${unit.picture ?? type.picture}.png` },
    isSupportEconomicRunning: type.code === '13' ? 0 : 1,
    isSupportHumanSensor: type.code === '1' ? '1' : '0',
    isSupportLockWindMode: type.code === DUCT,
    tempSettingLimit: { min: 16, max: 30 },
  }
}
