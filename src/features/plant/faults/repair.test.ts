/*
 * Runs the real `reportAll` against a mocked cloud and reads from the mocked `orderRepair` which
 * machines would be ordered, for different rights and tabs.
 */
import { expect, test, vi } from 'vitest'
import { orderRepair } from '@/features/repair/order'
import type { Plant } from '../plant'
import { reportAll } from './repair'

vi.mock('@/api/client', async (original) => ({
  ...(await original<object>()),
  api: {
    // Both machines are said to need a repair, but only "broken" has a fault, so "warned" can be
    // there only because of a warning.
    getRepairDeviceInfo: async () => ({ data: ['warned', 'broken'].map((nid) => ({ nid, name: nid, sn: '' })) }),
    getDevicesFaultByPage: async () => ({ data: [{ nid: 'broken' }], totalPages: 1 }),
  },
}))
vi.mock('@/features/repair/order', () => ({ orderRepair: vi.fn() }))
// Two machines bring up the question first; without this answer nothing would be ordered.
vi.mock('@/shell/dialogs', () => ({ dialogs: { alert: async () => 'confirm' } }))

test('nobody orders a repair for a warning that the app does not show', async () => {
  const reported = async (warns: boolean, may: boolean, warningTab = false) => {
    await reportAll({ kind: 'water', filter: {}, warns, warningTab, diagnoses: () => may } as Plant)
    return vi.mocked(orderRepair).mock.lastCall![0].map(({ nid }) => nid)
  }
  expect(await reported(true, true)).toEqual(['warned', 'broken'])
  expect(await reported(false, true)).toEqual(['broken'])
  expect(await reported(true, false), 'to this user').toEqual(['broken'])
  expect(await reported(true, false, true), 'who reads of it in a tab for everybody').toEqual(['warned', 'broken'])
})
