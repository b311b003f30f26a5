import { beforeAll, expect, it } from 'vitest'
import { switchLang } from '@/locale'
import { changeFigure, energyFigure, moneyFigure, readPrice } from './figures'

beforeAll(() => switchLang('cn'))

it('counts in ten thousands in Chinese only', async () => {
  await switchLang('en')
  expect([energyFigure(543_173.3), moneyFigure(123_456.7)].map(({ value }) => value)).toEqual([543_173, 123_456.7])
  await switchLang('cn')
})

it.each([
  [undefined, 0, false],
  [99_999.99, 99_999, false],
  [100_000, 100_000, false],
  [100_001, 10, true],
  [123_456.78, 12.3, true],
  [129_999, 12.9, true],
  [-5.5, -5, false],
])('shows %s kWh as %s', (energy, value, tenThousands) => {
  expect(energyFigure(energy)).toEqual({ value, tenThousands })
})

it.each([
  [null, 0, false],
  [12.34, 12.3, false],
  [-3.26, 3.3, false],
  [100_000.04, 100_000, false],
  [123_456.7, 12.3, true],
  [150_000.26, 15, true],
])('shows an amount of %s as %s', (amount, value, tenThousands) => {
  expect(moneyFigure(amount)).toEqual({ value, tenThousands })
})

it('tells a fall by its size', () => {
  expect(changeFigure(-6.24)).toEqual({ value: 6.2, isUp: false })
})

it.each([
  ['12.345', '12.34'],
  ['12.999', '12.99'],
  ['7.', '7'],
  ['0,85', '0.85'],
  ['.5', '0.5'],
  ['100', '100'],
  ['0', '0'],
  ['100.01', undefined],
  ['100.001', undefined],
  ['', undefined],
  ['-1', undefined],
  ['1e1', undefined],
  ['abc', undefined],
])('reads the price "%s" as %s', (typed, price) => {
  expect(readPrice(typed)).toBe(price)
})
