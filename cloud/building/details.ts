/*
 * Answers questions about single indoor units and takes changes to their names and pictures.
 * Handlers that are given a `nid` first turn it into a unit through `unitFor`, then build the
 * answer from the unit, its building and its site. Figures that the model does not hold, such as
 * serial numbers and sizes, are drawn from `chance` with the unit's id as seed. Importing the
 * module is enough to register the handlers, while `inWords`, `installed` and `detail` can also be
 * used from elsewhere.
 */
import type { IndoorUnitDetail } from '../../src/api/calls/devices'
import { chance, localText } from '../core/clock'
import { listIn, refuse, say, serve } from '../core/serve'
import { dictionaries } from '../dictionaries'
import { needsFor, rightsWith, sites } from '../projects'
import { abilities } from './commands'
import { nameIn, unitFor } from './find'
import { gatewayOf, outdoorNumber, record, TYPES } from './indoor'
import { buildingOf, rename, statusOf } from './units'
import type { Group, Unit } from '../model/machines'

/**
 * The number between the first two hyphens of the id; 0 if there is none or it is not a number.
 */
const indexOf = (unit: Unit) => Number(unit.nid.split('-')[1]) || 0
/**
 * Ten digits after the prefix, padded on the left: a chance of 0.03125 gives `IDU0312500000`. It
 * relies on `chance` giving the same number for the same arguments, so that a unit keeps its
 * serial number from one answer to the next.
 */
const barcode = (unit: Unit, what: string) =>
  `${what}${String(Math.floor(chance(unit.nid, what) * 1e10)).padStart(10, '0')}`

/** The groups above a unit, from the top down. */
function groupsOf(unit: Unit): Group[] {
  const { groups } = buildingOf(sites.get(unit.siteId)!)
  const path: Group[] = []
  // Climbs from parent to parent and puts each in front, until an id is not among the groups. A
  // unit without a group gets an empty path. The parents must not form a ring, or this would not
  // end.
  for (let group = groups.get(unit.groupId); group; group = groups.get(group.parentId)) path.unshift(group)
  return path
}

/** The state, the mode and the place of a unit in words. */
export function inWords(unit: Unit, language: 'en' | 'cn') {
  const { runMode } = unit.settings
  // Families name this command in two ways, yet the present value is read from `runMode` for both.
  // Without a matching label the name stays undefined.
  const modes = abilities(language, unit.family, unit).find(({ name }) => name === 'runMode' || name === 'hrv_runMode')
  const mode = modes?.propertyEnums?.find(({ val }) => val === runMode)
  return {
    statusName: dictionaries.deviceStatus[statusOf(unit)]![language === 'cn' ? 'zh-CN' : 'en-US'],
    runMode: { value: runMode, name: mode?.desc.i18n },
    groupList: groupsOf(unit).map(({ name, level }) => ({ name, level })),
  }
}

/** When the units of a project were installed. */
export function installed({ siteId }: Unit): string {
  // Between 200 and 1099 days before the building's start; a chance of 0.5 gives 650. The seed is
  // the project, so all its units share one date.
  const { since, site } = buildingOf(sites.get(siteId)!)
  return localText(since - (200 + Math.floor(chance(siteId, 'age') * 900)) * 86_400_000, site.zone)
}

export function detail(unit: Unit, language: 'en' | 'cn'): IndoorUnitDetail {
  // Later fields win over those spread before them. `idxDesc` runs from 0 to 63 and starts again:
  // index 64 gives 63, index 65 gives 0.
  return {
    ...record(unit),
    ...inWords(unit, language),
    sn: barcode(unit, 'IDU'),
    idxDesc: String((indexOf(unit) - 1) % 64),
    deviceModel: { value: '0' },
    isRelatedDxSystem: unit.type.code === '26' && indexOf(unit) % 2 === 0,
  }
}

/**
 * Each row holds the category in English and Chinese, then the names in the same order of
 * languages; `getCommonNames` takes them apart by position.
 */
const QUICK_NAMES = [
  ['Rooms', '房间', ['Office', 'Meeting room', 'Reception', 'Archive'], ['办公室', '会议室', '前台', '档案室']],
  ['Passages', '公共区域', ['Corridor', 'Lift lobby', 'Stairs'], ['走廊', '电梯厅', '楼梯间']],
] as const

serve({
  getDeviceByNid({ nid }, call) {
    const unit = unitFor(call, nid)
    return { ...detail(unit, call.language), ...rightsWith(call, unit) }
  },
  getIndoorDeviceParam({ nid, projectId }, call) {
    // Unlike in `getDeviceByNid`, the project is passed on to the lookup too.
    const unit = unitFor(call, nid, projectId)
    const site = sites.get(unit.siteId)!
    const { systems } = buildingOf(site)
    const { code } = unit.type
    const dx = code === '26'
    const system = systems.find((one) => one.nid === unit.systemId)
    // Six sizes from 0.8 to 3.3 HP: a chance of 0.5 gives 0.8 + 3 × 0.5 = 2.3 HP, and for type 13
    // an air volume of 920 m³/h.
    const size = 0.8 + Math.floor(chance(unit.nid, 'size') * 6) * 0.5
    return {
      groupName: groupsOf(unit)
        .map(({ name }) => name)
        .join(' '),
      outdoorName: system?.name,
      outdoorSn: system && outdoorNumber(system.nid),
      gatewaySn: gatewayOf(site),
      sn: barcode(unit, 'IDU'),
      sysSn: unit.number,
      relateDeviceCode: dx ? `AHU-${indexOf(unit)}` : undefined,
      address: String((indexOf(unit) - 1) % 64),
      indoorTypeName: say(call, unit.type.name, unit.type.cn ?? unit.type.name),
      indoorType: code,
      indoorHorses: `${size} HP`,
      airVolumePlate: code === '13' ? `${Math.round(size * 400)} m³/h` : undefined,
      lineControl: indexOf(unit) % 3 ? barcode(unit, 'WC') : undefined,
      prjRegisterTime: installed(unit),
      relateSystemIndoorHorses: dx ? '56 HP' : undefined,
    }
  },
  getCommonNames: (_ask, call) =>
    QUICK_NAMES.map(([en, cn, names, cnNames]) => ({
      category: say(call, en, cn),
      names: [...(call.language === 'cn' ? cnNames : names)],
    })),
  deviceNameUpdate({ projectId, deviceNameList }, call) {
    // The whole list is resolved, and the right to name checked for all its units, before the
    // first rename. A refusal on one entry therefore leaves all names as they were.
    const list = listIn(call, deviceNameList).map(({ nid, deviceName }) => ({
      unit: unitFor(call, nid, projectId),
      name: nameIn(call, deviceName),
    }))
    needsFor(
      call,
      list.map(({ unit }) => unit),
      'nameUnits',
    )
    for (const { unit, name } of list) rename(unit, name)
    return true
  },
  getDeviceListIcon: (_ask, call) => [
    {
      category: say(call, 'Indoor units', '室内机'),
      deviceOssIconList: TYPES.map(({ code, name, cn, picture }) => ({
        indoorType: code,
        url: `/static/device/${picture}.png`,
        name: say(call, name, cn),
      })),
    },
  ],
  updateDeviceIcon({ nid, iconId }, call) {
    const unit = unitFor(call, nid)
    needsFor(call, [unit], 'nameUnits')
    // The id is the `indoorType` that `getDeviceListIcon` lists, compared as text because it may
    // come as a number.
    const chosen = TYPES.find(({ code }) => code === String(iconId))
    // A refusal ends the call before the assignment, so the old picture stays. The unit's type
    // does not change with its picture.
    unit.picture = chosen?.picture ?? refuse(say(call, 'Please choose a picture', '请选择图片'))
    return true
  },
})
