import { expect, test, vi } from 'vitest'
import { api } from '@/api/client'
import { ownTenantChange } from '@/features/account/keys'
import { session } from '@/store/session'
import { moveToTenant } from './tenant'

test('only the announcement of the own change is no news, whether the change succeeds or not', async () => {
  session.setUser({ userId: 'u1', currentTenantId: 'old' } as Parameters<typeof session.setUser>[0])
  const during: unknown[] = []
  const change = vi.spyOn(api, 'changeTenant').mockImplementation(async () => {
    during.push(ownTenantChange.now)
    return { success: true }
  })
  await moveToTenant('new')
  expect([session.user.value?.currentTenantId, ownTenantChange.now]).toEqual(['new', false])

  change.mockRejectedValue(new Error('refused'))
  await expect(moveToTenant('other')).rejects.toThrow('refused')
  expect([session.user.value?.currentTenantId, ownTenantChange.now]).toEqual(['new', false])
  expect(during).toEqual([true])
})
