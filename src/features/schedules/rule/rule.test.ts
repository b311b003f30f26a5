/*
 * Checks how a repeat mode and its days become a stored rule, how days and command times are read
 * from or put into such a rule, and how both are worded. The wordings compared are English, so the
 * texts are loaded before the tests run.
 */
import { beforeAll, describe, expect, it } from 'vitest'
import { allTexts } from '@/locale'
import { commandRule, daysOf, excludedText, plantWords, repeatOf, repeatText } from './rule'

beforeAll(allTexts)

describe('the rule of a schedule', () => {
  it.each([
    [1, [], '1,2,3,4,5,6,7', false],
    [2, [3], '1,2,3,4,5', false],
    [3, [], '6,7', false],
    [4, [], '1,2,3,4,5,6,7', true],
    [0, [7, 1], '1,7', false],
  ])('mode %i with days %j gives %s', (mode, days, list, holidaySchedule) => {
    // Only mode 0 uses the days it is given, sorted: [7, 1] becomes 1,7, while mode 2 ignores [3].
    expect(repeatOf(mode, days)).toMatchObject({ scheduleRule: `0 0 0 ? * ${list}`, holidaySchedule })
  })

  it('forgets holidays that were left out when the days are no longer chosen ones', () => {
    expect([0, 1, 4].map((mode) => repeatOf(mode, [2], true).ignoreHoliday)).toEqual([true, false, false])
  })

  it('reads days with and without leading zeros in the time, and from an empty rule', () => {
    // The days are the sixth part of a rule; "0 30 7" has only three, so it yields none.
    expect(['0 5 7 ? * 1,2', '0 05 07 ? * 1,2', '', '0 30 7'].map(daysOf)).toEqual([[1, 2], [1, 2], [], []])
  })

  it('gives a command its time', () => {
    // The first five characters, "0 0 0", give way to the time, and converting to numbers drops
    // the leading zeros.
    expect(commandRule('08:05', '0 0 0 ? * 1,2,3')).toBe('0 5 8 ? * 1,2,3')
    expect(commandRule('00:00', '')).toBe('0 0 0')
  })

  it('is told in words, Monday first', () => {
    expect(repeatText(repeatOf(0, [7, 1, 3], true))).toBe('Mon, Wed, Sun (Skip holidays)')
    expect(repeatText({ repeatMode: 1, ignoreHoliday: true, scheduleRule: '' })).toBe('Every day')
    expect([repeatText(repeatOf(3)), repeatText(repeatOf(3), plantWords)]).toEqual(['Weekend (Sat, Sun)', 'Weekend'])
    expect(repeatText({})).toBe('')
  })
})

it('writes days that are left out', () => {
  // A span whose two ends are the same day is written as that one day.
  expect(['2024-05-01', '2024-05-03~2024-05-05', '2024-05-10~2024-05-10'].map(excludedText)).toEqual([
    '2024-05-01',
    '2024-05-03 ~ 2024-05-05',
    '2024-05-10',
  ])
})
