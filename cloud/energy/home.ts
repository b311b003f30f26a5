/*
 * Answers the calls behind an energy home page: last month's bill and waste, the modules shown,
 * counts of outdoor units and energy per area. A handler first finds its building or site from the
 * project code, through placeBy for reading and managedBy for the one change. It then adds up day
 * records into kWh, which costOf turns into money. The only state kept here is the set of hidden
 * reasons per site: modifyEnergySaveModules writes it and getEnergySaveModules reads it.
 */
import { tenths } from '../building/units'
import type { Building } from '../model/machines'
import { refuse, serve } from '../core/serve'
import { needs } from '../projects'
import { managedBy, placeBy } from './ask'
import { daysOf, energyOf, monthOf, monthStart, REASONS, today, type Reason } from './days'
import { outdoorsOf, POWER } from './outdoor'
import { costOf } from './price'
import { lost } from './waste'

/** Which reasons of waste somebody has taken off the energy home. */
const hidden = new WeakMap<Building['site'], Set<Reason>>()

/** kWh that are used in this whole month, if its remaining days are like the last thirty. */
function estimate(building: Building): number {
  const now = today(building)
  // Today is not over, so it counts as a remaining day: on 10 June 9 finished days are added up
  // and 21 are estimated.
  const left = monthStart(now, 1) - now
  return (
    energyOf(daysOf(building, monthStart(now), now - 1)) + (energyOf(daysOf(building, now - 30, now - 1)) / 30) * left
  )
}

serve({
  indexTopBanner({ projectCode }, call) {
    const building = placeBy(call, projectCode)
    needs(call, 'openEnergyHome', building.site)
    if (!building.units.size) return null
    const days = monthOf(building, monthStart(today(building), -1))
    // The two rates are fractions of the same month's energy, so 50 of 1000 kWh is 0.05. Between
    // them they cover the five reasons, three for the rooms and two for outdoor units.
    return {
      lastMonthEnergyBillTotal: costOf(building, energyOf(days)),
      estimateCurrentEnergyBillTotal: costOf(building, estimate(building)),
      lastMonthWasteEnergyBillTotal: costOf(building, lost(days).energyWaste),
      lastMonthBuildWasteEnergyRate: lost(days, 'forget_off', 'temp_setting', 'building_unusual').rate,
      lastMonthDeviceWasteEnergyRate: lost(days, 'poor_heat', 'refrigerant_unusual').rate,
    }
  },
  getEnergySaveModules({ projectCode }, call) {
    const { site } = placeBy(call, projectCode)
    needs(call, 'openEnergyHome', site)
    const off = hidden.get(site)
    return REASONS.map((module) => ({ module, isDisplay: !off?.has(module) }))
  },
  modifyEnergySaveModules({ projectCode, moduleDTOList: list }, call) {
    const { site } = managedBy(call, projectCode)
    const known = new Set<string>(REASONS)
    // The whole list is checked before anything changes, so one bad entry leaves the site as it
    // was.
    if (
      !Array.isArray(list) ||
      !list.every(({ module, isDisplay }) => known.has(module) && typeof isDisplay === 'boolean')
    )
      refuse('These modules are not told clearly')
    // A copy, empty at a site's first change. Reasons that the list does not name keep their
    // state, and of repeated ones the last counts.
    const off = new Set(hidden.get(site))
    for (const { module, isDisplay } of list) off[isDisplay ? 'delete' : 'add'](module as Reason)
    hidden.set(site, off)
    return true
  },
  getDeviceInfo({ projectCode }, call) {
    const building = placeBy(call, projectCode)
    needs(call, 'openEnergyHome', building.site)
    const outdoors = outdoorsOf(building)
    return {
      outDoorHorsesTotal: outdoors.length * POWER,
      outDoorTotal: outdoors.length,
      inDoorTotal: outdoors.reduce((sum, { indoor }) => sum + indoor.length, 0),
    }
  },
  getOutdoorMeterCount({ projectCode }, call) {
    const outdoors = outdoorsOf(placeBy(call, projectCode))
    // An outdoor unit has at least one room, so indoor[0] exists. A system of 45 rooms gives 3
    // outdoor units but adds 1 to sysCount.
    return {
      meterCount: outdoors.filter(({ hasMeter }) => hasMeter).length,
      sysCount: new Set(outdoors.map(({ indoor }) => indoor[0]!.systemId)).size,
      outdoorCount: outdoors.length,
    }
  },
  getBuildInfo({ projectCode }, call) {
    const building = placeBy(call, projectCode)
    const { size } = building.units
    const buildArea = size * 38
    const month = monthStart(today(building))
    // The twelve full months before this one: in June, from 1 June of last year to 31 May.
    const year = energyOf(daysOf(building, monthStart(month, -12), month - 1))
    return {
      meterEnergy: buildArea ? tenths(year / buildArea) : 0,
      buildArea,
      airConditioningArea: size * 26,
    }
  },
  getBusinessEnergyOverview({ projectCode }, call) {
    const building = placeBy(call, projectCode)
    const days = monthOf(building, today(building))
    return {
      monthDayEnergyList: days.map(({ energy, sun }) => ({ energy: tenths(energy - sun) })),
      pvEnergyList: days.map(({ sun }) => ({ pvEnergy: sun })),
    }
  },
})
