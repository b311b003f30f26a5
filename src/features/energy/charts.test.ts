/*
 * Checks the charts' options as plain data, without drawing anything. `drawn` reduces an option to
 * its labels and bar values, while `told` holds the figures in words that go with them. The cases
 * cover rounding to tenths, missing values and the split by use.
 */
import { beforeAll, expect, it } from 'vitest'
import { allTexts } from '@/locale'
import { potentialOption, powerOption, shareOption, trendOption, wasteOption } from './charts'

beforeAll(allTexts)

interface Drawn {
  xAxis: { data: string[] }
  series: { data: number[]; stack?: string }[]
}
/**
 * The labels come first and then one array for each series, so index 1 is the first series.
 */
const drawn = (option: unknown) => {
  const { xAxis, series } = option as Drawn
  return [xAxis.data, ...series.map(({ data }) => data)]
}

it.each([
  ['day', '2024-05-20 13:00:00', '13:00'],
  ['month', '2024-05-20', '20'],
  ['year', '2024-05-01', '05'],
] as const)('names the bars of a %s', (step, dt, label) => {
  expect(drawn(trendOption(step, [{ dt, energy: 12.345 }]))).toEqual([[label], [12.3]])
})

it('puts the sun on top of the grid, row by row', () => {
  const rows = [
    { dt: '2024-05-01', energy: 10 },
    { dt: '2024-05-02', energy: 20 },
  ]
  // The sun has one row for two days: the missing one counts as 0, and the total is 10 + 3.2 =
  // 13.2.
  const option = trendOption('month', rows, [{ pvEnergy: 3.21 }])
  expect(drawn(option)).toEqual([
    ['01', '02'],
    [10, 20],
    [3.2, 0],
  ])
  expect((option as unknown as Drawn).series.map(({ stack }) => stack)).toEqual(['all', 'all'])
  expect(option.told?.rows.at(-1)?.data).toEqual([13.2, 20])
})

it('draws a month without waste as empty days', () => {
  const days = [{ dt: '2024-05-01' }, { dt: '2024-05-02' }]
  expect(drawn(wasteOption(days, [0, 4.56], '#625EE2'))[1]).toEqual([0, 4.6])
  expect(drawn(shareOption(days))[1]).toEqual([0, 0])
  expect(drawn(potentialOption([]))).toEqual([[], [], []])
})

it('says what a bar was used for', () => {
  // The uses carry no names: their position alone makes them cooling, heating or other.
  const runModelEnergys = [1, 2, 3].map((runModelEnergy) => ({ runModelEnergy }))
  const { told } = powerOption([{ month: 5, day: 20, energy: 6, runModelEnergys }], '2024')
  expect(told).toMatchObject({ titles: ['May 20'], lead: { data: [6] } })
  expect(told?.rows.map(({ name, data }) => [name, data])).toEqual([
    ['Cooling', [1]],
    ['Heating', [2]],
    ['Other', [3]],
  ])
  const two = [1, 2].map((day) => ({ month: 5, day, energy: 6, runModelEnergys }))
  // `whole` adds up one use over all bars, here 1 + 1, 2 + 2 and 3 + 3.
  expect(powerOption(two, '2024').told?.rows.map(({ whole }) => whole)).toEqual([2, 4, 6])
  expect(powerOption([{ month: 5, energy: 6 }], '2024').told).toMatchObject({ titles: ['May 2024'], rows: [] })
})
