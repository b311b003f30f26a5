/*
 * Plays one day of a simulated building against a cloud started in this process, reached over real
 * HTTP. The test moves the cloud's clock by request instead of waiting, so commands finish and
 * schedules run in the leaps between calls. The helpers share `cloud` and `token`, so the cloud
 * must be up and a sign-in awaited before a call can be answered for an account. The steps build
 * on each other and cannot be reordered.
 */
import { constants, publicEncrypt } from 'node:crypto'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { publicKey } from '../../build/local-key'
import type { Answered, Asked, Envelope } from '../../src/api/calls'
import { endpoints, type EndpointName } from '../../src/api/endpoints'
import { startCloud } from '../main'
import { PASSWORD } from '../seed'

let cloud: Awaited<ReturnType<typeof startCloud>>
beforeAll(async () => void (cloud = await startCloud({ quiet: true, controls: true })))
afterAll(() => cloud.close())

/**
 * Replaced by each sign-in, so a call speaks for whoever signed in last.
 */
let token = ''
/**
 * A GET carries its ask in the query, where an array turns into its items joined by commas; other
 * methods send JSON. The HTTP status is not looked at, so a refusal comes back as an ordinary
 * envelope with `success: false`.
 */
async function call<N extends EndpointName>(name: N, ask: Asked<N>) {
  const { method, path } = endpoints[name]
  const query = method === 'GET' ? `?${new URLSearchParams(ask as Record<string, string>)}` : ''
  const response = await fetch(`${cloud.url}api${path}${query}`, {
    method,
    headers: { 'Sso-Session': token, 'Content-Type': 'application/json', language: 'en-US' },
    body: method === 'GET' ? undefined : JSON.stringify(ask),
  })
  return (await response.json()) as Envelope & { data: Answered<N> }
}
/**
 * The offset in the given text fixes the moment: 09:00+01:00 is 08:00 UTC, whatever the zone of
 * the machine that runs the test.
 */
const clock = (time: string | number) =>
  fetch(`${cloud.url}local/clock`, { method: 'POST', body: JSON.stringify({ time: new Date(time).getTime() }) })

async function signIn(who: string) {
  const key = `-----BEGIN PUBLIC KEY-----\n${publicKey()}\n-----END PUBLIC KEY-----`
  const password = publicEncrypt({ key, padding: constants.RSA_PKCS1_PADDING }, Buffer.from(PASSWORD))
  const response = await fetch(`${cloud.url}api/kelt-basic-account/v1/user/login/email`, {
    method: 'POST',
    body: JSON.stringify({
      personalEmail: `${who}@velacor.example`,
      mode: 'RSA',
      password: password.toString('base64'),
    }),
  })
  token = ((await response.json()) as { data: string }).data
}

test('a day of a building: warm rooms, ten units off, and what the next morning tells', async () => {
  await clock('2026-12-14T09:00+01:00')
  await signIn('marta')
  const projectId = '1001'
  const filter = { projectId, deviceType: 'indoor', vrfNids: ['vrf-1001-1'], name: ' 1.1' }
  const { data: rooms } = await call('getDeviceList', filter)
  expect(rooms).toHaveLength(10)
  expect(rooms.some(({ roomTemp }) => Number(roomTemp?.value) > 24)).toBe(true)

  const controls = [{ name: 'onOff', value: '0' }]
  // With `isAll` 1 the units come from the filter and `nidList` is not read.
  const off = { ...filter, controls, isAll: 1 as const, nidList: ['-1'], repeatCheck: false }
  const { data: taskId } = await call('batchDeviceControl', off)
  expect((await call('getActionTaskDetail', { taskId })).data.status).toBe(1)
  // A step ends after its family's `answersIn`, or 1000 ms, plus a share of 2000 ms, so five
  // seconds let the steps finish.
  await clock('2026-12-14T09:00:05+01:00')
  const { data: task } = await call('getActionTaskDetail', { taskId })
  // Status 2 stands for a mixed result: here 8 of 10 units obeyed.
  expect(task).toMatchObject({ status: 2, deviceNum: 10, successDeviceNum: 8 })
  const reasons = task.actionGroupRecordList.flatMap(({ records }) => records.flatMap(({ reason }) => reason ?? []))
  // The offline text is the same in both languages, so it is Chinese even though the request asks
  // for en-US.
  expect(reasons).toContain('设备离线')

  // The leap is worked through in half-hour steps, 09:30, 10:00 and so on, which brings the
  // schedule runs and the energy of the 14th into being.
  await clock('2026-12-15T09:00+01:00')
  const { data: energy } = await call('getEnergyYesterdayStatistic', {
    projectId,
    groupType: 'month',
    year: 2026,
    month: 12,
  })
  expect(energy.yesterdayEnergyTotal).toBeGreaterThan(0)
  const day = { startTime: '2026-12-14', endTime: '2026-12-14', status: '' as const }
  const order = { orderBy: 'runTime', orderDirection: 'DESC' }
  const { data: runs } = await call('getPageScheduleTask', { projectId, type: 1, ...day, ...order })
  expect(runs.length).toBeGreaterThan(0)

  // The second account cannot reach this project, so asks that worked before now get 404, the
  // task's id included.
  await signIn('pavel')
  for (const answer of [
    await call('batchDeviceControl', off),
    await call('getDeviceByNid', { nid: rooms[0]!.nid }),
    await call('getActionTaskDetail', { taskId }),
  ])
    expect(answer).toMatchObject({ success: false, errorCode: 404 })
})
