/*
 * Checks the energy endpoints mostly against each other instead of against fixed amounts: several
 * are asked about the same days and their answers must agree. The clock is set by hand and the
 * data seeded before each test, so time passes only where a test moves it. Requests go through
 * `call`, which hands back the whole answer and so also shows refusals, or through `ask`, which
 * fails the test on an error and returns the data alone. To measure what following advice saves, a
 * test lives through the same days twice, seeding again in between.
 */
import { beforeEach, expect, test } from 'vitest'
import type { Answered, Asked, Envelope } from '../../src/api/calls'
import type { SwitchOffAdvice } from '../../src/api/calls/energy'
import type { EndpointName } from '../../src/api/endpoints'
import { asked } from '../asked'
import { settle } from '../building/commands'
import { setClock } from '../core/clock'
import { sendReport } from '../core/pdf'
import { seed } from '../seed'

/**
 * Half past nine where the building stands: nine hours of the day are over and the tenth is not
 * counted yet.
 */
const MONDAY = Date.parse('2026-12-14T09:30+01:00')
const HOUR = 3_600_000
const DAY = 24 * HOUR
const projectId = '1001'
const projectCode = 'P1001'
/**
 * The last month that is over on `MONDAY`, so its figures do not grow while a test moves the clock
 * within December.
 */
const november = { projectCode, startDate: '2026-11-01', endDate: '2026-11-30' }

/**
 * The clock goes first, so that `settle` works with the new time. Tests that look at energy after
 * commands or schedules move time with this and not with `setClock` alone.
 */
const at = (time: number) => {
  setClock(time)
  settle()
}
// The seed is laid at the time that the clock shows, so the clock has to be set before it; the
// tests that start over repeat both steps in this order.
beforeEach(() => {
  setClock(MONDAY)
  seed()
})

const call = async <N extends EndpointName>(name: N, ask: Asked<N>, who = 'marta') =>
  (await asked(name, ask, who)) as Envelope & { data: Answered<N> }
/**
 * The name of the endpoint is the message of the check, so a failure inside a loop or a long test
 * tells which request was refused.
 */
const ask = async <N extends EndpointName>(name: N, record: Asked<N>): Promise<Answered<N>> => {
  const { data, errorMsg } = await call(name, record)
  expect(errorMsg, name).toBeUndefined()
  return data
}
/**
 * A missing list counts as 0, but a row without the field makes the total NaN, which no
 * `toBeCloseTo` accepts. The totals are compared loosely because adding tenths leaves small binary
 * remainders.
 */
const sum = (rows: readonly object[] | undefined, field: string) =>
  (rows ?? []).reduce((total, row) => total + (row as Record<string, number>)[field]!, 0)
const trend = (dateType: 'day' | 'month' | 'year', startDate: string, endDate: string) =>
  ask('getEnergyListByType', { projectCode, dateType, startDate, endDate })

test('every page tells the same figures', async () => {
  const day = await trend('day', '2026-12-13', '2026-12-13')
  const month = await trend('month', '2026-12-01', '2026-12-31')
  const year = await trend('year', '2026-01-01', '2026-12-31')
  const yesterday = await ask('getEnergyYesterdayStatistic', { projectId, groupType: 'month', year: 2026, month: 12 })
  const home = await ask('getBusinessEnergyOverview', { projectCode })
  const power = await ask('postPowerMonthOrYearStat', { projectId, groupType: 'month', year: '2026', month: '12' })

  expect(day.dayHourEnergyList).toHaveLength(24)
  expect(sum(day.dayHourEnergyList, 'energy')).toBeCloseTo(day.dayEnergy!)
  // December is asked for up to the 31st, but the days end with today, the 14th; the last but one
  // is therefore the 13th, the day asked for above.
  expect(month.monthDayEnergyList!.at(-2)!.energy).toBe(day.dayEnergy)
  expect(sum(month.monthDayEnergyList, 'energy')).toBeCloseTo(month.monthEnergy!)
  expect(year.yearMonthEnergyList!.at(-1)!.energy).toBe(month.monthEnergy)
  expect(sum(year.pvEnergyList, 'pvEnergy')).toBeCloseTo(year.pvEnergy)
  // Figures reach up to the last full hour: at 09:30 that is one second before nine.
  expect(await ask('getEnergyOverView', { projectCode })).toMatchObject({
    updateTime: '2026-12-14 08:59:59',
    monthEnergy: month.monthEnergy,
    yearEnergy: year.yearEnergy,
    samePeriodYearEnergyRate: year.samePeriodYearEnergyRate,
  })
  // The home page tells what was used without the part from the sun, so both lists are added day
  // by day, by index, to get back the figure of the month.
  const { pvEnergyList: sun } = home
  expect(home.monthDayEnergyList!.map(({ energy }, day) => energy! + sun![day]!.pvEnergy!)).toEqual(
    month.monthDayEnergyList!.map(({ energy }) => expect.closeTo(energy)),
  )
  expect(yesterday.yesterdayEnergyTotal).toBe(day.dayEnergy)
  expect(power.energyTotal).toBe(yesterday.currentMonthEnergyTotal)
  // These two totals stop at yesterday, so today's unfinished entry, the last of the month, has to
  // be taken off before they can agree.
  expect(power.energyTotal).toBeCloseTo(month.monthEnergy! - month.monthDayEnergyList!.at(-1)!.energy)
  for (const { energy, runModelEnergys } of power.energyStatList)
    expect(sum(runModelEnergys, 'runModelEnergy')).toBeCloseTo(energy)
})

test('what was wasted is the same by reason, by unit and in the bills', async () => {
  const { latestWasteList: months, wasteEnergy } = await ask('getLatestMonthWaste', { projectCode })
  const last = months.at(-1)!
  expect(months).toHaveLength(12)
  // The twelve months end with November, since the running month is left out; they are ordered
  // from old to new.
  expect(last.dt).toBe('2026-11-01')
  expect(sum(months, 'wasteEnergy')).toBeCloseTo(wasteEnergy)
  const heat = await ask('getWasteDetailByType', { ...november, wasteType: 'poor_heat' })
  // With a single unit the sum below would prove nothing about how the waste is shared out among
  // units.
  expect(heat.poorHeatNidList!.length).toBeGreaterThan(1)
  expect(sum(heat.poorHeatNidList, 'energy')).toBeCloseTo(heat.poorHeatEnergy!)
  expect(heat.poorHeatEnergy).toBe(last.poorHeatEnergy)
  const span = { projectCode, startDate: '2025-12-01', endDate: '2026-11-30' }
  const forgotten = await ask('forgetEnergyWaste', span)
  // The same twelve months, but told from new to old, hence the `reverse`.
  expect(forgotten.appHomePageEnergyWasteDtoList!.map((one) => one.energyWaste)).toEqual(
    months.map(({ forgetEnergy }) => forgetEnergy).reverse(),
  )
  // A price other than the 0.8 at the start shows that the bills use the one just set, also for
  // the month that is already over.
  await ask('updateElectricityPrice', { projectCode, electricityPrice: '2' })
  const bill = await ask('indexTopBanner', { projectCode })
  expect(bill!.lastMonthEnergyBillTotal).toBeCloseTo(last.energy * 2)
  // the bill is also about what the machines outside waste
  const all = last.wasteEnergy + last.poorHeatEnergy! + last.refrigerantEnergy!
  expect(bill!.lastMonthWasteEnergyBillTotal).toBeCloseTo(all * 2)
  // Both rates are shares of the month's energy, not percentages: a building rate of 0.1 and a
  // device rate of 0.05 would make 15 of 100 kWh wasted.
  expect((bill!.lastMonthBuildWasteEnergyRate! + bill!.lastMonthDeviceWasteEnergyRate!) * last.energy).toBeCloseTo(all)
})

test('the energy follows the units, and what was used before stays as it was', async () => {
  const hours = async (day: string) => (await trend('day', day, day)).dayHourEnergyList!.map(({ energy }) => energy)
  // It is 13:30 now, so `before` holds the thirteen hours 0 to 12, and its last entry is the hour
  // from twelve to one.
  at(MONDAY + 4 * HOUR)
  const before = await hours('2026-12-14')
  const controls = [{ name: 'onOff', value: '0' }]
  const all = { projectId, isAll: 1 as const, nidList: ['-1'], deviceType: 'indoor', repeatCheck: false, controls }
  await ask('batchDeviceControl', all) // at half past one
  at(MONDAY + 7 * HOUR)
  const after = await hours('2026-12-14')
  // By 16:30 the day has sixteen hours, so `daysOf` does not reuse the kept day of thirteen but
  // measures it anew from midnight. The first thirteen must still come out the same, although the
  // units are off by now.
  expect(after.slice(0, 13)).toEqual(before)
  // The units ran for half of the hour from one to two, so about half of a full hour is expected;
  // the margin leaves room for demand that differs by hour and for what is drawn besides.
  expect(after[13]! / before[12]!).toBeGreaterThan(0.4)
  expect(after[13]! / before[12]!).toBeLessThan(0.7)
  expect(after[14]! / before[12]!).toBeLessThan(0.2)
})

test('on the first of January the last year is told', async () => {
  at(Date.parse('2027-01-01T00:20+01:00'))
  const year = await trend('year', '2026-01-01', '2026-12-31')
  const { updateTime, yearEnergy } = await ask('getEnergyOverView', { projectCode })
  // Twenty minutes into the year no hour of it is over, so the overview still tells the old year,
  // up to its last second.
  expect([updateTime, yearEnergy]).toEqual(['2026-12-31 23:59:59', year.yearEnergy])
  const december = { projectId, groupType: 'month' as const, year: 2026, month: 12 }
  const { currentMonthEnergyTotal } = await ask('getEnergyYesterdayStatistic', december)
  // Yesterday is 31 December here, so a total that stops at yesterday covers the whole month.
  expect(currentMonthEnergyTotal).toBe(year.yearMonthEnergyList!.at(-1)!.energy)
})

/**
 * Turns one piece of advice into the schedule that follows it: the same units, off at the advised
 * time on every day of the week. `runTime` has no seconds, so '20:00:00' becomes '20:00'.
 * `forgetSmartSchId` carries the id of the advice.
 */
const schedule = ({ id, offTime, offIndoorList }: SwitchOffAdvice) => ({
  projectId,
  name: 'Smart',
  startDate: '2026-12-14',
  endDate: '2027-12-14',
  repeatMode: 1,
  scheduleRule: '0 0 0 ? * 1,2,3,4,5,6,7',
  forgetSmartSchId: id,
  taskInstructList: [
    {
      deviceNids: offIndoorList.map(({ nid }) => nid),
      runTime: offTime.slice(0, 5),
      propertyList: [{ name: 'onOff', value: '0' }],
    },
  ],
})
/**
 * Wednesday the 16th lies after the changes made on Monday and is over by the Thursday on which it
 * is looked at. The answer has one field per type of waste, so whichever is present is taken.
 */
const wasted = async (wasteType: 'forget' | 'over_run') => {
  const days = { projectCode, startDate: '2026-12-16', endDate: '2026-12-16', wasteType }
  const { forgetEnergy, overRunEnergy } = await ask('getWasteDetailByType', days)
  return forgetEnergy ?? overRunEnergy!
}

test('whoever follows the advice to switch off wastes less, and is not advised again', async () => {
  at(MONDAY + 3 * DAY)
  const careless = await wasted('forget')
  // Back to Monday with fresh data: the second run differs from the careless one only in that the
  // advice is followed.
  setClock(MONDAY)
  seed()
  const advice = await ask('getDeviceForTurnOff', november)
  expect(advice.length).toBeGreaterThan(1)
  const [{ offIndoorList, offTime, offSave }] = advice as [SwitchOffAdvice]
  const nidList = offIndoorList.map(({ nid }) => nid)
  // Asking again with the units and the time of the advice must give exactly the saving it
  // promised; a later time leaves less to save.
  expect(await ask('postModifyTimeOrDevice', { nidList, forgetOffTime: offTime })).toBe(offSave)
  expect(await ask('postModifyTimeOrDevice', { nidList, forgetOffTime: '23:59:00' })).toBeLessThan(offSave)
  expect(await ask('postIsSmartSchExist', { projectCode })).toBe(false)
  for (const one of advice) await ask('scheduleAdd', schedule(one))
  expect(await ask('postIsSmartSchExist', { projectCode })).toBe(true)
  expect(await ask('getDeviceForTurnOff', november)).toEqual([])
  at(MONDAY + 3 * DAY)
  expect(await wasted('forget')).toBeLessThan(careless / 3)
})

test('advice goes by the days that are looked at, and leaves rooms alone that must be cooled', async () => {
  const advised = async (span = november) =>
    (await ask('getDeviceForTurnOff', span)).flatMap(({ offIndoorList }) => offIndoorList.map(({ name }) => name))
  const before = await advised()
  // More than twenty names are needed for the last check to mean something: a fifth of a handful
  // would be hardly any.
  expect(before.length).toBeGreaterThan(20)
  expect(before.filter((name) => name.startsWith('Server room'))).toEqual([])
  const all = { projectId, isAll: 1 as const, nidList: ['-1'], deviceType: 'indoor', repeatCheck: false }
  await ask('batchDeviceControl', { ...all, controls: [{ name: 'onOff', value: '0' }] })
  at(MONDAY + 3 * DAY)
  // The command came after November, so advice drawn from November's days must not change by it.
  expect(await advised()).toEqual(before)
  const since = { projectCode, startDate: '2026-12-15', endDate: '2026-12-17' }
  expect((await advised(since)).length).toBeLessThan(before.length / 5) // some did not obey
})

test('a locked temperature ends the waste beyond it', async () => {
  at(MONDAY + 3 * DAY)
  const careless = await wasted('over_run')
  setClock(MONDAY)
  seed()
  const { heatList, coldList } = await ask('getDeviceForTempSetting', november)
  // The cast tells the type checker that there is a first group; were there none, reading its
  // fields would throw and fail the test.
  const [{ coldIndoorList, coldSave }] = coldList as [(typeof coldList)[0]]
  const nidList = coldIndoorList.map(({ nid }) => nid)
  const saving = (tempSetting: number) => ask('postModifyTempOrDevice', { nidList, tempSetting, tempType: 'cool' })
  expect(await saving(24)).toBe(coldSave)
  // When cooling, a higher setting needs less energy, so 26 must save more than the advised 24.
  expect(await saving(26)).toBeGreaterThan(coldSave)
  // Builds a command for just the listed units that switches a limit on and sets its value
  // together. Heating is limited from above and cooling from below, so the names of both controls
  // come from the caller.
  const lock = (units: readonly { nid: string }[], on: string, limit: string, value: number) => ({
    ...{ projectId, isAll: 0 as const, deviceType: 'indoor', repeatCheck: false },
    nidList: units.map(({ nid }) => nid),
    controls: [
      { name: on, value: '1' },
      { name: limit, value },
    ],
  })
  for (const one of heatList)
    await ask(
      'batchDeviceControl',
      lock(one.heatIndoorList, 'isLockHeatingTempUpper', 'lockHeatingTempUpperLimit', one.heatTemp),
    )
  for (const one of coldList)
    await ask(
      'batchDeviceControl',
      lock(one.coldIndoorList, 'isLockCoolingTempLower', 'lockCoolingTempLowerLimit', one.coldTemp),
    )
  at(MONDAY + 3 * DAY)
  expect(await wasted('over_run')).toBeLessThan(careless / 3)
})

/** What a browser gets for an address. */
function open(address: string): string | undefined {
  // The address of a report may have no host; the base only makes it parsable, and nothing but
  // path and query is used.
  const { pathname, searchParams } = new URL(address, 'http://local')
  let body: Buffer | undefined
  const response = { writeHead: () => response, end: (sent?: Buffer) => (body = sent) }
  // True does not mean that there is a report: it is also expected for an address that yields
  // none, where the body stays undefined.
  expect(sendReport(pathname, searchParams, response as never)).toBe(true)
  // Latin-1 turns each byte into one character, so no byte of the PDF is lost or merged as it
  // could be with UTF-8.
  return body?.toString('latin1')
}

test('a report that is asked for is written after some seconds', async () => {
  const newest = async () => (await ask('getReportListV3', { projectId, year: 2026 })).at(-1)
  expect(await newest()).toEqual({ yearMonthFormat: '2026-11', reportUrl: '' })
  const param = (startDate: string, endDate: string) => JSON.stringify({ projectId, startDate, endDate })
  const type = 'energy_saving_monthly_report'
  // No text, broken JSON, JSON that is no object, a span of two months, and a month that is not
  // over yet.
  for (const wrong of ['', '{', 'null', param('2026-11-01', '2026-12-31'), param('2026-12-01', '2026-12-31')])
    expect((await call('postReportSubmit', { param: wrong, type })).success, wrong).toBe(false)
  await ask('postReportSubmit', { param: param('2026-11-01', '2026-11-30'), type })
  setClock(MONDAY + 5000)
  expect((await newest())!.reportUrl).toBe('')
  setClock(MONDAY + 16_000)
  const { reportUrl } = (await newest())!
  expect(open(reportUrl)).toMatch(/^%PDF/)
  // Swapping the project number in a working address must not open anything.
  expect(open(reportUrl.replace('1001', '1002'))).toBeUndefined()

  setClock(Date.parse('2027-01-04T09:00+01:00'))
  // On 4 January the monthly list still ends with November, while the annual report up to December
  // can already be asked for.
  expect((await ask('getReportListV3', { projectId, year: 2026 })).at(-1)!.yearMonthFormat).toBe('2026-11')
  const [whole] = (await ask('getReportYearMonthList', { projectId, year: '2026' })).annualYearMonthVOList
  expect(whole).toMatchObject({ endYearMonth: { yearMonthFormat: '2026-12' }, reportUrl: '' })
  const annual = { param: param('2026-01-01', '2026-12-01'), type: 'air_conditioning_annual_report' as const }
  expect((await call('postReportSubmit', annual)).success).toBe(true)
})

test('nobody learns or changes what is not theirs', async () => {
  const nidList = ['n1001-1']
  // The records are typed `unknown` so that different endpoints fit into one list. They are
  // refused for the caller, not for their content: the report lacks its dates and must still give
  // 404, so access is checked first.
  const tries: [EndpointName, unknown][] = [
    ['getEnergyListByType', { ...november, dateType: 'month' }],
    ['updateElectricityPrice', { projectCode, electricityPrice: '1' }],
    ['modifyEnergySaveModules', { projectCode, moduleDTOList: [] }],
    ['postReportSubmit', { param: JSON.stringify({ projectId }), type: 'energy_saving_monthly_report' }],
    ['postPowerMonthOrYearStat', { projectId, groupType: 'year', year: 2026 }],
    ['postModifyTimeOrDevice', { nidList, forgetOffTime: '20:00:00' }],
  ]
  for (const [name, record] of tries) expect((await call(name, record as never, 'pavel')).errorCode, name).toBe(404)
  // Fetched by a caller who may have it, so that the schedule tried below is a proper one and only
  // the other caller is the reason for the 403.
  const [advice] = await ask('getDeviceForTurnOff', november)
  expect((await call('getDeviceForTurnOff', november, 'jonas')).errorCode).toBe(403)
  expect((await call('getDeviceForTempSetting', november, 'jonas')).errorCode).toBe(403)
  expect((await call('scheduleAdd', schedule(advice!), 'jonas')).errorCode).toBe(403)
})

test('what cannot be understood is refused and changes nothing', async () => {
  // '100.01' is just beyond the highest price and '1.234' has a decimal too many. '1e1' would pass
  // as the number 10, so the form of the text has to be checked, not just its value.
  for (const electricityPrice of ['', '-1', 'abc', '100.01', '1.234', '1e1'])
    expect((await call('updateElectricityPrice', { projectCode, electricityPrice })).success, electricityPrice).toBe(
      false,
    )
  expect(await ask('getElectricityPrice', { projectCode })).toBe(0.8)
  const off = (module: string) => ({
    projectCode,
    moduleDTOList: [
      { module: 'poor_heat', isDisplay: false },
      { module, isDisplay: false },
    ],
  })
  // The first entry is valid and only the second is misspelt. All five must still be shown
  // afterwards, so nothing is stored before the whole list has been checked.
  expect((await call('modifyEnergySaveModules', off('poor_haet'))).success).toBe(false)
  const shown = async () => (await ask('getEnergySaveModules', { projectCode })).filter(({ isDisplay }) => isDisplay)
  expect(await shown()).toHaveLength(5)
  await ask('modifyEnergySaveModules', off('forget_off'))
  expect(await shown()).toHaveLength(3)
  const nidList = ['n1001-1']
  // Among these are 31 November, which does not exist, and a start after the end. The empty
  // temperature matters because `Number('')` is 0 and would pass for a setting.
  const wrong: [EndpointName, unknown][] = [
    ['getEnergyListByType', { ...november, dateType: 'week' }],
    ['getEnergyListByType', { ...november, dateType: 'day', startDate: '2026-11-31' }],
    ['getEnergyListByType', { ...november, dateType: 'day', startDate: '2026-12-01' }],
    ['getWasteDetailByType', november],
    ['postModifyTimeOrDevice', { nidList: [], forgetOffTime: '20:00:00' }],
    ['postModifyTimeOrDevice', { nidList, forgetOffTime: '25:00:00' }],
    ['postModifyTempOrDevice', { nidList, tempSetting: '', tempType: 'heat' }],
    ['postPowerMonthOrYearStat', { projectId, groupType: 'month', year: 2026 }],
  ]
  for (const [name, record] of wrong) expect((await call(name, record as never)).errorCode, name).toBe(400)
})
