import type { GroupNode, IndoorUnitDetail } from '../../src/api/calls/devices'
import { chance, now } from '../core/clock'
import type { Site } from '../projects'

/** What a unit is set to. The measured values follow from it with time. */
export type Settings = Record<string, string>

export interface Unit {
  nid: string
  siteId: string
  name: string
  number: string
  type: { code: string; name: string; picture: string }
  groupId: number
  systemId: string
  settings: Settings
  /** when the settings last changed, and how warm the room was then */
  since: number
  from: number
  offline: boolean
  /** a fault with its code; "4" is only a warning */
  fault?: { code: string; level: string; name: string }
  vip: boolean
}

export interface Group {
  id: number
  parentId: number
  level: number
  name: string
}

export interface Building {
  site: Site
  units: Map<string, Unit>
  groups: Map<number, Group>
  systems: { nid: string; name: string }[]
}

const TYPES = [
  { code: '1', name: 'Four-way cassette', picture: 'cassette' },
  { code: '2', name: 'One-way cassette', picture: 'cassette-one-way' },
  { code: '3', name: 'Duct unit', picture: 'duct' },
  { code: '4', name: 'Wall unit', picture: 'wall' },
  { code: '5', name: 'Ceiling unit', picture: 'ceiling' },
  { code: '6', name: 'Floor unit', picture: 'floor' },
  { code: '13', name: 'Fresh-air unit', picture: 'fresh-air' },
  { code: '26', name: 'DX air handler', picture: 'air-handler' },
]
const ROOMS = [
  'Office',
  'Meeting room',
  'Corridor',
  'Open space',
  'Kitchenette',
  'Server room',
  'Archive',
  'Print room',
  'Reception',
  'Lounge',
]
const FAULTS = [
  { code: 'E1', level: '1', name: 'Communication between indoor and outdoor unit is interrupted' },
  { code: 'E4', level: '2', name: 'Sensor of the outdoor temperature' },
  { code: 'P5', level: '4', name: 'Filter due for cleaning' },
]

const buildings = new Map<string, Building>()
export const forgetBuildings = () => buildings.clear()

/** A building is made when somebody first looks at it, and it is always the same one. */
export function buildingOf(site: Site): Building {
  const known = buildings.get(site.id)
  if (known) return known
  const units = new Map<string, Unit>()
  const groups = new Map<number, Group>()
  const systems: Building['systems'] = []
  const began = now() - 6 * 3_600_000
  const perFloor = site.size > 1000 ? 100 : 20
  for (let i = 0; i < site.size; i++) {
    const floor = Math.floor(i / perFloor)
    const tower = Math.floor(floor / 10)
    const towerId = 100 + tower
    const floorId = 1000 + floor
    if (!groups.has(towerId))
      groups.set(towerId, { id: towerId, parentId: 0, level: 1, name: `Tower ${'ABCDEFGHIJ'[tower] ?? tower + 1}` })
    if (!groups.has(floorId))
      groups.set(floorId, { id: floorId, parentId: towerId, level: 2, name: `Floor ${floor + 1}` })
    if (i % perFloor === 0) systems.push({ nid: `vrf-${site.id}-${floor + 1}`, name: `System ${floor + 1}` })
    const dice = (what: string) => chance(site.id, i, what)
    const type = TYPES[Math.floor(dice('type') ** 2 * TYPES.length)]!
    const on = dice('on') < 0.78
    const mode =
      type.code === '13' ? '2' : dice('mode') < 0.55 ? '2' : dice('mode') < 0.85 ? '3' : dice('mode') < 0.93 ? '1' : '6'
    const nid = `n${site.id}-${i + 1}`
    const target = mode === '3' ? 21 + Math.floor(dice('temp') * 4) : 22 + Math.floor(dice('temp') * 5)
    units.set(nid, {
      nid,
      siteId: site.id,
      name: `${ROOMS[i % ROOMS.length]} ${floor + 1}.${String((i % perFloor) + 1).padStart(2, '0')}${i % 37 === 5 ? ', north side by the window' : ''}`,
      number: `${site.code}-${String(i + 1).padStart(5, '0')}`,
      type,
      groupId: i % 50 === 49 ? 0 : floorId,
      systemId: `vrf-${site.id}-${floor + 1}`,
      settings: {
        onOff: on ? '1' : '0',
        runMode: mode,
        tempSetting: String(target),
        fan7SpeedSetting: String(1 + Math.floor(dice('fan') * 8)),
        swingUpDown: '1',
        dehumiditySetting: '50',
        lockOn: '0',
        lockOff: '0',
        lockMode: dice('lock') < 0.04 ? '1' : '0',
        isLockCoolingTempLower: dice('lock') < 0.12 ? '1' : '0',
        lockCoolingTempLowerLimit: '22',
        isLockHeatingTempUpper: '0',
        lockHeatingTempUpperLimit: '26',
        lockFanSpeed: '0',
        lockFan7Speed: '3',
        lockRemoteController: dice('remote') < 0.05 ? '1' : '0',
        lockLineController: '0',
        isEconomicRunning: dice('eco') < 0.2 ? '1' : '0',
        humanSensorSetting: '0',
        humanSensorNomanTime: '15',
        humanSensorDiffTemp: '2',
        nomanStopDelayTimeSetting: '15',
      },
      since: began,
      from: 19 + dice('room') * 9,
      offline: i % 41 === 17,
      fault: i % 53 === 11 ? FAULTS[Math.floor(dice('fault') * 3)] : undefined,
      vip: i % 97 === 3,
    })
  }
  const made = { site, units, groups, systems }
  buildings.set(site.id, made)
  return made
}

const HALF_HOUR = 1_800_000
/** A room drifts towards what its unit is set to, or towards the weather. */
export function roomOf(unit: Unit): number {
  const { onOff, runMode, tempSetting } = unit.settings
  const works = onOff === '1' && !unit.offline && runMode !== '1'
  const aim = works ? Number(tempSetting) + (runMode === '3' ? -0.4 : 0.6) : 20 + chance(unit.nid, 'idle') * 8
  return aim + (unit.from - aim) * Math.exp(-(now() - unit.since) / HALF_HOUR)
}

export function change(unit: Unit, controls: readonly { name: string; value: string | number }[]) {
  unit.from = roomOf(unit)
  unit.since = now()
  for (const { name, value } of controls) unit.settings[name === 'hrv_runMode' ? 'runMode' : name] = String(value)
}

/** "0" offline, "1" running, "2" fault, "3" off */
export function statusOf(unit: Unit): string {
  if (unit.offline) return '0'
  if (unit.fault && unit.fault.level !== '4') return '2'
  return unit.settings.onOff === '1' ? '1' : '3'
}

const LOCKS = [
  'lockOn',
  'lockOff',
  'lockMode',
  'isLockCoolingTempLower',
  'isLockHeatingTempUpper',
  'lockFanSpeed',
  'lockRemoteController',
  'lockLineController',
]
export const isLocked = (unit: Unit) => LOCKS.some((name) => unit.settings[name] !== '0')

const round = (value: number) => Math.round(value * 10) / 10

export function record(unit: Unit): IndoorUnitDetail {
  const { settings, type, fault } = unit
  const value = (name: string) => ({ value: settings[name] })
  const room = round(roomOf(unit))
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
    humidity: { value: round(40 + chance(unit.nid, 'wet') * 25) },
    dehumiditySetting: value('dehumiditySetting'),
    lock: { value: isLocked(unit) ? '1' : '0' },
    enableEconomic: Number(settings.isEconomicRunning),
    humanSensorSetting: settings.humanSensorSetting,
    vipIndoor: { value: unit.vip ? '1' : '0' },
    errorCode: fault ? { value: fault.code, name: fault.name } : {},
    errorCodeLevel: fault?.level ?? '',
    errorCodeId: fault ? `f-${unit.nid}` : '',
    deviceOssIcon: { url: `/static/device/${type.picture}.png` },
    isSupportEconomicRunning: type.code === '13' ? 0 : 1,
    isSupportHumanSensor: type.code === '1' ? '1' : '0',
    isSupportLockWindMode: type.code === '3',
    tempSettingLimit: { min: 16, max: 30 },
  }
}

/** The groups as a tree with their units; units without a group stand under a number below 0. */
export function tree({ groups, units }: Building, withLoose: boolean): GroupNode[] {
  const of = (groupId: number) =>
    [...units.values()]
      .filter((unit) => unit.groupId === groupId)
      .map((unit) => ({
        deviceNid: unit.nid,
        deviceName: unit.name,
        deviceSn: unit.number,
        vrfIndoorTypeName: unit.type.name,
      }))
  const node = (group: Group): GroupNode => {
    const children = [...groups.values()].filter(({ parentId }) => parentId === group.id).map(node)
    const own = of(group.id)
    return {
      ...group,
      children,
      groupDeviceDtoList: own,
      deviceTotal: own.length + children.reduce((sum, one) => sum + one.deviceTotal, 0),
    }
  }
  const roots = [...groups.values()].filter(({ parentId }) => !parentId).map(node)
  const loose = withLoose ? of(0) : []
  return loose.length
    ? [
        {
          id: -1,
          parentId: 0,
          level: 1,
          name: 'Ungrouped',
          children: [],
          groupDeviceDtoList: loose,
          deviceTotal: loose.length,
        },
        ...roots,
      ]
    : roots
}
