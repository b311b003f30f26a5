/*
 * Checks which settings the page with the dial bars for a single faulty unit, depending on its
 * error code and whether it runs on standby.
 */
import { expect, test } from 'vitest'
import type { IndoorUnitDetail } from '@/api/calls/devices'
import { dialCommands } from './older'

/**
 * Only names in here can be barred for a fault, and in this order. Cooling bars nothing by itself.
 */
const set = { onOff: '1', runMode: '2', tempSetting: '24', lockOn: '0', lockMode: '0' }

test.each([
  ['in order', { status: '1' }, ''],
  ['stopped by a fault', { status: '2', errorCode: { value: 'E1' } }, 'onOff runMode tempSetting lockOn lockMode'],
  ['on standby in a fault', { status: '2', errorCode: { value: 'E1' }, backupLeftTime: '12' }, 'lockOn lockMode'],
  ['with a fault that stops nothing', { status: '2', errorCode: { value: 'E0' } }, ''],
])('what cannot be set of a unit %s', (_, unit, names) =>
  expect(dialCommands.barred!(set, 'single', [unit as IndoorUnitDetail]).join(' ')).toBe(names),
)
