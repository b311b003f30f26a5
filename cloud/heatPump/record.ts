/*
 * Builds the record that the app shows for a heat pump, out of its settings, its type, its fault
 * and its place among the partitions. Nothing is stored here: temperatures, water level and
 * reporting time are worked out at each call from the clock and the weather. A slave's record
 * starts as a copy of its master's, in which its own name and numbers replace the master's and the
 * fault is blanked, so a field added to record shows up on slaves too unless slavesOf overrides
 * it.
 */
import type { HeatPumpDetail } from '../../src/api/calls/heatPump'
import { underway } from '../building/commands'
import type { HeatPump } from '../building/heatPump'
import { buildingOf, faultOf, statusOf, tenths, warmthOf } from '../building/units'
import { chance, localText, now } from '../core/clock'
import { sites } from '../projects'
import { outside } from '../weather'

const HOUR = 3_600_000

/** "2" while a unit shuts down, "3" while it starts up. */
function turning(unit: HeatPump): string {
  const onOff = underway(unit)?.controls.find(({ name }) => name === 'onOff')?.value
  // Nothing is turning if no command for onOff is underway, or if the unit already is where the
  // command wants it. With onOff '0' and a command for 1, the answer is '3'.
  if (onOff === undefined || String(onOff) === unit.settings.onOff) return ''
  return String(onOff) === '1' ? '3' : '2'
}

/** A system of heat pumps, as the app shows it by its master. */
export function record(unit: HeatPump, language: 'en' | 'cn'): HeatPumpDetail {
  const { nid, number, type, settings, slaves, offline, ready } = unit
  // The site of a unit has to exist in sites, or this throws.
  const { site, groups } = buildingOf(sites.get(unit.siteId)!)
  const partition = groups.get(unit.groupId)
  // A partition at the top has nothing above it, so its own name becomes onePartitionName and the
  // second stays undefined. One level down, the parent's name comes first and its own second.
  const above = groups.get(partition?.parentId ?? 0)
  const fault = faultOf(unit)
  const on = settings.onOff === '1'
  // Switched off, yet ready and within reach. Such a unit still shows its mode as runMode; one
  // that is off without standby shows '0'.
  const standby = !on && ready && !offline
  // One value for two places: twoTemp for everything but a tank, t5 for tanks and module units.
  const water = tenths(warmthOf(unit))
  // Sets the sign of the gap between twiTemp and twoTemp while the unit runs: cooling with 7 going
  // out shows 11.5 coming in, another mode with 45 shows 40.5. A unit that is off shows the same
  // value twice.
  const cools = settings.modeSetting === '2'
  // A setting of '3' becomes 75. The waterLevel shown is drawn from the unit and the current hour,
  // so its inputs stay the same until the next hour begins; with a chance between 0 and 1 it lies
  // from 64 to 75 here.
  const level = Number(settings.waterLevelSetting) * 25
  const tank = type.does === 9
  // Takes both a type that can be joined and the switch being on; otherwise the number of joined
  // units is 0, however many slaves there are.
  const joined = !!type.joins && settings.isOnMultiPumpHotWater === '1'
  const say = (en: string, cn: string) => (language === 'cn' ? cn : en)
  // Sizes count the master too: two slaves make parallelUnitNum 3, a capacity of '30' and a
  // prdModel that ends in 80. An offline unit reports the time in unit.since, any other the
  // current minute without its seconds.
  return {
    nid,
    sysId: `s${nid.slice(1)}`,
    name: unit.name,
    sn: number,
    gatewaySn: `GW${number}`,
    masterType: type.master,
    productType: type.code,
    modelId: type.modelId,
    status: Number(statusOf(unit)),
    onOff: on ? '1' : '0',
    onOffDesc: turning(unit),
    standby,
    runMode: on || standby ? settings.modeSetting! : '0',
    modeSetting: settings.modeSetting!,
    tempSetting: Number(settings.tempSetting),
    ...(!tank && { twoTemp: water, twiTemp: tenths(water + (on ? (cools ? 4.5 : -4.5) : 0)) }),
    t4Temp: tenths(outside(now(), site.zone)),
    ...((tank || type.master === 'moduleUnit') && { t5: water }),
    ...(type.code === 'heatingWater' && {
      waterLevelSetting: level,
      waterLevel: Math.round(level * (0.85 + 0.15 * chance(nid, Math.floor(now() / HOUR)))),
    }),
    isMasterControl: unit.managed,
    controlEnable: type.does,
    isStopRunning: unit.stopped,
    errorCode: fault?.code ?? '',
    errorCodeLevel: fault?.level ?? '',
    errorCodeId: fault?.id ?? '',
    isVisibleFaultCode: !!fault,
    faultTipText: fault ? say(fault.name, fault.cn) : '',
    masterOutdoorFaultCause: unit.cause ? { value: unit.cause } : undefined,
    onePartitionName: (above ?? partition)?.name,
    twoPartitionName: above && partition?.name,
    partitionCode: partition && String(partition.id),
    unitNameList: slaves.map(({ name }) => name),
    iconId: `/static/device/${type.picture}.png`,
    vipIndoor: { value: unit.vip ? '1' : '0' },
    isOnMultiPumpHotWater: joined,
    isOnMultiPumpHotWaterOutdoorNum: joined ? 1 + slaves.length : 0,
    isMasterOutdoor: true,
    parallelUnitNum: 1 + slaves.length,
    unitFaultNum: fault ? 1 : 0,
    isMultiPumpHotWater: type.joins ? '1' : '0',
    isMultiPumpHotWaterStatus: type.joins ? '1' : '0',
    idx: '0',
    prdModel: `VH-${type.does}${type.joins ? 'M' : 'S'}${40 + 20 * slaves.length}`,
    deviceTypeSeries: say(type.name, type.cn),
    frequencyType: say('Inverter', '变频'),
    coolingHeatingType: {
      1: say('Cooling and heating', '冷暖'),
      5: say('Heating', '单热'),
      9: say('Hot water', '热水'),
    }[type.does],
    refrigerantType: 'R32',
    oduPlateCapacity: String(10 * (1 + slaves.length)),
    lastReportingTime: localText(offline ? unit.since : Math.floor(now() / 60_000) * 60_000, site.zone),
  }
}

/** The pumps behind a master: they do what it does, and have names of their own. */
export const slavesOf = (unit: HeatPump, language: 'en' | 'cn'): HeatPumpDetail[] =>
  unit.slaves.map(({ nid, name }, i) => ({
    ...record(unit, language),
    nid,
    name,
    sn: `${unit.number}-${i + 1}`,
    idx: String(i + 1),
    isMasterOutdoor: false,
    status: unit.offline ? 0 : unit.settings.onOff === '1' ? 1 : 3,
    errorCode: '',
    errorCodeLevel: '',
    errorCodeId: '',
    isVisibleFaultCode: false,
    faultTipText: '',
    unitFaultNum: 0,
    unitNameList: [],
  }))
