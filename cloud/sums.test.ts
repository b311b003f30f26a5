/*
 * Checks that the totals in the answers of the local cloud agree with the parts told beside them.
 * `beforeAll` sets the clock, seeds, and collects in `places` the projects to look at, each with
 * one person who sees it. Four tests hand a check to `everywhere`, which runs it for each of these
 * pairs with an `ask` bound to that person and centre. The last test goes another way: it puts the
 * found questions as `OWNER` and lets `wrongSums` search the answers without knowing their shape.
 */
import { beforeAll, expect, test } from 'vitest'
import type { Answered, Asked } from '../src/api/calls'
import type { EndpointName } from '../src/api/endpoints'
import { kindIds } from '../src/config/kinds'
import { asked } from './asked'
import { setClock } from './core/clock'
import type { Call } from './core/serve'
import type { Site } from './model/machines'
import type { Person } from './people'
import { visible } from './projects'
import { findQuestions, OWNER, places as asking, put, questions } from './questions'
import { seed, tourists } from './seed'

/**
 * The offset makes this one moment in whatever time zone the tests run. At this clock the day,
 * December and the year 2026 are still going on, so the spans below cover both finished and
 * unfinished periods.
 */
const MONDAY = Date.parse('2026-12-14T09:30+01:00')
/**
 * Filled only when `beforeAll` runs. It is still empty while the tests are being declared, so read
 * it inside a test.
 */
let places: [Site, Person][] = []

beforeAll(() => {
  setClock(MONDAY)
  seed()
  // Keyed by site, so a project that several tourists see is checked once, as the first of them.
  // The cut to twelve comes before the filter, so sites with `only` use up some of the twelve.
  const found = new Map<string, [Site, Person]>()
  for (const { person } of tourists)
    for (const centre of ['main', 'eu'])
      // of a company's hundreds of branches, one is like the other
      for (const site of visible({ person, centre } as Call).slice(0, 12))
        if (!site.only && !found.has(site.id)) found.set(site.id, [site, person])
  places = [...found.values()]
})

/**
 * A missing list gives no numbers and a missing field counts as 0: [{ energy: '1.5' }, {}] becomes
 * [1.5, 0]. A misspelt field therefore sums to 0 and shows up only where the total is not 0 as
 * well.
 */
const figures = (list: readonly object[] | undefined, field: string) =>
  (list ?? []).map((one) => Number((one as Record<string, unknown>)[field] ?? 0))
const sum = (list: readonly number[]) => list.reduce((all, one) => all + one, 0)

/** Checks every project that an account of the seed sees. No call may be refused there. */
async function everywhere(check: (ask: Ask, site: Site) => Promise<void>) {
  // One project after the other. The first expectation that fails ends the whole test, so later
  // projects are not looked at then.
  for (const [site, person] of places) {
    const ask: Ask = async (name, record, more) => {
      // `more` is spread last, so a check can add to the call or replace its centre.
      const { data, errorMsg } = await asked(name, record, person, { centre: site.centre, ...more })
      expect(errorMsg, `${name} of ${site.name}`).toBeUndefined()
      return data as Answered<typeof name>
    }
    await check(ask, site)
  }
}
/**
 * The name of the endpoint decides the type of the question and of the answer, so a check reads
 * its fields without casts.
 */
type Ask = <N extends EndpointName>(name: N, record: Asked<N>, more?: Partial<Call>) => Promise<Answered<N>>
const december = { dateType: 'month', startDate: '2026-12-01', endDate: '2026-12-31' } as const

test('there are projects of every kind to look at', () => {
  // The other tests choose by kind or just walk through `places`. Without this one, a kind that
  // lost its last project, or an empty `places`, would let them pass with nothing checked.
  const seeded = places.map(([{ kind }]) => kind)
  expect(
    kindIds
      .filter((kind) => !seeded.includes(kind))
      .map((kind) => `cloud/seed.ts shows nobody a project of the kind ${kind}`),
  ).toEqual([])
})

test('the energy of a period is that of its parts, in every project', async () => {
  await everywhere(async (ask, { code: projectCode = '', id: projectId, name }) => {
    // A finished day and the running one, the running month and a finished one, the running year
    // and a leap year.
    const spans = [
      ['day', '2026-12-13', '2026-12-13'],
      ['day', '2026-12-14', '2026-12-14'],
      ['month', '2026-12-01', '2026-12-31'],
      ['month', '2026-02-01', '2026-02-28'],
      ['year', '2026-01-01', '2026-12-31'],
      ['year', '2024-01-01', '2024-12-31'],
    ] as const
    for (const [dateType, startDate, endDate] of spans) {
      // The total and the list have other names for a day, a month and a year, so the first one
      // present is taken. With 0 digits `toBeCloseTo` allows a difference below 0.5: 1240.3
      // matches 1240.7 but not 1240.9. An answer without a total fails.
      const told = await ask('getEnergyListByType', { projectCode, dateType, startDate, endDate })
      const whole = told.dayEnergy ?? told.monthEnergy ?? told.yearEnergy
      const parts = told.dayHourEnergyList ?? told.monthDayEnergyList ?? told.yearMonthEnergyList
      expect(sum(figures(parts, 'energy')), `${name} ${startDate} ${dateType}`).toBeCloseTo(whole!, 0)
      expect(sum(figures(told.pvEnergyList, 'pvEnergy')), name).toBeCloseTo(told.pvEnergy, 0)
    }
    // With `energyHome` in the call the month's total covers grid and sun together, so both lists
    // go into one sum. In the loop above, the list of days alone has to make the total.
    const home = await ask('getEnergyListByType', { projectCode, ...december }, { energyHome: true })
    const parts = [...figures(home.monthDayEnergyList, 'energy'), ...figures(home.pvEnergyList, 'pvEnergy')]
    expect(sum(parts), `grid and sun of ${name}`).toBeCloseTo(home.monthEnergy!, 0)

    const view = await ask('getEnergyOverView', { projectCode })
    expect(sum(figures(view.yearMonthEnergyList, 'energy')), name).toBeCloseTo(view.yearEnergy!, 0)

    // `month` stays undefined when a whole year is asked for.
    for (const [groupType, year, month] of [
      ['month', '2026', '12'],
      ['year', '2025', undefined],
    ] as const) {
      const power = await ask('postPowerMonthOrYearStat', { projectId, groupType, year, month })
      expect(sum(figures(power.energyStatList, 'energy')), name).toBeCloseTo(power.energyTotal, 0)
      // The second level: within each entry, the energy of the run modes has to make up the energy
      // of that entry.
      for (const { energy, runModelEnergys } of power.energyStatList)
        expect(sum(figures(runModelEnergys, 'runModelEnergy')), name).toBeCloseTo(energy, 0)
    }
  })
})

test('a comparison is that of the totals, in every project, leap years included', async () => {
  // `year % 4` is enough for the years asked here: 2024 gives 02-29, 2025 and 2026 give 02-28. The
  // order of the rows matters, as `before` keeps last year's totals by row.
  const ends = (year: number) => [
    ['month', '02-01', year % 4 ? '02-28' : '02-29'] as const,
    ['month', '03-01', '03-31'] as const,
    ['year', '01-01', '12-31'] as const,
  ]
  await everywhere(async (ask, { code: projectCode = '', name }) => {
    const before: (number | undefined)[] = []
    // nothing is known of the year before the first one, and the last one goes on
    for (const year of [2024, 2025, 2026])
      for (const [i, [dateType, first, last]] of ends(year).entries()) {
        const span = { startDate: `${year}-${first}`, endDate: `${year}-${last}` }
        const told = await ask('getEnergyListByType', { projectCode, dateType, ...span })
        const total = told.monthEnergy ?? told.yearEnergy!
        const rate = told.samePeriodMonthEnergyRate ?? told.samePeriodYearEnergyRate
        // Rates are percentages, matched to within 0.05. Equal use on each day still gives a
        // change after a leap year: 28 days against 29 is (28 / 29 - 1) * 100, about -3.4. Without
        // a total for the year before, or with one of 0, no rate may be told.
        const expected = before[i] ? expect.closeTo((total / before[i] - 1) * 100, 1) : undefined
        if (year < 2026 || dateType === 'month') expect(rate, `${name} ${span.startDate}`).toEqual(expected)
        // Stored after the comparison. Any earlier, the year would be compared with itself.
        before[i] = total
      }
  })
})

test('what could be saved is what its reasons add up to, month by month', async () => {
  await everywhere(async (ask, { code: projectCode = '', name }) => {
    const { latestWasteList, wasteEnergy } = await ask('getLatestMonthWaste', { projectCode })
    expect(sum(figures(latestWasteList, 'wasteEnergy')), name).toBeCloseTo(wasteEnergy, 0)
    for (const month of latestWasteList) {
      // A reason may be absent from a month and then counts as nothing.
      const { forgetEnergy = 0, overRunEnergy = 0, openWindowEnergy = 0 } = month
      expect(forgetEnergy + overRunEnergy + openWindowEnergy, `${name} ${month.dt}`).toBeCloseTo(month.wasteEnergy, 0)
      expect(month.normalEnergy + month.wasteEnergy, `${name} ${month.dt}`).toBeCloseTo(month.energy, 0)
    }
  })
})

test('every unit is counted in one state, in every project', async () => {
  await everywhere(async (ask, { id: projectId, kind, name }) => {
    // The kinds have different endpoints for their counts, and `zir` has to pass the first two
    // checks. Counts are whole numbers, so they are compared exactly.
    if (kind === 'zef' || kind === 'zir') {
      const { total, deviceStatus } = await ask('postRealtimeContractStatistic', {
        projectId,
        deviceType: ['indoor'],
      } as never)
      expect(total, name).toBeGreaterThanOrEqual(0)
      expect(sum(figures(deviceStatus, 'value')), name).toBe(total)
    }
    if (kind === 'heatPump' || kind === 'zir') {
      const counts = await ask('getDeviceStatistic', { projectId })
      // The same units are split twice, by state and by type, and both splits have to reach the
      // total.
      const { heatingUnitTotal, heatingWaterUnitTotal, moduleUnitTotal } = counts
      expect(sum(figures(counts.deviceStatus, 'value')), name).toBe(counts.total)
      expect(heatingUnitTotal + heatingWaterUnitTotal + moduleUnitTotal, name).toBe(counts.total)
    }
    if (kind === 'water' || kind === 'air-compressor') {
      const { total, deviceStatus } = await ask('getWaterDeviceStatistic', { projectId })
      expect(sum(figures(deviceStatus, 'value')), name).toBe(total)
    }
  })
})

const AMOUNT = /energy|cost|bonus|amount/i
/** Where an answer tells an amount, and in a list beside it the parts of that, which do not add up to it. */
function wrongSums(answer: unknown, way: string): string[] {
  if (!answer || typeof answer !== 'object') return []
  const lists = Object.entries(answer).filter((entry): entry is [string, object[]] => Array.isArray(entry[1]))
  const wrong = Object.entries(answer).flatMap(([field, whole]) =>
    lists.flatMap(([name, list]) => {
      // The total may be named like its parts or with `Total` added: `energyTotal` 30 is checked
      // against a list whose `energy` is 10 and 20. A list counts as the parts only if it is not
      // empty and each entry has that field. `Object(one)` keeps `in` from throwing on plain
      // numbers, texts and null.
      const part = field.replace('Total', '')
      if (!AMOUNT.test(field) || !list.length || !list.every((one) => part in Object(one))) return []
      // Each rounded number may be off by 0.05, the total too: 31 days allow 32 * 0.05 = 1.6. A
      // total that is no number gives NaN and is reported.
      const isSum = Math.abs(sum(figures(list, part)) - Number(whole)) <= 0.05 * (list.length + 1) // all are rounded
      return isSum ? [] : `${way}.${field} is not the sum of ${name}`
    }),
  )
  // Goes down into lists as well, so a path holds their indexes. Plain values and null end the
  // descent.
  return [...wrong, ...Object.entries(answer).flatMap(([name, one]) => wrongSums(one, `${way}.${name}`))]
}
test('whatever is told in parts adds up, in the answers of all endpoints', async () => {
  await findQuestions()
  // The path starts with the question and leaves out the place, so the same contradiction in
  // several places is reported once.
  const wrong = new Set<string>()
  for (const place of asking)
    for (const question of questions) {
      const { data } = await put({ ...question, place }, OWNER)
      for (const one of wrongSums(data, question.name)) wrong.add(one)
    }
  // Compared as one list, so a failure shows all contradictions together.
  expect([...wrong]).toEqual([])
})
