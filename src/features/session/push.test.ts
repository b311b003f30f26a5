import { expect, test, vi } from 'vitest'
import { api } from '@/api/client'
import type { Project } from '@/store/keys'
import { session } from '@/store/session'
import { followPush, leave, readPayload } from './push'

vi.mock('@/config/build', async (original) => {
  const real = await original<typeof import('@/config/build')>()
  return { ...real, isDomestic: true, build: { ...real.build, PACK_ENV: 'prod' } }
})
vi.mock('@/shell/phone/push', () => ({ pushClientId: async () => 'phone-1' }))

test('only a readable message leads anywhere', () => {
  expect(readPayload('{"type":"FAULT_NOTIFY","tenantId":"1","projectId":"2"}')).toMatchObject({ projectId: '2' })
  for (const text of [undefined, '', 'x', 'null', '"text"']) expect(readPayload(text), text).toBeUndefined()
})

test.each([
  ['', undefined],
  [', even when the cloud refuses', new Error('refused')],
])('who signs out is first taken off this phone%s', async (_what, fault) => {
  if (fault) vi.spyOn(console, 'warn').mockReturnValue()
  session.setToken('t')
  vi.spyOn(api, 'deleteClientId').mockImplementation(async (ask) => {
    expect([ask, session.token()]).toEqual([{ clientId: 'phone-1' }, 't'])
    if (fault) throw fault
    return { success: true }
  })
  await leave()
  expect(api.deleteClientId).toHaveBeenCalled()
  expect(session.token()).toBe('')
})

/** Taps a message; gives the page, project and kind to which it leads. */
async function tapped(type: string | undefined, projectType: string, there = true) {
  const project = { id: '7', projectType } as Project
  vi.spyOn(api, 'queryProjectById').mockResolvedValue({ data: there ? project : (null as never) })
  vi.spyOn(api, 'saveLastProject').mockResolvedValue({})
  session.setProject({ id: '1' } as Project)
  session.setKind('water')
  session.setUser({ userId: 'u1', userName: 'm', currentTenantId: 't1' })
  const page = await followPush({ type, tenantId: 't1', projectId: '7' })
  return [page, session.project.value?.id, session.kind.value]
}

test.each([
  [
    'about the traffic of compressors',
    'CHILLER_SIM_TRAFFIC_NOTIFY',
    '299',
    '/pages/flow-manage/index',
    'air-compressor',
  ],
  ['about the traffic of chillers', 'CHILLER_SIM_TRAFFIC_NOTIFY', '201', '/pages/flow-manage/index', 'water'],
  ['of a type without a page', 'constructor', '201', undefined, 'water'],
  ['about a task of the grid, which has no type', undefined, '201', '/pages/virtual-factory/index', 'water'],
])('a message %s leads to its project', async (_what, type, projectType, page, kind) => {
  expect(await tapped(type, projectType)).toEqual([page, '7', kind])
})

test('a message about a project that is gone leaves everything as it was', async () => {
  expect(await tapped('CHILLER_FAULT_NOTIFY', '201', false)).toEqual([undefined, '1', 'water'])
})
