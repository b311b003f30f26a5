import { expect, test, vi } from 'vitest'
import { api } from '@/api/client'
import { session } from '@/store/session'
import { followPush, leave, readPayload } from './push'

vi.mock('@/config/build', async (original) => {
  const real = await original<typeof import('@/config/build')>()
  return { ...real, isDomestic: true, build: { ...real.build, PACK_ENV: 'prod' } }
})
vi.mock('@/shell/phone/push', () => ({ pushClientId: async () => 'phone-1' }))

test('only a readable message of a known type leads anywhere', () => {
  expect(readPayload('{"type":"FAULT_NOTIFY","tenantId":"1","projectId":"2"}')).toMatchObject({ projectId: '2' })
  for (const text of [undefined, '', 'x', 'null', '"text"', '{"type":"constructor"}', '{"type":"OTHER"}'])
    expect(readPayload(text), text).toBeUndefined()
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

test.each([
  ['299', 'air-compressor'],
  ['201', 'water'],
  [undefined, 'water'],
])('a message about the traffic of a project of type %s leads to the kind %s', async (projectType, kind) => {
  vi.spyOn(api, 'queryProjectById').mockResolvedValue({ data: { projectType } as never })
  vi.spyOn(api, 'saveLastProject').mockResolvedValue({})
  const tenantId = String(session.user.value?.currentTenantId)
  const page = await followPush({ type: 'CHILLER_SIM_TRAFFIC_NOTIFY', tenantId, projectId: '7' })
  expect([page, session.kind.value]).toEqual(['/pages/flow-manage/index', kind])
})
