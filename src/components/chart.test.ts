import { expect, test } from 'vitest'
import { lineOption } from './chart'

test('a curve has no dots, but for values that stand alone between gaps', () => {
  const dots = (data: (number | undefined)[]) => {
    const { series } = lineOption({ labels: data.map(String), series: [{ data }] })
    const [curve] = series as { showSymbol: boolean; data: (number | null | { value: number; symbolSize: 0 })[] }[]
    return curve!.showSymbol && curve!.data.map((one) => (typeof one === 'number' ? one : '-')).join('')
  }
  expect(dots([1, 2, undefined, 3, 4])).toBe(false)
  expect(dots([1, 2, undefined, 5, undefined, 3, 4])).toBe('---5---')
  expect(dots([7])).toBe('7')
})
