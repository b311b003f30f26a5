/*
 * Checks how the session takes up stored records, judges rights and forgets a former user. The
 * first test resets the modules and the later ones import without a reset, so they share one
 * session whose user, permissions and project carry over; each test sets what it depends on.
 */
import { expect, test, vi } from 'vitest'
import { rights } from '@/config/rights'

test('what another version has left on the phone does not keep the app from starting', async () => {
  // Both records are read while `./session` is evaluated, so they must be stored before the
  // import. Unchecked, the object under `permissions` would make `new Set` throw.
  localStorage.setItem('device_type', '"vrf"')
  localStorage.setItem('permissions', '{"read":true}')
  vi.resetModules()
  const { session, showTabs } = await import('./session')
  showTabs()
  expect(session.kind.value).toBeUndefined()
})

test('a right counts in the projects in which it is held', async () => {
  const { session } = await import('./session')
  const { codes } = rights.lockFan
  const project = { id: '1', code: 'P1', name: 'Pier', projectType: '129' }
  session.setPermissions(codes)
  const seen = [project, { ...project, rights: codes }, { ...project, rights: [] }].map((one) => {
    session.setProject(one)
    return session.can('lockFan')
  })
  // Without `rights` the user's own permissions decide; an empty list counts as an answer and
  // refuses.
  expect(seen).toEqual([true, true, false])
})

test('who manages the current project is a manager there, whatever they are elsewhere', async () => {
  const { session } = await import('./session')
  const [code] = rights.managePeople.codes
  const project = { id: '1', code: 'P1', name: 'Pier', projectType: '129' }
  const manages = (isAppManager: boolean, rightsForAll?: readonly string[]) => {
    session.setUser({ userId: 'ayla', isAppManager } as Parameters<typeof session.setUser>[0])
    session.setProject({ ...project, rightsForAll })
    return session.manages.value
  }
  // The project's list outranks `isAppManager`, even when empty; the flag decides only where there
  // is no list.
  expect([manages(false, [code]), manages(true, []), manages(true), manages(false)]).toEqual([true, false, true, false])
})

test('whoever signs in after a session that ended by itself finds nothing of somebody else', async () => {
  const { session } = await import('./session')
  session.setUser({ userId: 'marta' } as Parameters<typeof session.setUser>[0])
  session.setProject({ id: '1', code: 'P1', name: 'Pier', projectType: '129' })
  // Imported here because a static import would predate the module reset and hold other handovers
  // than the session empties.
  const { handover } = await import('@/shell/events')
  const report = handover<string>('report')
  report.put('of chiller 1')
  const left = ['marta', 'jonas'].map((userId) => {
    session.forgetOthers(userId)
    return [session.project.value?.name, report.peek()]
  })
  expect(left).toEqual([
    ['Pier', 'of chiller 1'],
    [undefined, undefined],
  ])
})
