/*
 * Runs `moveToTenant` and `switchTenant` against a spy on `api.changeTenant`, and looks at the
 * session and at `ownTenantChange.now` before, during and after the call. The flag must be up just
 * while a change is under way, and the session may move only if the change succeeds.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { api } from '@/api/client'
import { ownTenantChange } from '@/features/account/keys'
import { session } from '@/store/session'
import { switchTenant } from './switches'
import { moveToTenant } from './tenant'

// `switchTenant` ends in `restart`, which must not start the app inside a test.
vi.mock('@/shell/start', () => ({ restart: vi.fn(), toSignIn: vi.fn() }))
afterEach(() => vi.restoreAllMocks())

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
  // One entry for two calls, since `mockRejectedValue` has replaced the function that records.
  expect(during).toEqual([true])
})

test('a refused change of tenant leaves everything as it was', async () => {
  session.setUser({ userId: '1', userName: 'm', currentTenantId: 'old' })
  session.setKind('lift')
  const call = vi.spyOn(api, 'changeTenant').mockRejectedValueOnce(new Error('refused'))
  await expect(switchTenant('new')).rejects.toThrow()
  expect(session.user.value?.currentTenantId).toBe('old')
  expect(session.kind.value).toBe('lift')
  expect(ownTenantChange.now).toBe(false)

  call.mockImplementationOnce(() => {
    // the cloud may tell of the change before it answers
    expect(ownTenantChange.now).toBe(true)
    return Promise.resolve({ success: true, data: null })
  })
  await switchTenant('new')
  expect(session.user.value?.currentTenantId).toBe('new')
  // `arriveIn` clears the kind, so 'lift' is lost only now and not at the refusal above.
  expect(session.kind.value).toBeUndefined()
  expect(ownTenantChange.now).toBe(false)
})
