/*
 * Checks the minutes left to retry a failed task, and the words for what a task commanded.
 */
import { beforeAll, expect, it } from 'vitest'
import { allTexts } from '@/locale'
import { keepTimeOf } from '@/utils/time'
import { minutesLeft, taskRows } from './task'

beforeAll(allTexts)

it.each([
  [59.4, 4, 1],
  [59.6, 4, 0],
  [20, 2, 40],
  [20, 3, 0], // nothing has failed
  [70, 4, 0],
] as const)('%d minutes after a task of outcome %d there are %d left', (minutes, status, left) => {
  // In this zone 08:00 is 10:00 UTC, the moment from which `now` counts.
  keepTimeOf(() => ({ gmtZoneId: 'GMT-02:00' }))
  const now = Date.parse('2026-03-09T10:00Z') + minutes * 60_000
  expect(minutesLeft({ status, prjRunTime: '2026-03-09 08:00:00' }, now)).toBe(left)
  keepTimeOf(() => undefined)
})

it.each([
  [{ tempSetting: 45 }, ['Set temperature 45.0℃']],
  [{ onOff: 1, waterLevelSetting: 2 }, ['ON', 'Set water level 50%']],
  [{ onOff: 0, tempSetting: 45 }, ['OFF']],
])('tells of %o all that it does', (told, texts) => {
  const controls = Object.entries(told).map(([name, value]) => ({ name, value: String(value) }))
  const task = { runContext: JSON.stringify(controls) } as Parameters<typeof taskRows>[0]
  expect(taskRows(task).basic.map(({ text }) => text)).toEqual(texts)
})
