/*
 * Checks the options built for line charts as plain data, without drawing: where dots appear, and
 * how curves are spread over scales.
 */
import { expect, test } from 'vitest'
import { lineOption } from './chart'

test('a curve has no dots, but for values that stand alone between gaps', () => {
  const dots = (data: (number | undefined)[]) => {
    const { series } = lineOption({ labels: data.map(String), series: [{ data }] })
    const [curve] = series as { showSymbol: boolean; data: (number | null | { value: number; symbolSize: 0 })[] }[]
    // Plain numbers are the values with a dot. Gaps are null and values within a line are objects
    // with symbol size 0, so both become "-".
    return curve!.showSymbol && curve!.data.map((one) => (typeof one === 'number' ? one : '-')).join('')
  }
  expect(dots([1, 2, undefined, 3, 4])).toBe(false)
  expect(dots([1, 2, undefined, 5, undefined, 3, 4])).toBe('---5---')
  expect(dots([7])).toBe('7')
})

test('each unit has a scale of its own, and nothing but gaps is no chart', () => {
  const { told, yAxis, series } = lineOption({
    labels: ['1', '2'],
    series: [
      { name: 'Power', unit: 'kW', data: [1, 2] },
      { name: 'Hours', unit: 'h', data: [15_600, 15_601] },
      { name: 'Fan', unit: 'kW', data: [3, null] },
      { name: 'Efficiency', data: [5, 5] },
      { name: 'Oil', unit: '℃', data: [null, null] },
    ],
  })
  // Oil has only gaps and gets no scale; its index falls back to 0, so it is left out here.
  expect((series as { yAxisIndex: number }[]).map(({ yAxisIndex }) => yAxisIndex).slice(0, 4)).toEqual([0, 1, 0, 2])
  // The third scale exists but is not written, as only the first two are shown.
  expect((yAxis as { show: boolean }[]).map(({ show }) => show)).toEqual([true, true, false])
  expect(told).toMatchObject({ axes: ['kW', 'h', 'Efficiency'], filled: true })
  expect(lineOption({ labels: ['1'], series: [{ data: [undefined] }] }).told?.filled).toBe(false)
})
