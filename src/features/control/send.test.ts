/*
 * Checks that a command to many units is announced to whoever shows them unless it was refused.
 */
import { expect, test } from 'vitest'
import { CallError } from '@/api/client'
import { unitsTold } from '@/store/units'
import { commandUnits, indoorControl } from './send'

// A `CallError` that carries an answer means refused; one without leaves open whether the units
// obeyed.
test.each<[string, () => Promise<{ success: boolean; data: string }>, told: boolean]>([
  ['was taken', async () => ({ success: true, data: 'task' }), true],
  ['was refused', () => Promise.reject(new CallError('no', { success: false })), false],
  ['got no answer, and may have been carried out', () => Promise.reject(new CallError('no answer')), true],
])('whoever shows many units hears of a command to them that %s', async (_, many, told) => {
  let heard = false
  unitsTold.on(() => (heard = true))
  const calls = { ...indoorControl, many }
  // A rejection is swallowed, as only the announcement matters here.
  await commandUnits([{ nid: 'n1' }], { deviceType: 'indoor', controls: [], calls }).catch(() => undefined)
  expect(heard).toBe(told)
})
