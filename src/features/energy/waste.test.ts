import { expect, it } from 'vitest'
import { switchLang } from '@/locale'
import { lastMonths, thisMonth, wasteText } from './waste'

it.each([
  [new Date(2025, 2, 10), '2024-03-01', '2025-02-28', '2025-03-31'],
  [new Date(2025, 0, 31), '2024-01-01', '2024-12-31', '2025-01-31'],
  [new Date(2024, 2, 31), '2023-03-01', '2024-02-29', '2024-03-31'],
])('asks for whole months on %s', (today, from, to, end) => {
  expect(lastMonths(today)).toEqual({ startDate: from, endDate: to })
  expect(thisMonth(today).endDate).toBe(end)
})

it('counts large amounts in ten thousands in Chinese only', async () => {
  await switchLang('cn')
  expect([100_001, 100_000, 1234.9, undefined].map(wasteText)).toEqual(['10万', '100000', '1234', '0'])
  await switchLang('en')
  expect(wasteText(123_456.7)).toBe('123,456')
})
