import type { GroupNode, IndoorUnitDetail } from '../../src/api/calls/devices'
import { chance, now } from '../core/clock'
import type { Site } from '../projects'
import { standbyHours, wornBy, type Fault } from './wear'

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
  readonly fault?: Fault
  vip: boolean
  /** the picture somebody chose for it */
  picture?: string
  /** when it was switched on or off, the oldest first */
  switched?: { at: number; on: boolean }[]
  /** its name and number as a search compares them */
  words?: string
}

export interface Group {
  id: number
  parentId: number
  level: number
  name: string
  /** floor space in m² */
  area?: string
}

export interface Building {
  site: Site
  /** when somebody first looked at it */
  since: number
  units: Map<string, Unit>
  groups: Map<number, Group>
  systems: { nid: string; name: string }[]
  /** the newest id that a group was given */
  lastGroup?: number
}

export const TYPES = [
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
const buildings = new Map<string, Building>()
export const forgetBuildings = () => buildings.clear()
/** Those that somebody has looked at; the others do not exist yet. */
export const knownBuildings = () => buildings.values()

/** Ids of groups are told without their project, so each project has numbers of its own. */
const firstGroup = (site: Site) => Number(site.id) * 10_000
export const siteIdOfGroup = (id: unknown) => String(Math.floor(Number(id) / 10_000))

/** A building is made when somebody first looks at it, and it is always the same one. */
export function buildingOf({ only: _, ...site }: Site): Building {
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
    const towerId = firstGroup(site) + 100 + tower
    const floorId = firstGroup(site) + 1000 + floor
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
    const number = `${site.code}-${String(i + 1).padStart(5, '0')}`
    const fault = wornBy(nid, i % 53 === 11 ? 'now' : i % 9 === 2 ? 'at times' : 'never')
    units.set(nid, {
      nid,
      siteId: site.id,
      // some were never named after they were installed
      name:
        i % 89 === 60
          ? number
          : `${ROOMS[i % ROOMS.length]} ${floor + 1}.${String((i % perFloor) + 1).padStart(2, '0')}${i % 37 === 5 ? ', north side by the window' : ''}`,
      number,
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
      get fault() {
        return fault()
      },
      vip: i % 97 === 3,
    })
  }
  const made: Building = { site, since: now(), units, groups, systems }
  buildings.set(site.id, made)
  return made
}

const HALF_HOUR = 1_800_000
/** A room drifts towards what its unit is set to, or towards the weather. */
export function roomOf(unit: Unit, time = now()): number {
  const { onOff, runMode, tempSetting } = unit.settings
  const works = onOff === '1' && !unit.offline && runMode !== '1'
  const aim = works ? Number(tempSetting) + (runMode === '3' ? -0.4 : 0.6) : 20 + chance(unit.nid, 'idle') * 8
  return aim + (unit.from - aim) * Math.exp(-Math.max(0, time - unit.since) / HALF_HOUR)
}

export function change(unit: Unit, controls: readonly { name: string; value: string | number }[], time = now()) {
  unit.from = roomOf(unit, time)
  unit.since = time
  const before = unit.settings.onOff
  for (const { name, value } of controls) unit.settings[name === 'hrv_runMode' ? 'runMode' : name] = String(value)
  const on = unit.settings.onOff === '1'
  if (before !== unit.settings.onOff) (unit.switched ??= []).push({ at: time, on })
}

export const wordsOf = (unit: Unit) => (unit.words ??= `${unit.name}\n${unit.number}`.toLowerCase())
export function rename(unit: Unit, name: string) {
  unit.name = name
  unit.words = undefined
}
/** A unit carries its number until somebody names it. */
export const isNamed = ({ name, number }: Unit) => name !== number

/** "0" offline, "1" running, "2" fault, "3" off */
export function statusOf(unit: Unit): string {
  if (unit.offline) return '0'
  const { fault } = unit
  if (fault && fault.level !== '4') return '2'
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
  const standby = fault && standbyHours(fault)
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
    errorCodeId: fault?.id ?? '',
    backupLeftTime: standby ? String(standby) : undefined,
    deviceOssIcon: { url: `/static/device/${unit.picture ?? type.picture}.png` },
    isSupportEconomicRunning: type.code === '13' ? 0 : 1,
    isSupportHumanSensor: type.code === '1' ? '1' : '0',
    isSupportLockWindMode: type.code === '3',
    tempSettingLimit: { min: 16, max: 30 },
  }
}

/**
 * The groups as a tree with their units. With `loose`, units that stand beside groups get a node of their own:
 * -1 for those without any group, otherwise the id of their group below 0.
 */
export function tree({ groups, units }: Building, loose: boolean, looseName = 'Ungrouped'): GroupNode[] {
  const unitsIn = new Map<number, Unit[]>()
  for (const unit of units.values()) {
    const list = unitsIn.get(unit.groupId)
    if (list) list.push(unit)
    else unitsIn.set(unit.groupId, [unit])
  }
  const groupsIn = new Map<number, Group[]>()
  for (const group of groups.values()) groupsIn.set(group.parentId, [...(groupsIn.get(group.parentId) ?? []), group])
  const devices = (id: number) =>
    (unitsIn.get(id) ?? []).map((unit) => ({
      deviceNid: unit.nid,
      deviceName: unit.name,
      deviceSn: unit.number,
      vrfIndoorTypeName: unit.type.name,
    }))
  const looseNode = (id: number, parentId: number, level: number): GroupNode => {
    const own = devices(parentId)
    return { id, parentId, level, name: looseName, children: [], groupDeviceDtoList: own, deviceTotal: own.length }
  }
  const unnamed = (id: number): boolean =>
    (unitsIn.get(id) ?? []).some((unit) => !isNamed(unit)) || (groupsIn.get(id) ?? []).some((one) => unnamed(one.id))
  const node = (group: Group): GroupNode => {
    const children = (groupsIn.get(group.id) ?? []).map(node)
    const apart = loose && children.length > 0 && unitsIn.has(group.id)
    if (apart) children.unshift(looseNode(-group.id, group.id, group.level + 1))
    const own = apart ? [] : devices(group.id)
    return {
      ...group,
      code: String(group.id),
      ...(group.level === 1 && { needAiRename: unnamed(group.id) }),
      children,
      groupDeviceDtoList: own,
      deviceTotal: own.length + children.reduce((sum, one) => sum + one.deviceTotal, 0),
    }
  }
  const roots = (groupsIn.get(0) ?? []).map(node)
  return loose && unitsIn.has(0) ? [looseNode(-1, 0, 1), ...roots] : roots
}
