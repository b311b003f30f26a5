/*
 * Checks where `columnOf` puts the commands of a day, in rpx and with its gap of 4 included.
 */
import { expect, it } from 'vitest'
import { columnOf, type DayLine } from './dayColumns'

const line = (time: string, lines: 1 | 2 = 1): DayLine => ({ time, text: '', lines })
const offsets = (...lines: DayLine[]) => columnOf(lines).lines.map(({ offset }) => offset)

it('stands commands at their hours, and never one over another', () => {
  expect(columnOf([line('07:30')]).top).toBe(660)
  // 10:00 lies at 880; less the top of 616 and the head of 88 that leaves 176, and 180 with the
  // gap.
  expect(offsets(line('07:00'), line('10:00'))).toEqual([4, 180])
  expect(offsets(line('07:30'), line('07:00'))).toEqual([4, 48])
  expect(offsets(line('07:00', 2), line('07:10'), line('07:20', 2), line('07:30'))).toEqual([4, 92, 136, 224])
})
