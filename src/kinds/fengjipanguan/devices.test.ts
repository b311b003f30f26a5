/*
 * Checks that `units.list` turns numeric states into texts, so that 0 counts as offline just like
 * '0', and that the number of pages is passed on.
 */
import { expect, test, vi } from 'vitest'
import { isOffline, isSwitchable } from '@/features/airUnits/unit'
import { units } from './devices'

vi.mock('@/api/client', async (original) => ({
  ...(await original<object>()),
  api: {
    getDeviceListFCU: async () => ({
      totalPages: 3,
      data: ['0', 0, 2].map((status) => ({ status, controllable: true })),
    }),
  },
}))

test('a state written as a number is the same state', async () => {
  // The faked call ignores what it is asked, so an empty object will do.
  const { data, totalPages } = await units.list({} as never)
  expect([...data!].map((unit) => [isOffline(unit), isSwitchable(unit)])).toEqual([
    [true, false],
    [true, false],
    [false, true],
  ])
  expect(totalPages).toBe(3)
})
