import { expect, it } from 'vitest'
import { switchLang } from '@/locale'
import { figureOf, written } from './figures'

const shown = (amount?: number | null) => {
  const { value, tenThousands } = figureOf(amount)
  return written(value) + (tenThousands ? '万' : '')
}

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
