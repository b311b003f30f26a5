/*
 * Checks how figures are rounded and written in several languages. The language is shared state
 * that the formatters read when called, so each switch is awaited before anything is written.
 */
import { expect, it } from 'vitest'
import { packs, switchLang } from '@/locale'
import { decimal, figureOf, measured, scaled, written } from './figures'

const shown = (amount?: number | null) => {
  const { value, tenThousands } = figureOf(amount)
  return written(value) + (tenThousands ? '万' : '')
}

// The limits are tested from both sides: 999.96 is below 1,000 and rounds to one digit, giving
// 1000; 100,000.04 is rounded first and so is not above 100,000; 129,999 becomes 12.9999 and then
// 13.
it.each([
  [null, '0', '0'],
  [12.34, '12.3', '12.3'],
  [999.96, '1,000', '1000'],
  [41_320.9, '41,321', '41321'],
  [100_000.04, '100,000', '100000'],
  [543_173.35, '543,173', '54.3万'],
  [129_999, '129,999', '13万'],
])('writes %s as %s, and in Chinese as %s', async (amount, english, chinese) => {
  await switchLang('en')
  expect(shown(amount)).toBe(english)
  await switchLang('cn')
  expect(shown(amount)).toBe(chinese)
})

// The last three readings are no plain decimals and must stay untouched. 0.0005 would be lost with
// the usual three digits after the point.
it.each([
  ['en', '1,234.5', '0.25', '15,600', '0.0005', ['23.50', '-3.5', '26', '--', '22:30', 'V1.2.3']],
  ['zh-Hans', '1234.5', '0.25', '15,600', '0.0005', ['23.50', '-3.5', '26', '--', '22:30', 'V1.2.3']],
  ['de-DE', '1.234,5', '0,25', '15.600', '0,0005', ['23,50', '-3,5', '26', '--', '22:30', 'V1.2.3']],
  ['ar-SA', '1,234.5', '0.25', '15,600', '0.0005', ['23.50', '-3.5', '26', '--', '22:30', 'V1.2.3']],
])('in %s every figure has the marks of the language', async (language, amount, small, scale, fine, readings) => {
  if (!packs.includes(language)) packs.push(language) // its texts are not needed
  await switchLang(language)
  expect([written(1234.5), measured(0.254), scaled(15_600), scaled(0.0005)]).toEqual([amount, small, scale, fine])
  expect([decimal(23.499, 2), ...['-3.5', 26, '--', '22:30', 'V1.2.3'].map((one) => decimal(one))]).toEqual(readings)
})
