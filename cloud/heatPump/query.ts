/*
 * Finds the heat pumps that a filter asks for, and counts them by status and by kind of master.
 * heatPumpsIn first checks the shape of the filter, then translates it for the general matching,
 * and last applies the conditions that only heat pumps have. heatPumpCounts takes its units from
 * there, so every filter narrows the totals as well.
 */
import type { HeatPumpCounts, HeatPumpListAsk, MasterType } from '../../src/api/calls/heatPump'
import { counts, matching } from '../building/filter'
import { isHeatPump, obeys, type HeatPump } from '../building/heatPump'
import { statusOf } from '../building/units'
import type { Building } from '../model/machines'
import { refuse, type Call } from '../core/serve'
import { dictionaries } from '../dictionaries'
import { buildingFor } from '../projects'

/** All fields that a filter may have. Any other is refused: a misspelt filter must never mean "all". */
const KNOWN = new Set(
  'projectId deviceType deviceTypes pageIndex pageSize cardView sorted orderBy orderDirection isQuerySystemList type staticsType status deviceName name masterType runModeList partitionCodeList unGroupDevice groupQries isFilterControl esSearchReq'.split(
    ' ',
  ),
)
/**
 * From the words of a filter to the values of modeSetting. A word that is not listed becomes
 * undefined, which still counts as an entry in the set of modes, so the filter stays on instead of
 * letting all units through.
 */
const MODES: Record<string, string> = { cooling: '2', heating: '3', heatingWater: '4' }

/** The one filter of heat pumps: the list, its counts and a command to all that match see the same units. */
export function heatPumpsIn(building: Building, ask: Partial<HeatPumpListAsk>): HeatPump[] {
  // A key counts even when its value is undefined.
  for (const name of Object.keys(ask)) if (!KNOWN.has(name)) refuse(`Unknown filter: ${name}`)
  const {
    status,
    masterType,
    runModeList = [],
    partitionCodeList = [],
    groupQries = [],
    orderBy,
    isFilterControl,
  } = ask
  // The defaults above stand in for undefined only, so null gets here and is refused.
  for (const list of [runModeList, partitionCodeList, groupQries])
    if (!Array.isArray(list)) refuse('A filter is no list')
  // The row of ungrouped units has the id -1 and no partitionCode. Left among the codes, it would
  // ask for a group called "undefined".
  const loose = groupQries.filter(({ id }) => id === -1)
  // With partitionCodeList ['7'] and groupQries of -1 and 8, the codes are 7 and 8, and loose
  // holds one entry that switches unGroupDevice on.
  const codes = [
    ...partitionCodeList,
    ...groupQries.filter((one) => !loose.includes(one)).map(({ partitionCode }) => partitionCode),
  ]
  const modes = new Set(runModeList.map((mode) => MODES[mode]))
  // The ask may name another deviceType, so isHeatPump checks each unit again before its master
  // and mode are read.
  const units = matching(building, {
    deviceType: ask.deviceType ?? ask.deviceTypes ?? 'commercialHeatPump',
    esSearchReq: ask.esSearchReq,
    status: String(status ?? ''),
    name: ask.deviceName || ask.name,
    groupQries: codes.map((code) => ({ groupId: String(code), ungrouped: false })),
    unGroupDevice: ask.unGroupDevice || loose.length > 0,
  }).filter(
    (unit): unit is HeatPump =>
      isHeatPump(unit) &&
      (!masterType || unit.type.master === masterType) &&
      (!modes.size || modes.has(unit.settings.modeSetting)) &&
      (!isFilterControl || obeys(unit)),
  )
  if (!orderBy) return units
  // Anything but 'DESC' sorts upwards.
  const sign = ask.orderDirection === 'DESC' ? -1 : 1
  const byName = String(orderBy).includes('name')
  // Status decides first whatever orderBy says; names only settle ties, and by number, so "Pump 2"
  // comes before "Pump 10". The sign turns both around. Each status is worked out once, before the
  // sort, and not anew at each comparison.
  return units
    .map((unit) => ({ unit, status: Number(statusOf(unit)) }))
    .sort(
      (a, b) =>
        sign * (a.status - b.status || (byName ? a.unit.name.localeCompare(b.unit.name, 'en', { numeric: true }) : 0)),
    )
    .map(({ unit }) => unit)
}

export function heatPumpCounts(ask: Partial<HeatPumpListAsk>, call: Call): HeatPumpCounts {
  const units = heatPumpsIn(buildingFor(call, ask.projectId), ask)
  const { total, deviceStatus } = counts(units)
  // Counts within the filtered units: an ask with masterType 'moduleUnit' gets 0 for the other two
  // kinds.
  const many = (master: MasterType) => units.filter(({ type }) => type.master === master).length
  // The same test that isFilterControl applies, so with that filter on, these totals equal the
  // plain ones.
  const free = units.filter(obeys)
  const manyFree = (master: MasterType) => free.filter(({ type }) => type.master === master).length
  return {
    realtimeStatusTotal: total,
    total,
    deviceStatus: deviceStatus.map(({ code, value }) => {
      // Each code that counts gives needs an entry in the dictionary, or reading its words throws.
      const words = dictionaries.deviceStatus[code]!
      return { code, value, name: words[call.language === 'cn' ? 'zh-CN' : 'en-US'], en: words['en-US'] }
    }),
    heatingUnitTotal: many('heatingUnit'),
    heatingWaterUnitTotal: many('heatingWaterUnit'),
    moduleUnitTotal: many('moduleUnit'),
    allowControlHeatingUnitTotal: manyFree('heatingUnit'),
    allowControlHeatingWaterUnitTotal: manyFree('heatingWaterUnit'),
    allowControlModuleUnitTotal: manyFree('moduleUnit'),
  }
}
