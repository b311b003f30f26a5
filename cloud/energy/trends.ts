/*
 * Answers calls for energy over time: rows by hour, day or month, totals, costs and comparisons
 * with earlier days. A handler finds its building, turns the dates asked for into day numbers,
 * gets the day records of that span and builds totals and rows from the same records. Days are
 * numbers while they are reckoned with and become text in the answer. The overview reaches up to
 * the last full hour, while the statistics for yesterday and for a month or year end with
 * yesterday. Nothing is stored here.
 */
import type { EnergyTrend } from '../../src/api/calls/energy'
import { HOUR } from '../building/energy'
import { buildingOf, tenths } from '../building/units'
import type { Building } from '../model/machines'
import { localText, now } from '../core/clock'
import { refuse, serve } from '../core/serve'
import { siteOf } from '../projects'
import { dayIn, monthIn, placeBy, spanIn } from './ask'
import {
  byMonth,
  daysOf,
  energyOf,
  monthOf,
  monthStart,
  numberOf,
  powerNow,
  sumOf,
  textOf,
  today,
  wasteOf,
  yearBefore,
  type Day,
} from './days'
import { costOf } from './price'

/** The end of the last full hour: figures reach up to it. */
const newest = ({ site }: Building) => localText(Math.floor(now() / HOUR) * HOUR - 1000, site.zone)

/** Per cent more than in the same days of the year before, if those are known. */
function rise(building: Building, days: readonly Day[]): number | undefined {
  // Undefined and 0 both lead to no figure, which also avoids a division by 0. 1100 kWh after 1000
  // gives 10, and less energy than before gives a negative number.
  const before = yearBefore(building, days)
  return before ? tenths((energyOf(days) / before - 1) * 100) : undefined
}

const sunOf = (days: readonly Day[]) => sumOf(days, ({ sun }) => sun)
/**
 * The keys are the period names that getEnergyListByType accepts. The rows share dt, energy and
 * sun, so the code after them need not know the period; a month's row is dated on its first day.
 */
const rowsOf = {
  day: (days: readonly Day[]) =>
    days.flatMap(({ day, hours }) =>
      hours.map((one, hour) => ({ dt: `${day} ${String(hour).padStart(2, '0')}:00:00`, ...one })),
    ),
  month: (days: readonly Day[]) => days.map(({ day, energy, sun }) => ({ dt: day, energy, sun })),
  year: (days: readonly Day[]) =>
    byMonth(days).map((own) => ({ dt: `${own[0]!.day.slice(0, 7)}-01`, energy: energyOf(own), sun: sunOf(own) })),
}
type Row = ReturnType<(typeof rowsOf)['day']>[number]
const allOf = (rows: readonly Row[]) => rows.map(({ dt, energy }) => ({ dt, energy }))
/**
 * What is left for the grid once the sun's part is taken off: 12 kWh with 3 from the sun gives 9.
 */
const ofGrid = (rows: readonly Row[]) => rows.map(({ dt, energy, sun }) => ({ dt, energy: tenths(energy - sun) }))

serve({
  getEnergyListByType(ask, call): EnergyTrend {
    const { dateType } = ask
    // hasOwn also refuses inherited names such as toString, which a plain look-up in rowsOf would
    // find.
    if (!Object.hasOwn(rowsOf, dateType)) refuse(`There is no such period: ${dateType}`)
    const building = placeBy(call, ask.projectCode)
    const days = daysOf(building, ...spanIn(call, ask))
    const rows = rowsOf[dateType](days)
    // The total includes energy from the sun in both cases. For a call with energyHome the rows
    // leave it out, and pvEnergyList below carries it.
    const [energy, list] = [energyOf(days), (call.energyHome ? ofGrid : allOf)(rows)]
    return {
      updateTime: newest(building),
      ...{
        day: () => ({ dayEnergy: energy, dayHourEnergyList: list }),
        month: () => ({
          monthEnergy: energy,
          monthDayEnergyList: list,
          samePeriodMonthEnergyRate: rise(building, days),
        }),
        year: () => ({ yearEnergy: energy, yearMonthEnergyList: list, samePeriodYearEnergyRate: rise(building, days) }),
      }[dateType](),
      pvEnergy: sunOf(days),
      pvEnergyList: rows.map(({ dt, sun }) => ({ dt, pvEnergy: sun })),
      wasteEnergy: wasteOf(days),
    }
  },
  getEnergyOverView({ projectCode }, call) {
    const building = placeBy(call, projectCode)
    const updateTime = newest(building)
    // The day comes from the newest figures and not from the clock: at 00:30 the last full hour
    // ended at 23:59:59, so last is still the day before, and month and year follow it.
    const last = numberOf(updateTime.slice(0, 10))
    const month = daysOf(building, monthStart(last), last)
    const year = daysOf(building, numberOf(`${updateTime.slice(0, 4)}-01-01`), last)
    return {
      updateTime,
      dayEnergy: energyOf(month.slice(-1)),
      monthEnergy: energyOf(month),
      yearEnergy: energyOf(year),
      samePeriodMonthEnergyRate: rise(building, month),
      samePeriodYearEnergyRate: rise(building, year),
      yearMonthEnergyList: allOf(rowsOf.year(year)),
    }
  },

  getEnergyYesterdayStatistic({ projectId, year, month }, call) {
    const building = buildingOf(siteOf(call, projectId))
    if (!building.units.size) return {}
    const first = monthIn(call, year, month)
    const last = today(building) - 1
    const [before, yesterday] = daysOf(building, last - 1, last).map(({ energy }) => energy)
    // The month's total stops at yesterday or at the end of the month, whichever is earlier. The
    // percentage has no sign, isUp tells the direction: 80 kWh after 100 gives 20 and false. Both
    // are left out if the day before is unknown or 0.
    return {
      yesterdayEnergyTotal: yesterday ?? 0,
      currentMonthEnergyTotal: energyOf(daysOf(building, first, Math.min(last, monthStart(first, 1) - 1))),
      ...(before &&
        yesterday !== undefined && {
          compareToThePreviousDayPercent: tenths((Math.abs(yesterday - before) / before) * 100),
          isUp: yesterday > before,
        }),
    }
  },
  postPowerMonthOrYearStat({ projectId, groupType, year, month }, call) {
    const building = buildingOf(siteOf(call, projectId))
    if (groupType !== 'month' && groupType !== 'year') refuse(`There is no such period: ${String(groupType)}`)
    const monthly = groupType === 'month'
    const first = monthly ? monthIn(call, year, month) : dayIn(call, `${year}-01-01`)
    // Ends on the last day of the period, or yesterday if the period still runs. On the first day
    // of a period this lies before first and the span is empty, which is why queryEndTime takes
    // the later of the two.
    const last = Math.min(monthStart(first, monthly ? 1 : 12), today(building)) - 1
    const days = daysOf(building, first, last)
    return {
      energyTotal: energyOf(days),
      energyBillTotal: costOf(building, energyOf(days)),
      queryStartTime: textOf(first),
      queryEndTime: textOf(Math.max(first, last)),
      energyStatList: (monthly ? days.map((one) => [one]) : byMonth(days)).map((own) => {
        const [, at, day] = own[0]!.day.split('-').map(Number)
        const [energy, cool, heat] = [energyOf(own), sumOf(own, (one) => one.cool), sumOf(own, (one) => one.heat)]
        // Energy that went neither into cooling nor heating: 100 kWh with 70 and 20 leaves 10.
        // Math.max keeps it from falling below 0 if the parts add up to more than the total.
        const other = tenths(Math.max(0, energy - cool - heat))
        // The entries of runModelEnergys carry no names, so their order of cool, heat and other is
        // what tells them apart.
        return {
          month: at!,
          ...(monthly && { day }),
          energy,
          runModelEnergys: [cool, heat, other].map((runModelEnergy) => ({ runModelEnergy })),
        }
      }),
    }
  },
  getEnergyCost({ projectId }, call) {
    const building = buildingOf(siteOf(call, projectId))
    return costOf(building, energyOf(monthOf(building, today(building))))
  },
  getRealtimePower: ({ projectId }, call) => powerNow(buildingOf(siteOf(call, projectId))),
})
