/*
 * Reckons how much energy was wasted, for which reason and by which outdoor units. Handlers fetch
 * day records for a span, and lost and row turn them into kWh and shares, either for one reason or
 * for those that people in the rooms can avoid. For the two troubles of outdoor units, culprits
 * splits the waste by unit. Nothing is stored, so figures follow from the day records at each
 * call.
 */
import type { WastefulOutdoor, WasteRow, WasteType } from '../../src/api/calls/energy'
import type { WasteStatistic } from '../../src/api/calls/home'
import { tenths } from '../building/units'
import type { Building } from '../model/machines'
import { refuse, serve, type Call } from '../core/serve'
import { buildingFor } from '../projects'
import { placeBy, spanIn } from './ask'
import {
  byMonth,
  daysOf,
  energyOf,
  monthStart,
  numberOf,
  sumOf,
  textOf,
  today,
  wasteOf,
  type Day,
  type Reason,
} from './days'
import { troubled, wastedBy, type Trouble } from './outdoor'

/** kWh and its share of all energy, as a fraction. */
export function lost(days: readonly Day[], ...reasons: Reason[]) {
  const [waste, energy] = [wasteOf(days, ...reasons), energyOf(days)]
  // Without energy the rate is 0 instead of NaN from 0 / 0. It is a fraction, 50 of 1000 kWh being
  // 0.05; row multiplies it by 100 for its percentage.
  return { energyWaste: waste, rate: energy && waste / energy }
}

/** Waste that people in the rooms can avoid; the other reasons lie with the outdoor units. */
const INDOORS: readonly Reason[] = ['forget_off', 'temp_setting', 'building_unusual']

/** One row for a day, or for several days together. */
function row(days: readonly Day[], dt: string, ...reasons: Reason[]): WasteRow {
  const [energy, waste] = [energyOf(days), wasteOf(days, ...reasons)]
  // wasteEnergy, normalEnergy and wasteRate follow the reasons passed in, while the five fields by
  // reason are filled regardless. With 1000 kWh, 30 left running and 20 of poor heat, a row for
  // forget_off has 970 normal and a rate of 3, yet still shows the 20.
  return {
    dt,
    energy,
    normalEnergy: tenths(energy - waste),
    wasteEnergy: waste,
    pvEnergy: sumOf(days, ({ sun }) => sun),
    forgetEnergy: wasteOf(days, 'forget_off'),
    overRunEnergy: wasteOf(days, 'temp_setting'),
    openWindowEnergy: wasteOf(days, 'building_unusual'),
    poorHeatEnergy: wasteOf(days, 'poor_heat'),
    refrigerantEnergy: wasteOf(days, 'refrigerant_unusual'),
    wasteRate: tenths(lost(days, ...reasons).rate * 100),
  }
}

/** The outdoor units behind a trouble, those that waste most first. */
function culprits(call: Call, building: Building, trouble: Trouble, days: readonly Day[]): WastefulOutdoor[] {
  // The units within the caller's reach. Rooms outside it are left off indoorList, and an outdoor
  // unit with no room inside it is dropped below.
  const { units } = buildingFor(call, building.site.id)
  return troubled(building, trouble)
    .map((one) => {
      const list = days.map(({ day, energy }) => ({ dt: day, energy: wastedBy(one, trouble, day, energy) }))
      // The energy is that of the whole outdoor unit, even if the caller reaches just some of its
      // rooms. Days without waste add 0 to the sum and are left out of dayEnergyList.
      return {
        outdoorNid: one.nid,
        energy: tenths(list.reduce((sum, { energy }) => sum + energy, 0)),
        outdoorSn: one.sn,
        prdModel: one.model,
        graywateSn: one.gateway,
        indoorList: one.indoor.filter(({ nid }) => units.has(nid)).map(({ nid, name }) => ({ nid, name })),
        dayEnergyList: list.filter(({ energy }) => energy > 0),
      }
    })
    .filter(({ energy, indoorList }) => energy > 0 && indoorList.length)
    .sort((a, b) => b.energy - a.energy)
}

/**
 * Translates the names that callers send into the reasons of the day records; its keys are also
 * the list of names that getWasteDetailByType accepts.
 */
const types: Readonly<Record<WasteType, Reason>> = {
  forget: 'forget_off',
  over_run: 'temp_setting',
  open_window: 'building_unusual',
  poor_heat: 'poor_heat',
  refrigerant_unusual: 'refrigerant_unusual',
}

/** The waste of each month in a span, the newest first. Months before the project began are there too, with 0. */
const wasteFor =
  (reason: Reason) =>
  (ask: { projectCode: string; startDate: string; endDate: string }, call: Call): WasteStatistic => {
    const building = placeBy(call, ask.projectCode)
    const [first, last] = spanIn(call, ask)
    // Goes back from the month of the last day, for at most 60 months, as long as a month's first
    // day lies in the span. From 1 January to 10 March this gives 1 to 10 March, February and
    // January.
    const months: Day[][] = []
    for (let at = monthStart(last); at >= first && months.length < 60; at = monthStart(at, -1))
      months.push(daysOf(building, at, Math.min(last, monthStart(at, 1) - 1)))
    // months[0] is the newest month, cut off at the last day asked for. If no month starts in the
    // span, the empty list stands in for it and the rate is 0.
    return {
      currentInfo: lost(months[0] ?? [], reason),
      appHomePageEnergyWasteDtoList: months.map((days) => ({ energyWaste: wasteOf(days, reason) })),
    }
  }

serve({
  forgetEnergyWaste: wasteFor('forget_off'),
  overRunEnergyWaste: wasteFor('temp_setting'),
  openWindowEnergyWaste: wasteFor('building_unusual'),
  heatDissEnergyWaste: wasteFor('poor_heat'),
  refrigerantAbnormalEnergyWaste: wasteFor('refrigerant_unusual'),

  getLatestMonthWaste({ projectCode }, call) {
    const building = placeBy(call, projectCode)
    const month = monthStart(today(building))
    // The twelve full months before the current one, which is left out because it is not over.
    const days = daysOf(building, monthStart(month, -12), month - 1)
    // Rows are dated on the first of their month, even where the records begin later: a first
    // record of 12 March gives a row for 1 March.
    return {
      wasteEnergy: wasteOf(days, ...INDOORS),
      latestWasteList: byMonth(days).map((own) => row(own, textOf(monthStart(numberOf(own[0]!.day))), ...INDOORS)),
    }
  },
  getWasteDetailByType(ask, call) {
    const { wasteType } = ask
    if (!Object.hasOwn(types, wasteType)) refuse(`There is no such waste: ${wasteType}`)
    const building = placeBy(call, ask.projectCode)
    const days = daysOf(building, ...spanIn(call, ask))
    const reason = types[wasteType]
    const energy = wasteOf(days, reason)
    const list = days.map((one) => row([one], one.day, reason))
    // The answer's field names differ by type. The entries are functions so that just the chosen
    // one runs; otherwise culprits would go through the outdoor units for both troubles at each
    // call.
    return {
      forget: () => ({ forgetEnergy: energy, forgetWasteList: list }),
      over_run: () => ({ overRunEnergy: energy, overRunWasteList: list }),
      open_window: () => ({ openEnergy: energy, openWasteList: list }),
      poor_heat: () => ({
        poorHeatEnergy: energy,
        poorHeatList: list,
        poorHeatNidList: culprits(call, building, 'poor_heat', days),
      }),
      refrigerant_unusual: () => ({
        refrigerantEnergy: energy,
        refrigerantList: list,
        refrigerantNidList: culprits(call, building, 'refrigerant_unusual', days),
      }),
    }[wasteType]()
  },
})
