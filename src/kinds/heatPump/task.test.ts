import { afterEach, beforeAll, expect, it, vi } from 'vitest'
import { allTexts } from '@/locale'
import { minutesLeft, taskRows } from './task'

beforeAll(allTexts)
afterEach(() => vi.restoreAllMocks())

const ran = '2026-03-09 08:00:00'
const after = (minutes: number) => new Date(2026, 2, 9, 8, 0).getTime() + minutes * 60_000
const here = () => {
  const hours = -new Date(2026, 2, 9).getTimezoneOffset() / 60
  return `GMT${hours < 0 ? '-' : '+'}${String(Math.abs(hours)).padStart(2, '0')}:00`
}

it.each([
  [59.4, 4, 1],
  [59.6, 4, 0],
  [20, 2, 40],
  [20, 3, 0], // nothing has failed
  [70, 4, 0],
] as const)('%d minutes after a task of outcome %d there are %d left', (minutes, status, left) =>
  expect(minutesLeft({ status, prjRunTime: ran }, { gmtZoneId: here() }, after(minutes))).toBe(left),
)

it('reads the time of the task on the clock of the project', () => {
  vi.spyOn(Date.prototype, 'getTimezoneOffset').mockReturnValue(-60)
  // the phone is at GMT+1 (-60): the project's clock is three hours behind, and the task ran half an hour ago
  const project = { gmtZoneId: 'GMT-02:00' }
  expect(minutesLeft({ status: 4, prjRunTime: ran }, project, after(3 * 60 + 30))).toBe(30)
})

it.each([
  [{ tempSetting: 45 }, ['Set temperature 45℃']],
  [{ onOff: 1, waterLevelSetting: 2 }, ['ON', 'Set water level 50%']],
  [{ onOff: 0, tempSetting: 45 }, ['OFF']],
])('tells of %o all that it does', (told, texts) => {
  const controls = Object.entries(told).map(([name, value]) => ({ name, value: String(value) }))
  const task = { runContext: JSON.stringify(controls) } as Parameters<typeof taskRows>[0]
  expect(taskRows(task).basic.map(({ text }) => text)).toEqual(texts)
})
