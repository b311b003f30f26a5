/*
 * Answers the calls of the energy home page: bills, waste by reason, building sizes and the energy
 * of this month's days. A call first turns the project code into a site that the caller can see,
 * then adds up `dayEnergy` over months that begin at the site's own midnight. Waste is a share of
 * that sum, drawn for a site, a reason and a month, so the banner and the waste lists agree on
 * last month. Nothing is stored here, so each answer is worked out anew from the clock.
 */
import type { WasteStatistic } from '../src/api/calls/home'
import { dayEnergy } from './building/energy'
import { buildingOf } from './building/units'
import { chance, dayText, now } from './core/clock'
import { refuse, serve, type Call } from './core/serve'
import { visible, type Site } from './projects'

/** What the energy of a project costs, and where it is wasted. All of it follows from the energy of its days. */
const DAY = 86_400_000
const PRICE = 0.8

/**
 * The search goes through `visible(call)` alone, so a project that exists but is hidden from the
 * caller gets the same 404 as a code that nobody has.
 */
const siteByCode = (call: Call, code: unknown): Site =>
  visible(call).find((site) => site.code === String(code)) ??
  refuse(call.language === 'cn' ? '项目不存在' : 'There is no such project', 404)

/** How much of the energy each reason wastes, at most. */
const reasons = {
  forget_off: 0.06,
  temp_setting: 0.05,
  building_unusual: 0.04,
  poor_heat: 0.03,
  refrigerant_unusual: 0.02,
}
type Reason = keyof typeof reasons
/**
 * The order of the keys in `reasons` matters: `indexTopBanner` takes the first three as waste of
 * the building and the rest as waste of the devices.
 */
const names = Object.keys(reasons) as Reason[]

/**
 * The day of `to` is left out, and a `to` at or before `from` gives an empty list. Rounding
 * absorbs a small remainder in the difference.
 */
const daysOf = (site: Site, from: number, to: number): number[] =>
  Array.from({ length: Math.max(0, Math.round((to - from) / DAY)) }, (_, day) => dayEnergy(site, from + day * DAY))
const sum = (list: readonly number[]) => list.reduce((all, one) => all + one, 0)

/** The first moment of a month, counted from this one. */
function monthStart(site: Site, offset: number): number {
  const [year, month] = dayText(now(), site.zone).split('-').map(Number)
  // `Date.UTC` carries a month outside the year: in January, offset -1 gives December of the year
  // before. Taking off the zone turns midnight UTC into local midnight, so zone 1 starts the month
  // at 23:00 UTC of the previous day.
  return Date.UTC(year!, month! - 1 + offset, 1) - site.zone * 3_600_000
}
const month = (site: Site, offset: number) => {
  const from = monthStart(site, offset)
  return { from, energy: sum(daysOf(site, from, monthStart(site, offset + 1))) }
}
/**
 * With a draw of 0.5, `forget_off` wastes 0.06 * (0.4 + 0.3) = 0.042 of the energy. Callers must
 * pass the start of a month, because its date is part of the key of the draw.
 */
const shareOf = (site: Site, reason: Reason, from: number) =>
  reasons[reason] * (0.4 + chance(site.id, reason, dayText(from, site.zone)) * 0.6)

function waste(site: Site, reason: Reason): WasteStatistic {
  // Newest first: index 0 is last month, index 11 a year ago. The running month is not among them.
  const months = Array.from({ length: 12 }, (_, i) => {
    const { from, energy } = month(site, -1 - i)
    return { energyWaste: Math.round(energy * shareOf(site, reason, from)) }
  })
  // A month without energy would divide by zero, so its rate is 0.
  const last = month(site, -1)
  return {
    currentInfo: { energyWaste: months[0]!.energyWaste, rate: last.energy ? months[0]!.energyWaste / last.energy : 0 },
    appHomePageEnergyWasteDtoList: months,
  }
}
const wasteFor = (reason: Reason) => (ask: { projectCode: string }, call: Call) =>
  waste(siteByCode(call, ask.projectCode), reason)

serve({
  indexTopBanner({ projectCode }, call) {
    const site = siteByCode(call, projectCode)
    if (!buildingOf(site).units.size) return null
    const last = month(site, -1)
    const share = (...some: Reason[]) => sum(some.map((reason) => shareOf(site, reason, last.from)))
    const [building, device] = [share(...names.slice(0, 3)), share(...names.slice(3))]
    // The estimate sums the whole running month, days to come included, while the other bills rest
    // on last month.
    return {
      lastMonthEnergyBillTotal: Math.round(last.energy * PRICE),
      estimateCurrentEnergyBillTotal: Math.round(month(site, 0).energy * PRICE),
      lastMonthWasteEnergyBillTotal: Math.round(last.energy * (building + device) * PRICE),
      lastMonthBuildWasteEnergyRate: building,
      lastMonthDeviceWasteEnergyRate: device,
    }
  },
  forgetEnergyWaste: wasteFor('forget_off'),
  overRunEnergyWaste: wasteFor('temp_setting'),
  openWindowEnergyWaste: wasteFor('building_unusual'),
  heatDissEnergyWaste: wasteFor('poor_heat'),
  refrigerantAbnormalEnergyWaste: wasteFor('refrigerant_unusual'),
  // The site is looked up only for its refusal; the modules are the same for each project.
  getEnergySaveModules: ({ projectCode }, call) => (
    siteByCode(call, projectCode),
    names.map((module) => ({ module, isDisplay: true }))
  ),
  getDeviceInfo({ projectCode }, call) {
    const { systems, units } = buildingOf(siteByCode(call, projectCode))
    return { outDoorHorsesTotal: systems.length * 56, outDoorTotal: systems.length, inDoorTotal: units.size }
  },
  getBuildInfo({ projectCode }, call) {
    const site = siteByCode(call, projectCode)
    const { size } = buildingOf(site).units
    const buildArea = size * 38
    // The twelve full months before this one. Without units the area is 0, and `meterEnergy` is
    // then 0 instead of a division by zero.
    const year = sum(Array.from({ length: 12 }, (_, i) => month(site, -1 - i).energy))
    return {
      meterEnergy: buildArea ? Math.round((year / buildArea) * 10) / 10 : 0,
      buildArea,
      airConditioningArea: size * 26,
    }
  },
  getBusinessEnergyOverview({ projectCode }, call) {
    const site = siteByCode(call, projectCode)
    const from = monthStart(site, 0)
    // Whole days come first, then today in proportion to the time gone. On the 15th at 06:00 local
    // time that is 14 full days and a quarter of today's energy.
    const days = [
      ...daysOf(site, from, now() - ((now() - from) % DAY)),
      Math.round((dayEnergy(site, now()) * ((now() - from) % DAY)) / DAY),
    ]
    return {
      monthDayEnergyList: days.map((energy) => ({ energy })),
      pvEnergyList: days.map((energy, day) => ({ pvEnergy: Math.round(energy * 0.2 * chance(site.id, 'sun', day)) })),
    }
  },
})
