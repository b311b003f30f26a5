import { expect, test, vi } from 'vitest'

test('what another version has left on the phone does not keep the app from starting', async () => {
  localStorage.setItem('device_type', '"vrf"')
  localStorage.setItem('permissions', '{"read":true}')
  vi.resetModules()
  const { session, showTabs } = await import('./session')
  showTabs()
  expect(session.kind.value).toBeUndefined()
})
