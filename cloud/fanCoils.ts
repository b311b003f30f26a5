/*
 * Serves the calls about fan-coils on top of the shared building code. Calls about many units go
 * through `coilsIn` and calls about one unit through `coilFor`; both keep other families out and
 * check that project id and code agree. `record` gives lists and details the same base fields.
 * Calls that need nothing special are passed to the handlers of indoor units by `serveAlike`, and
 * the log only has its type numbers translated first.
 */
import type { FanCoil, FanCoilCalls } from '../src/api/calls/fanCoil'
import { abilities } from './building/commands'
import { inWords, installed } from './building/details'
import { tellMany } from './building/endpoints'
import { buildOf, canOnlyBlow, fanCoil, obeys } from './building/fanCoil'
import { counts, matching, modeCounts } from './building/filter'
import { unitFor } from './building/find'
import { isLocked } from './building/indoor'
import { firstTaskTime, tasks } from './building/tasks'
import { faultOf, partOf, statusOf, tenths, warmthOf } from './building/units'
import type { Unit } from './model/machines'
import { chance, now } from './core/clock'
import { paged, refuse, say, serve, serveAlike, type Call } from './core/serve'
import { buildingFor, rightsWith, siteOf, sites } from './projects'
import { outside } from './weather'

/** The id of a project. Where its code is sent too, both have to mean the same one. */
function projectIn(call: Call, { projectId, projectCode }: { projectId?: unknown; projectCode?: string }): string {
  const { id, code } = siteOf(call, projectId)
  // A missing code passes, a different one does not: id 1008 with code P1001 gets the same 404 as
  // an unknown project.
  return [undefined, code].includes(projectCode) ? id : refuse(say(call, 'There is no such project', '项目不存在'), 404)
}

/** Modes that only fresh-air units have. The filter of the app offers them, and no fan-coil matches. */
const FRESH_AIR = ['heatexchange', 'freeRefrigeration', 'bypass']
const SPEEDS = ['1', '2', '3']

/**
 * All fields are optional here, so the list, the statistics and the batch command can share one
 * filter.
 */
type Filter = Partial<Parameters<FanCoilCalls['getDeviceListFCU']>[0]>
/**
 * `projectCode` is taken out, as it only serves the check of the project; other fields go on to
 * `matching`. `key` is used where `name` is missing or empty. A fresh-air mode is replaced, not
 * dropped, so asking for `bypass` alone remains a filter and does not shrink to an empty list. One
 * entry for a locked speed of "1" becomes three entries, for speeds 1, 2 and 3.
 */
function coilsIn({ projectCode, key, ...ask }: Filter, call: Call): Unit[] {
  const projectId = projectIn(call, { projectId: ask.projectId, projectCode })
  return matching(partOf(buildingFor(call, projectId), fanCoil.id), {
    ...ask,
    name: ask.name || key,
    runMode: ask.runMode?.map((mode) => (FRESH_AIR.includes(mode) ? 'none here' : mode)),
    // "1" asks for a locked speed, whichever it is
    esSearchReq: ask.esSearchReq?.flatMap((one) =>
      one.esSearchReqName === 'lockFanSpeed' && one.esSearchReqValue === '1'
        ? SPEEDS.map((esSearchReqValue) => ({ ...one, esSearchReqValue }))
        : one,
    ),
  })
}

/**
 * The project is handed on only if an id was sent; otherwise the unit is looked up by `nid` alone.
 * A unit of another family is refused even if the caller can see it.
 */
function coilFor(call: Call, { nid, ...where }: { nid?: string; projectId?: string; projectCode?: string }): Unit {
  const unit = unitFor(call, nid, where.projectId && projectIn(call, where))
  return unit.family === fanCoil ? unit : refuse(say(call, 'This is no fan-coil', '该设备不是风机盘管'), 404)
}

function record(unit: Unit): FanCoil {
  const { nid, name, number, type, settings, offline } = unit
  // Without a fault the code becomes an empty object and the level an empty string, so both fields
  // are there in any case. An offline unit likewise has an empty `roomTemp` instead of a reading.
  const fault = faultOf(unit)
  const value = (setting: string) => ({ value: settings[setting] })
  return {
    nid,
    name,
    deviceNo: number,
    sn: number,
    status: statusOf(unit),
    controllable: obeys(unit),
    indoorType: type.code,
    vrfIndoorTypeName: type.name,
    onOff: value('onOff'),
    runMode: value('runMode'),
    tempSetting: value('tempSetting'),
    roomTemp: offline ? {} : { value: tenths(warmthOf(unit)) },
    lock: { value: isLocked(unit) ? '1' : '0' },
    enableEconomic: Number(settings.isEconomicRunning),
    humanSensorSetting: 0,
    errorCode: fault ? { value: fault.code, name: fault.name } : {},
    errorCodeLevel: fault?.level ?? '',
    // sometimes the gateway knows that there is no power
    masterOutdoorFaultCause: offline && chance(nid, 'cause') < 0.5 ? { value: 'POWER' } : {},
    deviceOssIcon: { url: `/static/device/${type.picture}.png` },
    isSupportLockWindMode: canOnlyBlow(unit),
    tempSettingLimit: { min: 16, max: 30 },
  }
}

/**
 * The log of fan-coils has numbers of its own for the kinds of task, and `getFirstTaskTimeFCU` asks by the number of a
 * tab. Both are turned into those of `tabOf`.
 */
const KINDS: Readonly<Record<string, number>> = { 9: 0, 10: 1, 1: 1, 3: 3 }
const TABS: Readonly<Record<string, number>> = { 0: 0, 1: 1, 2: 3 }
/**
 * `??` matters here: 9 and tab 0 map to kind 0, which `||` would refuse. Since the key is made
 * with `String`, 9 and "9" mean the same.
 */
const kindIn = (kinds: typeof KINDS, type: unknown) => kinds[String(type)] ?? refuse(`Unknown type: ${String(type)}`)

serve({
  getDeviceListFCU: (ask, call) =>
    paged(coilsIn(ask, call), ask, (unit) => ({ ...record(unit), ...rightsWith(call, unit) })),
  getDeviceByNidFCU(ask, call) {
    const unit = coilFor(call, ask)
    // Frost protection shows only for a unit of status 3 while it is below 5 outside; at exactly 5
    // it is off.
    const cold = outside(now(), sites.get(unit.siteId)!.zone) < 5
    // Later spreads win where field names meet, so the order of these three is part of the result.
    return {
      ...record(unit),
      ...rightsWith(call, unit),
      ...inWords(unit, call.language),
      faultId: faultOf(unit)?.id,
      antiFreezeState: cold && statusOf(unit) === '3' ? '1' : '0',
      systemInstallType: say(call, ...buildOf(unit)),
      createTime: installed(unit),
    }
  },
  postRealtimeContractStatisticFCU(ask, call) {
    // The same selection as in `getDeviceListFCU`, so a count and the list behind it agree under
    // the same filter.
    const units = coilsIn(ask, call)
    const { total, deviceStatus } = counts(units)
    return {
      realtimeStatusTotal: total,
      deviceStatus,
      runMode: modeCounts(units, call.language),
      supportLockWindModeCount: units.filter(canOnlyBlow).length,
    }
  },

  getListDeviceActionFCU(ask, call) {
    // Called for its refusal only; the id it returns is not needed.
    projectIn(call, ask)
    if (!fanCoil.scenes.includes(ask.scene)) refuse(`Unknown scene: ${ask.scene}`)
    // A `nid` in any scene narrows the actions to that unit. `single` without one still goes to
    // `coilFor`, and ends in a refusal instead of the actions of the whole family.
    const one = ask.scene === 'single' || ask.nid !== undefined
    return abilities(call.language, fanCoil, one ? coilFor(call, ask) : undefined)
  },
  // `tellMany` gets a function for the units, which picks those that match the filter and obey at
  // the moment it is called.
  batchDeviceControlFCU: (ask, call) => tellMany(ask, call, () => coilsIn(ask, call).filter(obeys)),

  getPageScheduleTaskFCU: (ask, call) => tasks({ ...ask, type: kindIn(KINDS, ask.type) }, call),
  // Tab 2 becomes kind 3 here, whereas the log above reads its numbers from `KINDS`; the two
  // tables must not be swapped.
  getFirstTaskTimeFCU: ({ projectId, type }, call) => firstTaskTime({ projectId, type: kindIn(TABS, type) }, call),
})

/** These calls are the same as for indoor units, under paths of their own. */
serveAlike({
  getTreeWithDeviceFCU: 'getTreeWithDevice',
  getCommonNamesFCU: 'getCommonNames',
  deviceNameUpdateFCU: 'deviceNameUpdate',
  postSingleControlLockConflictCheckFCU: 'postSingleControlLockConflictCheck',
  deviceControlFCU: 'deviceControl',
  getActionTaskRecordFCU: 'getActionTaskRecord',
  app_addGroupFCU: 'app_addGroup',
  app_editGroupFCU: 'app_editGroup',
  deleteGroupFCU: 'deleteGroup',
  app_smartRenameFCU: 'app_smartRename',
  associatedExistedGroupFCU: 'associatedExistedGroup',
  getDefaultTmpFCU: 'getDefaultTmp',
})
