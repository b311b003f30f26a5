/*
 * Runs the calls of `api` against a stubbed `fetch` and checks both ends: the request that goes
 * out, and what the caller and the user get back. Each test sets the answer, makes a call, then
 * reads the recorded request, the toast, the page stack or the stored session. Those last three
 * are state shared by the whole module, so the hooks reset them around every test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { notices } from '@/shell/notices'
import { loadPagesWith, shell } from '@/shell/stack'
import { currentProject, kindKey, serviceCentre, sessionToken } from '@/store/keys'
import { keepTimeOf } from '@/utils/time'
import { address, api, CallError } from './client'

const sent = vi.fn<(url: string, init: RequestInit) => Promise<Response>>()
/**
 * Builds a new `Response` for every request, because a body can be read just once and several
 * tests send more than one call.
 */
const answers = (record: unknown) => sent.mockImplementation(async () => Response.json(record))
const lastCall = () => sent.mock.lastCall!
const headersOf = (init: RequestInit) => init.headers as Record<string, string>

beforeEach(() => {
  vi.stubGlobal('fetch', sent)
  const page = { default: { render: () => null } }
  loadPagesWith({ 'pages/login/index_en': async () => page, 'pages/zef/index': async () => page })
  notices.toast = undefined
  shell.stack.splice(0)
  answers({ success: true, data: [] })
})
// Clearing the storage drops the session, project and service centre that a test has set;
// `mockReset` also forgets the recorded requests, which `toHaveBeenCalledOnce` counts.
afterEach(() => {
  localStorage.clear()
  sent.mockReset()
})

test('a record goes to the query or the body, with the fixed fields under it', async () => {
  // The cast lets `left` through the types. The pattern ends with `$`, so a field that is
  // undefined must leave no trace in the query, and "&" in a value must be escaped.
  await (api.postMenuPermissionList as (ask: object) => Promise<unknown>)({ roleId: 'a&b', left: undefined })
  expect(lastCall()[0]).toMatch(
    /\/api\/kelt-basic-account\/v2\/user\/page\/permission\/list\?type=1&applicationCode=quon-vom&roleId=a%26b$/,
  )
  // The empty object matches any second entry, but `toMatchObject` still demands that `orders` has
  // exactly two.
  await api.getDeviceAllFault({ deviceNid: '7', projectId: '1' })
  expect(JSON.parse(String(lastCall()[1].body))).toMatchObject({
    deviceNid: '7',
    orders: [{ field: 'start_time' }, {}],
  })
  await api.deleteMember({ id: '3' })
  expect(lastCall()[0]).toMatch(/deleteTell\?id=3$/)
  expect(lastCall()[1].body).toBeUndefined()
})

test('calls that make no sense now are answered without a request', async () => {
  currentProject.set({ id: '1', code: 'c1', name: 'One', projectType: 129 })
  kindKey.set('zef')
  expect(await api.getDeviceList({ projectId: '2', deviceType: 'indoor' })).toEqual({})
  expect(await api.getHeatpumpGroupTree({ projectId: '1' })).toEqual({})
  expect(sent).not.toHaveBeenCalled()
  // The same call as the first one, now for the current project, goes out: so it was the other
  // project's id that held it back.
  await api.getDeviceList({ projectId: '1', deviceType: 'indoor' })
  expect(sent).toHaveBeenCalledOnce()
})

test('the service centre is worked out at every call', () => {
  expect(address('a/b')).toBe(`${location.origin}/api/a/b`)
  serviceCentre.set('eu')
  expect(address('/a/b')).toMatch(/:\d+\/api\/a\/b$/)
  expect(address('/a/b')).not.toBe(`${location.origin}/api/a/b`)
})

test('a refusal is told once and fails the call, unless the caller asks for it', async () => {
  answers({ success: false, errorCode: 5, errorMsg: 'No such unit' })
  await expect(api.logoff()).rejects.toThrow(CallError)
  expect(notices.toast?.text).toBe('No such unit')
  // With `passRefused` the promise resolves with the refusal itself, so the caller has to look at
  // `success`.
  expect(await api.logoff(undefined, { passRefused: true })).toMatchObject({ errorCode: 5 })
})

test('a change that is turned away without words is refused, and says so', async () => {
  // Three forms of refusal: a plain answer that says no, a page that is not JSON, and JSON without
  // `success`. All must end as an `answer` whose `success` is false.
  const turnsAway = [
    () => Response.json({ success: false }),
    () => new Response('<h1>Forbidden</h1>', { status: 403 }),
    () => Response.json({ error: 'Too large' }, { status: 413 }),
  ]
  for (const turnAway of turnsAway) {
    notices.toast = undefined
    sent.mockImplementation(async () => turnAway())
    const { answer } = (await api.addGroup({} as never).catch((error: unknown) => error)) as CallError
    expect([answer?.success, notices.toast]).toMatchObject([false, { text: 'common.refused' }])
    notices.toast = undefined
    await api.loginByAccount({} as never).catch(() => undefined)
    expect(notices.toast, 'who signs in hears it too').toBeDefined()
  }
})

test('a lost session leads to the sign-in page once; a late refusal of an older one changes nothing', async () => {
  const lost = { success: false, errorCode: 1001, errorMsg: 'Please sign in again' }
  sessionToken.set('old')
  let answerLate = () => {}
  // `answerLate` gets its real value when `fetch` is called. That has to happen before
  // `getUserInfo` returns, or the call below would do nothing and `late` would stay pending.
  sent.mockImplementationOnce(() => new Promise((resolve) => (answerLate = () => resolve(Response.json(lost)))))
  const late = api.getUserInfo()
  // The token changes while the first request is under way, so its refusal speaks of "old" and
  // must leave "new" in place.
  sessionToken.set('new')
  answerLate()
  await expect(late).rejects.toThrow()
  expect(sessionToken.get()).toBe('new')
  expect(shell.stack).toHaveLength(0)

  answers(lost)
  // Three refusals arrive together, yet one sign-in page may open. `allSettled` is needed since
  // each call rejects.
  await Promise.allSettled([api.getUserInfo(), api.getUserInfo(), api.logoff()])
  expect(headersOf(lastCall()[1])['Sso-Session']).toBe('new')
  expect(sessionToken.get()).toBeUndefined()
  expect(shell.stack.map((page) => page.route)).toEqual(['pages/login/index_en'])
  // Pages that are moving out may still be drawn, so they are not counted.
  expect(shell.drawn.filter((page) => page.moving !== 'out')).toHaveLength(1)
})

test('a call without an answer says so in one toast', async () => {
  sent.mockRejectedValue(new TypeError('failed to fetch'))
  await Promise.allSettled([api.getUserInfo(), api.logoff()])
  expect(notices.toast?.text).toBeTruthy()
})

test('what a gateway says for a cloud that is down is no answer', async () => {
  // Unlike the 403 and 413 above, this leaves open whether the cloud did the work. `useChange`
  // treats a `CallError` without `answer` that way and looks again, where one with an `answer`
  // counts as refused.
  sent.mockImplementation(async () => Response.json({ error: 'Bad Gateway' }, { status: 502 }))
  await expect(api.logoff()).rejects.toThrow(CallError)
})

test('the session never goes to a foreign address', async () => {
  sessionToken.set('secret')
  await api.postChatMessage({ query: 'hello' })
  // Searches the address and the whole request at once, so the token may not turn up in a header,
  // the query or the body.
  expect(JSON.stringify(lastCall())).not.toContain('secret')
})

test('answers fit their types, whatever form the cloud gives them', async () => {
  const task = { scheduleId: 7, name: null, area: null, startTime: '2026-12-24T07:05:00.000+0800', endTime: null }
  // Four entries go in and three come out: the null one is dropped, while `{}` becomes a day with
  // an empty task list.
  answers({ success: true, data: [{ day: '2026-12-24', tasks: [task] }, { day: '2026-12-25', tasks: null }, null, {}] })
  // 07:05 at +0800 is 23:05 UTC on the day before, which is 00:05 on the 24th at GMT+01:00.
  keepTimeOf(() => ({ gmtZoneId: 'GMT+01:00' }))
  const { data } = await api.calendarPeriod({ start: '2026-12-24', end: '2026-12-26', projectId: '1' })
  keepTimeOf(() => undefined)
  expect(data).toMatchObject([
    {
      tasks: [{ scheduleId: 7, area: [], startTime: '2026-12-24 00:05:00', taskInstruct: { propertyList: [] } }],
    },
    { tasks: [] },
    { tasks: [] },
  ])
  expect(data![0]!.tasks[0]!.endTime).toBeUndefined()

  answers({ success: true, data: '0.8' })
  expect((await api.getElectricityPrice({ projectCode: '1' })).data).toBe(0.8)
  // Conversion goes by field, not by looks: "12" becomes a number as a count, but "24" stays text
  // as a company name.
  answers({ success: true, data: { allTaskNum: '0', projectTaskNum: '12', companyName: '24' } })
  const { data: company } = await api.getByProjectCode({ projectCode: '1' })
  expect(company).toMatchObject({ allTaskNum: 0, projectTaskNum: 12, companyName: '24' })
})
