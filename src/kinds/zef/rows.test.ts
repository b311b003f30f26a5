/*
 * Runs stored commands through `commandRows` with the specs of `logged` and checks the English
 * wording of each section: what is told, in which order, and what stays out.
 */
import { beforeAll, expect, test } from 'vitest'
import { allTexts } from '@/locale'
import { commandRows } from '@/features/tasks/commandRows'
import { logged } from './rows'

beforeAll(allTexts)

const words = (...pairs: [val: string, en: string][]) => pairs.map(([val, en]) => ({ val, desc: { en } }))

test('commands are told in words, the temperature first, unreadable ones left out', () => {
  const rows = commandRows(
    [
      { name: 'onOff', value: '1', propertyEnums: words(['1', 'On']) },
      { name: 'runMode', value: '2' },
      { name: 'fan7SpeedSetting', value: '0', propertyEnums: words(['0', 'None']) },
      { name: 'tempSetting', value: '26' },
      { name: 'lockOn', value: '0' },
      { name: 'lockFanSpeed', value: '1', title: { en: 'Fan lock' } },
      { name: 'lockFan7Speed', value: '3', title: { en: 'Fan speed lock' } },
      { name: 'lockRemoteController', value: '0', title: { en: 'remote' } },
      { name: 'isEconomicRunning', value: '1' },
    ],
    logged,
  )
  // `onOff` was given first yet comes after the temperature. `runMode` came without
  // `propertyEnums` and gives no row, and neither does the speed '0'.
  expect(rows.basic.map(({ text }) => text)).toEqual(['26.0℃', 'On'])
  // Four locks were given: `lockFanSpeed` leaves its row to `lockFan7Speed`, so three remain.
  expect(rows.lock).toHaveLength(3)
  // No word came with '3', so the number itself stands in the brackets.
  expect(rows.lock[1]).toBe('Fan speed lock (3)')
  expect(rows.lock[2]).toMatch(/remote$/)
  expect(rows.eco).toEqual(['Energy-saving on'])
})

test('a fan lock says its speed itself where no other command does', () => {
  const lockFanSpeed = { name: 'lockFanSpeed', value: '2', title: { en: 'Fan lock' } }
  expect(commandRows([{ ...lockFanSpeed, propertyEnums: words(['2', 'Medium']) }], logged).lock).toEqual([
    'Fan lock (Medium)',
  ])
  expect(commandRows([lockFanSpeed, { name: 'lockFan7Speed', value: '2' }], logged).lock).toHaveLength(1)
})
