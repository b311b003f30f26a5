/*
 * Makes up the heat pumps of a site, for heating, for hot water and as modules, and registers them
 * as the family commercialHeatPump. What a model can do is set by its code, which the abilities
 * name in their lists, and by its field does, from which fill draws the first mode. A command goes
 * through held, which looks at the unit's state and faults and then leaves the values to unfit.
 * After a command, obeyed brings the other state of the unit into line with the new settings.
 * RANGES ties these together: the limits offered, the first temperatures, the refusals and the
 * correction all come from it.
 */
import type { MasterType } from '../../src/api/calls/heatPump'
import { chance, now } from '../core/clock'
import {
  addFamily,
  LOCK,
  ON_OFF,
  type Ability,
  type Family,
  type Building,
  type Refusal,
  type Settings,
  type Unit,
  type Words,
} from '../model/machines'
import { faultOf, firstGroup, firstSettings, named } from './units'
import { Wear } from '../model/wear'

interface Model {
  /** by this code `abilities` tells which models know a command */
  code: string
  /**
   * Also the key into NAMES, from which a unit gets its name.
   */
  master: MasterType
  name: string
  cn: string
  picture: string
  modelId: string
  /** 1 cools and heats, 5 only heats, 9 makes hot water */
  does: 1 | 5 | 9
  /** several pumps can make hot water together */
  joins?: boolean
  /**
   * A second code for the same model. Abilities that are only for JOINED name none of the codes in
   * MODELS, so this is their link to the model.
   */
  also?: string
}

/** One system of heat pumps: the master stands in the lists, further outdoor units work behind it. */
export interface HeatPump extends Unit {
  /**
   * Narrower than in a plain unit, so that does, joins and master can be read once isHeatPump has
   * told the two apart.
   */
  type: Model
  /** the outdoor units behind the master */
  slaves: { nid: string; name: string }[]
  /** takes commands from the cloud; others are run on site */
  managed: boolean
  /** out of service */
  stopped: boolean
  /** on standby while it is off: it may start by itself */
  ready: boolean
  /** why it is offline, if the gateway knows */
  cause?: string
}

/** Pumps that make hot water together are known by this type too, which has commands of its own. */
export const JOINED = 'R8(140K2/140K3)_outdoor'

/**
 * fill picks from this list by position, so a new model belongs at the end; put elsewhere, it
 * would shift the mix of models in every building.
 */
const MODELS: readonly Model[] = [
  {
    code: 'coolingHeating',
    master: 'heatingUnit',
    name: 'Heat pump',
    cn: '采暖机',
    picture: 'heat-pump',
    modelId: 'hp:heating:2',
    does: 1,
  },
  {
    code: 'heating',
    master: 'heatingUnit',
    name: 'Heat pump, heating only',
    cn: '单热采暖机',
    picture: 'heat-pump',
    modelId: 'hp:heating:1',
    does: 5,
  },
  {
    code: 'heatingWater',
    master: 'heatingWaterUnit',
    name: 'Water heater',
    cn: '热水机',
    picture: 'hot-water',
    modelId: 'hp:water:1',
    does: 9,
  },
  {
    code: 'heatingWaterJoined',
    master: 'heatingWaterUnit',
    name: 'Water heater, several pumps',
    cn: '多机热水机',
    picture: 'hot-water',
    modelId: 'b07c5e2d41f84a6c9d3e6a815f2c7041',
    does: 9,
    joins: true,
    also: JOINED,
  },
  {
    code: 'module',
    master: 'moduleUnit',
    name: 'Module unit',
    cn: '模块机',
    picture: 'module',
    modelId: 'hp:module:1',
    does: 1,
  },
  {
    code: 'moduleJoined',
    master: 'moduleUnit',
    name: 'Module unit, several pumps',
    cn: '多机模块机',
    picture: 'module',
    modelId: '4e1fa96c83d24b57a0c86b3d9e75f112',
    does: 1,
    joins: true,
    also: JOINED,
  },
]

/** The types by which the app asks for the commands to many units: one for each master type. */
export const SETS = ['coolingHeating', 'heatingWater', 'module']

/**
 * These three lists repeat by code what does says by number: COOLS are the models with 1, HEATS
 * adds the one with 5, and WATER has those with 9. They must agree, as fill draws the mode by the
 * number while unfit refuses by the lists.
 */
const COOLS = ['coolingHeating', 'module', 'moduleJoined']
const HEATS = [...COOLS, 'heating']
const WATER = ['heatingWater', 'heatingWaterJoined']

/** The water temperatures that each mode allows. */
export const RANGES: Readonly<Record<string, readonly [min: number, max: number]>> = {
  2: [5, 20],
  3: [25, 60],
  4: [30, 65],
}
const rangeOf = ([min, max]: readonly [number, number]) => ({ min, max, step: 1 })
/**
 * A bound that is only read: it is carried as the value of a hidden ability. The lower one for
 * cooling is "5", the start of RANGES for mode 2.
 */
const limit = (value: number, only: readonly string[]): Ability => ({
  title: ['Limit', '限值'],
  only,
  readOnly: true,
  more: { value: String(value), unit: '℃', isShow: false },
})

/**
 * The lists beside the labels of modeSetting are not only for show: unfit reads them to refuse a
 * mode that the model lacks. T5s has limits of its own, 30 to 70, and is not bound by RANGES.
 */
const abilities: Family['abilities'] = {
  onOff: {
    title: ['Power', '开关机'],
    labels: ON_OFF,
    only: [...HEATS, ...WATER],
    more: {
      value: '1',
      lockConfig: JSON.stringify([
        { name: 'lockOff', lockSetMapping: { 1: '0' } },
        { name: 'lockOn', lockSetMapping: { 1: '1' } },
      ]),
    },
  },
  modeSetting: {
    title: ['Run mode', '运行模式'],
    labels: [
      ['2', 'Cool', '制冷', COOLS],
      ['3', 'Heat', '制热', HEATS],
      ['4', 'Hot water', '制热水', WATER],
    ],
    only: [...HEATS, ...WATER],
  },
  tempSetting: {
    title: ['Water temperature', '设定水温'],
    only: [...HEATS, ...WATER],
    more: {
      unit: '℃',
      relateCtrl: [
        {
          fromCtrlName: 'modeSetting',
          value: Object.entries(RANGES).map(([masterValue, range]) => ({ masterValue, limit: rangeOf(range) })),
        },
      ],
    },
  },
  waterLevelSetting: {
    title: ['Water level', '设定水位'],
    labels: ['25', '50', '75', '100'].map((level, i) => [String(i + 1), level, level] as const),
    only: ['heatingWater'],
    more: { value: '3', unit: '%' },
  },
  recycleWaterTempSetting: {
    title: ['Circulating water temperature', '循环水温度'],
    only: WATER,
    first: '10',
    more: { value: '10', unit: '℃', limit: rangeOf([4, 15]) },
  },
  coolingTempLowerLimit: limit(RANGES[2]![0], COOLS),
  coolingTempUpperLimit: limit(RANGES[2]![1], COOLS),
  heatingTempLowerLimit: limit(RANGES[3]![0], HEATS),
  heatingTempUpperLimit: limit(RANGES[3]![1], HEATS),
  heatWaterTempLowerLimit: limit(RANGES[4]![0], WATER),
  heatWaterTempUpperLimit: limit(RANGES[4]![1], WATER),
  cyWaterTempLowerLimit: limit(4, WATER),
  cyWaterTempUpperLimit: limit(15, WATER),
  // set at the wired controller
  lockOn: { title: ['Stays on', '锁定开机'], labels: LOCK, only: HEATS, readOnly: true },
  lockOff: { title: ['Stays off', '锁定关机'], labels: LOCK, only: HEATS, readOnly: true },
  isOnMultiPumpHotWater: { title: ['Hot water of several pumps', '多泵制热水'], labels: ON_OFF, only: [JOINED] },
  T5s: {
    title: ['Hot water temperature of several pumps', '多泵制热水设定温度'],
    only: [JOINED],
    first: '55',
    more: {
      unit: '℃',
      limit: rangeOf([30, 70]),
      isShow: false,
      showRuleScript: 'unit.isMultiPumpHotWater == "1"',
    },
  },
  hotWaterTempLowerLimit: limit(30, [JOINED]),
  hotWaterTempUpperLimit: limit(70, [JOINED]),
}

/**
 * The position in this list, times ten, becomes part of the group's id, so the order decides which
 * id a place has.
 */
const PLACES: readonly Words[] = [
  ['Boiler-house', '锅炉房'],
  ['Roof', '屋顶'],
  ['North-wing', '北翼'],
]
/**
 * The English names end in a space because fill puts the number straight after them.
 */
const NAMES: Record<MasterType, Words> = {
  heatingUnit: ['Heating ', '采暖机组'],
  heatingWaterUnit: ['Hot water ', '热水机组'],
  moduleUnit: ['Module ', '模块机组'],
}

function fill({ site, units, groups }: Building, many: number) {
  // With this offset the ids used are 50, 51, 52, 60 and 70 above the first group of the site,
  // well below the 1500 at which the fan coils begin.
  const first = firstGroup(site) + 50
  const partition = (id: number, name: string, parentId = 0) =>
    groups.set(id, { family: 'commercialHeatPump', id, parentId, level: parentId ? 2 : 1, name })
  // Steps of ten leave room for circuits between two places; the first place has two of them, made
  // next.
  for (const [i, words] of PLACES.entries()) partition(first + i * 10, named(site, words))
  for (const i of [1, 2]) partition(first + i, named(site, [`Circuit-${i}`, `${i}号回路`]), first)
  // The two circuits, the roof and the north wing. The boiler house itself is left out, as its
  // units stand in its circuits.
  const homes = [first + 1, first + 2, first + 10, first + 20]
  for (let i = 0; i < many; i++) {
    const dice = (what: string) => chance(site.id, 'heat pump', i, what)
    const nid = `n${site.id}-h${i + 1}`
    // The inner list holds positions in MODELS. Each model comes up within the first eight units,
    // and the first model three times; the unit at position 3 gets entry 4, the module unit.
    const type = MODELS[[0, 2, 0, 4, 1, 0, 3, 5][i % 8]!]!
    // Follows what the model can do, so that no unit starts in a mode that unfit would refuse: hot
    // water for 9, cooling for a quarter of the draws for 1, and heating for the rest, which
    // includes 5.
    const mode = type.does === 9 ? '4' : type.does === 1 && dice('mode') < 0.25 ? '2' : '3'
    const name = `${named(site, NAMES[type.master])}${i + 1}`
    // The first temperature stays at least two degrees inside this range. For heating, 25 to 60, a
    // draw of 0.5 gives 25 + 2 + 15 = 42.
    const range = RANGES[mode]!
    // Positions 8, 21, 34 and so on. The cause goes round with them: none known for 8, OTHER for
    // 21, POWER for 34.
    const offline = i % 13 === 8
    // Run on site: such a unit starts switched off unless it is locked on, and it may be out of
    // service.
    const local = i % 15 === 7
    // Locked on at the wired controller. It must then be running, so this goes before the other
    // conditions for onOff.
    const locked = i % 29 === 20
    // Switched off but ready, so that some units are on standby whatever the dice say.
    const waits = i % 14 === 5
    // The settings after the spread replace what firstSettings gave, so their order matters. A
    // model with joins gets at least one slave: when the draw gives 0, the number 1 steps in.
    // Other models may stand alone, and none has more than three.
    const unit: HeatPump = {
      family: heatPump,
      nid,
      siteId: site.id,
      name,
      number: `HP${site.id}${String(i + 1).padStart(4, '0')}`,
      type,
      groupId: i % 11 === 10 ? 0 : homes[i % homes.length]!,
      systemId: '',
      settings: {
        ...firstSettings(abilities, type.code, dice),
        onOff: locked || (!local && !waits && dice('on') < 0.7) ? '1' : '0',
        modeSetting: mode,
        tempSetting: String(range[0] + 2 + Math.floor(dice('temp') * (range[1] - range[0] - 4))),
        waterLevelSetting: String(2 + Math.floor(dice('level') * 3)),
        lockOn: locked ? '1' : '0',
        lockOff: '0',
        isOnMultiPumpHotWater: type.joins && dice('joined') < 0.5 ? '1' : '0',
      },
      since: now() - 6 * 3_600_000,
      from: 20 + dice('water') * 20,
      offline,
      wear: new Wear(nid, heatPump.faults, i % 9 === 4 ? 'now' : i % 4 === 2 ? 'at times' : 'never'),
      vip: i % 17 === 3,
      slaves: Array.from({ length: Math.floor(dice('slaves') * 4) || Number(!!type.joins) }, (_, n) => ({
        nid: `${nid}.${n + 1}`,
        name: `${name}-${n + 1}`,
      })),
      managed: !local,
      stopped: local && dice('stopped') < 0.5,
      ready: waits || dice('ready') < 0.3,
      cause: offline ? [undefined, 'OTHER', 'POWER'][Math.floor(i / 13) % 3] : undefined,
    }
    units.set(nid, unit)
  }
}

/** Faults with which a unit works on and obeys. */
const HARMLESS = ['E3', 'E6', '1E5', '2E5']

/** Why a unit without a fault cannot carry out a command. */
function unfit({ type, settings }: HeatPump, { onOff, modeSetting, tempSetting }: Settings): Refusal | undefined {
  // Switching on is stopped by lockOff and switching off by lockOn. The values must be strings
  // here: "0" counts as present, while the number 0 would skip the check.
  if (onOff && settings[onOff === '1' ? 'lockOff' : 'lockOn'] === '1')
    return { because: 'state', words: ['The power is locked on site', '开关机已锁定'] }
  // The fourth part of a label lists the models that have this mode. Without a mode in the command
  // no label is found, and the check is passed.
  const only = abilities.modeSetting!.labels!.find(([val]) => val === modeSetting)?.[3]
  if (only && !only.includes(type.code))
    return { because: 'type', words: ['The unit has no such mode', '机组不支持该模式'] }
  // Takes the mode of the same command before the present one: mode 3 with 22 degrees is refused
  // even on a cooling unit, as heating begins at 25.
  const [coldest, warmest] = RANGES[modeSetting ?? settings.modeSetting!] ?? [-Infinity, Infinity]
  // If the command has no temperature, both comparisons are with NaN and therefore false. A change
  // of mode alone thus passes, and obeyed corrects the temperature later.
  if (Number(tempSetting) < coldest || Number(tempSetting) > warmest)
    return { because: 'mode', words: ['The mode has no such temperature', '超出该模式的温度范围'] }
  return undefined
}

/**
 * fill and isHeatPump refer to this very object, so a copy of it would not be recognized as a heat
 * pump.
 */
export const heatPump: Family = {
  id: 'commercialHeatPump',
  abilities,
  scenes: ['single', 'hp_batch', 'hp_schedule'],
  faults: [
    { code: 'P0', level: '1', name: 'Pressure of the refrigerant is too high', cn: '高压保护' },
    { code: 'E8', level: '1', name: 'No flow of water', cn: '水流开关故障' },
    { code: 'E3', level: '2', name: 'Sensor of the water temperature at the outlet', cn: '总出水温度传感器故障' },
    { code: '1E5', level: '3', name: 'Sensor at the condenser', cn: '冷凝器温度传感器故障' },
    { code: 'Pb', level: '4', name: 'Frost protection is at work', cn: '系统防冻运行' },
  ],
  // Goes from the unit to the command: who runs it, then its fault, then the values. An empty list
  // of controls still meets the first two checks, which is how obeys asks whether the unit takes
  // commands at all.
  held(unit, controls) {
    if (!isHeatPump(unit)) return undefined
    if (!unit.managed) return { because: 'state', words: ['The unit is run on site', '机组由现场控制'] }
    const fault = faultOf(unit)
    // Of the faults listed above, P0 and E8 stop a command. E3 and 1E5 pass as harmless, and Pb
    // passes because level 4 is only a warning.
    if (fault && fault.level !== '4' && !HARMLESS.includes(fault.code))
      return { because: 'state', words: [`The unit has the fault ${fault.code}`, `机组故障 ${fault.code}`] }
    // Makes strings of all values, which unfit relies on to tell "0" from a value that is absent.
    return unfit(unit, Object.fromEntries(controls.map(({ name, value }) => [name, String(value)])))
  },
  // Counts on the new values being in the settings already: the range is looked up by the mode
  // found there, not by the one in the controls.
  obeyed(unit, controls) {
    const { settings } = unit
    const isOff = controls.some(({ name, value }) => name === 'onOff' && String(value) === '0')
    // whoever switches a unit off does not want it to start by itself
    if (isHeatPump(unit) && isOff) unit.ready = false
    // a new mode brings the water temperature into its range
    const [coldest, warmest] = RANGES[settings.modeSetting!] ?? [-Infinity, Infinity]
    // A unit that cooled at 12 and now heats goes to 25, the lowest for heating. A temperature
    // inside the range stays as it is.
    settings.tempSetting = String(Math.min(warmest, Math.max(coldest, Number(settings.tempSetting))))
  },
  // The master and each slave take the same: with two slaves it is 3.4 × 3 = 10.2 kW.
  power: (unit) => 3.4 * (isHeatPump(unit) ? 1 + unit.slaves.length : 1),
  usual: 52,
  aim({ nid, offline, settings: { onOff, modeSetting, tempSetting } }) {
    // The water of a unit that is off or offline goes to a value from 14 to 22, drawn by the
    // unit's id.
    if (onOff !== '1' || offline) return 14 + chance(nid, 'idle') * 8
    // Settles a little short of the setting: cooling at 10 gives 10.6, while heating or hot water
    // at 55 gives 54.2.
    return Number(tempSetting) + (modeSetting === '2' ? 0.6 : -0.8)
  },
  fill,
}
// Done on loading, so a project of the kind heatPump finds its family by id only after this module
// has been imported.
addFamily(heatPump)

/**
 * Compares the object and not the id. After it the fields that only heat pumps have, such as
 * slaves and managed, can be read.
 */
export const isHeatPump = (unit: Unit): unit is HeatPump => unit.family === heatPump
/** Takes a command now: is online, run from the cloud, and without a fault that stops it. */
export const obeys = (unit: Unit) => !unit.offline && !heatPump.held!(unit, [])
