/*
 * Plays the life of grid tasks through the served calls: announcement, rejection, running,
 * payment, feedback and messages. Time moves only when a test sets the clock, and every test
 * starts from a freshly seeded world on the same Monday morning. Most steps ask as marta, who
 * manages the project; jonas and pavel stand for callers with fewer rights. Where the calls do not
 * show enough, the helpers read the building's units and power draw directly.
 */
import { beforeEach, expect, test } from 'vitest'
import type { EndpointName } from '../../src/api/endpoints'
import { asked, type Data } from '../asked'
import { settle, tasksOf } from '../building/commands'
import { drawNow } from '../building/energy'
import { buildingOf } from '../building/units'
import { now, setClock } from '../core/clock'
import { mailbox } from '../people'
import { sites } from '../projects'
import { seed } from '../seed'

const MONDAY = Date.parse('2026-12-14T09:00+01:00')
const MINUTE = 60_000
const projectCode = 'P1002'

// The clock is set before seeding, so that the seeded state is made for this moment and not for
// the time left by the test before.
beforeEach(() => {
  setClock(MONDAY, 0)
  seed()
})

/**
 * `record` is spread last, so a test can name another project or, with undefined, none at all.
 */
const ask = (name: EndpointName, record: object = {}, who = 'marta') => asked(name, { projectCode, ...record }, who)
const newest = async (): Promise<Data> => (await ask('pageTaskByProject')).data[0]
/**
 * Reads a local time as UTC+1, which fits the winter dates used here, and goes 5 seconds past it:
 * 10:00:00 becomes 10:00:05. The clock is then clearly beyond the start or end in question.
 */
const at = (time: string) => setClock(Date.parse(`${time.replace(' ', 'T')}+01:00`) + 5000)
/** Waits for a new task with some response level. */
async function told(wanted: (level: number) => boolean): Promise<Data> {
  // Bounded so that a level that never comes fails the test instead of hanging it: 2000 steps of 8
  // minutes are about 11 days.
  for (let tries = 0; tries < 2000; tries++) {
    const { assignmentId, responseStatus } = await newest()
    const { data } = await ask('getByEvtId', { assignmentId, projectCode: undefined })
    // Only a task that is still open (0) will do, as the callers go on to reject it or watch its
    // announcement.
    if (responseStatus === 0 && wanted(data.responseLevel)) return data
    setClock(now() + 8 * MINUTE)
  }
  throw new Error('no such task')
}
/**
 * Looked up anew each time, because a test may seed again in the middle and would otherwise hold
 * on to an old building.
 */
const building = () => buildingOf(sites.get('1002')!)
/**
 * Joins the flags of all units into one string, so that a change in a single unit shows in one
 * comparison.
 */
const saving = () => Array.from(building().units.values(), ({ settings }) => settings.isEconomicRunning).join('')
const power = () => {
  const { cool, heat, other } = drawNow(building())
  return cool + heat + other
}

test('the devices save power while a task runs, are as before after it, and the response is paid', async () => {
  const { assignmentId, activeStartTime, activeEndTime } = await newest()
  const task = { assignmentId }
  // One minute before the start the task must not show yet, and the settings and power read here
  // are the baseline for all that follows.
  setClock(Date.parse(`${activeStartTime.replace(' ', 'T')}+01:00`) - MINUTE)
  settle()
  const [before, took] = [saving(), power()]
  const { count } = (await ask('bonusTotal')).data
  expect((await ask('getCurrentTaskInfoUsingGET')).data).toEqual({})
  expect((await ask('getTaskInfoByNid', { nid: 'n1002-1' })).data).toBeNull()

  at(activeStartTime)
  expect((await ask('getCurrentTaskInfoUsingGET')).data).toMatchObject(task)
  expect((await ask('getTaskInfoByNid', { nid: 'n1002-1' })).data).toMatchObject({ taskEndTime: activeEndTime })
  expect(saving()).not.toBe(before)
  // Both readings come from the same building just before and just after the start, so their
  // difference is what the task saves.
  const saved = took - power()

  at(activeEndTime)
  expect((await ask('getByEvtId', task)).data).toMatchObject({
    status: 4,
    actualActiveCount: Math.round(saved * 100) / 100,
  })
  expect(saving()).toBe(before)
  const { data: paid } = await ask('getTaskBonus', task)
  expect(paid).toHaveLength(2)
  // Each of the two rows is worth twice the saved figure, rounded to hundredths: a saving of
  // 10.123 gives 2024.6, rounded 2025, and so 20.25.
  expect(paid[0]).toMatchObject({ releaseTime: activeEndTime, bonus: Math.round(saved * 4 * 50) / 100 })
  expect((await ask('bonusTotal')).data.count).toBe(count + 2)
  expect(tasksOf('1002').filter(({ of }) => of?.startsWith('Peak shaving'))).toHaveLength(2)

  // Ten days later other tasks may have come and gone, and still no unit may be left in saving
  // mode.
  setClock(MONDAY + 10 * 24 * 60 * MINUTE)
  await newest()
  expect(saving()).toBe(before)
})

test('who first looks in the middle of a task finds the devices in it', async () => {
  const { activeEndTime } = await newest()
  const before = saving()
  // Seeds again at 11:00, inside the task's time, so nobody has asked for anything between its
  // start and now. The task must be caught up with, and its end must still restore the settings.
  setClock(MONDAY + 120 * MINUTE)
  seed()
  expect((await newest()).responseStatus).toBe(3)
  settle()
  expect(saving()).not.toBe(before)
  expect(tasksOf('1002').findIndex(({ of }) => of?.startsWith('Peak shaving'))).toBe(0)
  at(activeEndTime)
  settle()
  expect(saving()).toBe(before)
})

test('a task can be rejected by who manages the project, with a reason and in time, and then nothing happens', async () => {
  const { assignmentId, confirmLimitTime, activeStartTime } = await told((level) => level > 0)
  const task = { assignmentId, rejectReason: 'Trade fair' }
  // Each case spoils one thing: no reason, a reason of 201 characters, another project's code, a
  // caller who does not manage the project, and one for whom it does not exist.
  for (const [record, who, errorCode] of [
    [{ ...task, rejectReason: '' }, 'marta', 400],
    [{ ...task, rejectReason: 'a'.repeat(201) }, 'marta', 400],
    [{ ...task, projectCode: 'P1001' }, 'marta', 404],
    [task, 'jonas', 403],
    [task, 'pavel', 404],
  ] as const)
    expect((await ask('reject', record, who)).errorCode, JSON.stringify(record)).toBe(errorCode)
  const time = now()
  setClock(confirmLimitTime)
  expect((await ask('reject', task)).success).toBe(false)
  setClock(time)
  // Taken before the rejection, to show later that a rejected task does not raise
  // `projectTaskNum`.
  const { data: before } = await ask('getByProjectCode')
  expect((await ask('reject', task)).success).toBe(true)
  expect((await ask('reject', task)).success).toBe(false)
  at(activeStartTime)
  expect((await ask('getByEvtId', { assignmentId })).data.status).toBe(2)
  expect((await ask('getCurrentTaskInfoUsingGET')).data).toEqual({})
  expect((await ask('getByProjectCode')).data.projectTaskNum).toBe(before.projectTaskNum)

  // A task of level 0 is refused even while it is open and a reason is given.
  const { assignmentId: urgent } = await told((level) => level === 0)
  expect((await ask('reject', { ...task, assignmentId: urgent })).success).toBe(false)
})

test('the devices of an account change three times a year, and a task keeps those it was told with', async () => {
  const [{ consNo, deviceNum }, other] = (await ask('getProjectConsInfo')).data
  const { groups, selectedNids } = (await ask('listDeviceGroup', { consNo })).data
  // The groups have to add up to the account's devices, so none is lost or counted twice in the
  // tree.
  expect(groups.reduce((sum: number, { deviceTotal }: Data) => sum + deviceTotal, 0)).toBe(deviceNum)
  expect(selectedNids).toHaveLength(deviceNum)
  const change = (nids: unknown, more = {}, who?: string) =>
    ask('updateContractedDevice', { consNo, nids, ...more }, who)
  const [first, second] = selectedNids
  // The calls run while this array is built, before the first comparison. All are refused, so the
  // count of changes is still 0 afterwards.
  for (const [result, errorCode] of [
    [await change(undefined), 400],
    [await change([first], { consNo: other.consNo }), 404],
    [await change([first, 'n1001-1']), 404],
    [await change([first], { consNo: '' }), 404],
    [await change([first], {}, 'jonas'), 403],
  ] as const)
    expect(result.errorCode).toBe(errorCode)
  const used = async () => (await ask('modificationInfo', { consNo })).data.used
  // Sending the present selection again succeeds but uses up nothing.
  expect((await change(selectedNids)).success).toBe(true)
  expect(await used()).toBe(0)

  // The task is fetched before the selection shrinks to one device. `second` is no longer chosen
  // then, yet it still finds the task once it runs.
  const { assignmentId, activeStartTime } = await newest()
  expect((await change([first])).success).toBe(true)
  expect((await ask('getProjectConsInfo')).data).toEqual([{ consNo, deviceNum, signedDeviceNum: 1 }, other])
  const { deviceTree } = (await ask('saveZefLastgetById', { assignmentId })).data
  expect(deviceTree.reduce((sum: number, { deviceTotal }: Data) => sum + deviceTotal, 0)).toBe(94)
  at(activeStartTime)
  expect((await ask('getTaskInfoByNid', { nid: second })).data).toMatchObject({ assignmentId })

  // One change is used already. These two make it three, and the fourth is refused although it
  // differs from the present set.
  expect([(await change([])).success, (await change([second])).success, (await change([])).success]).toEqual([
    true,
    true,
    false,
  ])
  expect(await used()).toBe(3)
  // Ten minutes into the new local year the count starts again, so the limit goes by calendar year
  // and not by the last twelve months.
  setClock(Date.parse('2027-01-01T00:10+01:00'))
  expect(await used()).toBe(0)
  expect((await change([])).success).toBe(true)
})

test('somebody says once how comfortable a running task is', async () => {
  const { assignmentId, activeStartTime } = await newest()
  const feedback = { assignmentId, comfortLevel: '3' }
  // Feedback is refused before the start, then for a level outside 1 to 7. Jonas may send it
  // without managing the project, and after that marta cannot: it is once per task, not per
  // person.
  expect((await ask('feedbackSubmit', feedback)).success).toBe(false)
  at(activeStartTime)
  expect((await ask('feedbackSubmit', { ...feedback, comfortLevel: '8' })).success).toBe(false)
  expect((await ask('feedbackSubmit', feedback, 'jonas')).success).toBe(true)
  expect((await ask('feedbackSubmit', feedback)).success).toBe(false)
  expect((await ask('getCurrentTaskInfoUsingGET')).data.feedback).toMatchObject({ comfortLevel: '3' })
})

test('new tasks are told by text message to the chosen managers', async () => {
  const [{ userId, phone }] = (await ask('listUser')).data
  expect((await ask('listUser', {}, 'jonas')).errorCode).toBe(403)
  // One id that does not fit spoils the list, even next to a valid one.
  expect((await ask('updateNotifyUser', { userId: [userId, 'u2'] })).errorCode).toBe(404)
  expect((await ask('updateNotifyUser', {})).success).toBe(false)
  await ask('updateNotifyUser', { userId: [userId] })
  // The text 'true' is not taken for a boolean.
  expect((await ask('updateConfig', { smsNotify: 'true' })).success).toBe(false)
  await ask('updateConfig', { smsNotify: true })
  const { assignmentId } = await told(() => true)
  // Matching against an array also checks its length, so exactly one message may have been sent.
  expect(mailbox).toMatchObject([{ to: phone, code: assignmentId }])
})

test('lists are narrowed by state, days and account', async () => {
  // A large page, so that the comparisons below see the whole list and not its first page.
  const rows = async (name: EndpointName, more: object) => (await ask(name, { pageSize: 1000, ...more })).data as Data[]
  const day = { activeStartTime: '2026-12-12', activeEndTime: '2026-12-13' }
  const all = await rows('pageTaskByProject', { taskStatus: '' })
  // The last day is included, hence the bound of the 14th for an end on the 13th. Comparing text
  // works because the times begin with year, month and day at fixed width.
  const some = all.filter(({ activeStartTime: time }) => time >= '2026-12-12' && time < '2026-12-14')
  expect(some.length).toBeGreaterThan(0)
  expect(await rows('pageTaskByProject', day)).toEqual(some)
  expect(new Set((await rows('pageTaskByProject', { taskStatus: '2' })).map((one) => one.responseStatus))).toEqual(
    new Set([2]),
  )
  const { consNoList } = (await ask('getByProjectCode')).data
  const paid = await rows('bonusDetail', { consNo: consNoList[0], startTime: '2026-12-01' })
  expect(paid.length).toBeGreaterThan(0)
  expect(paid.every(({ consNo, releaseTime }) => consNo === consNoList[0] && releaseTime > '2026-12')).toBe(true)
  // Each of these must be refused. The second sends `status`, which is not among the filters of
  // that call, instead of having it ignored.
  for (const [name, record] of [
    ['pageTaskByProject', { taskStatus: '7' }],
    ['pageTaskByProject', { status: '2' }],
    ['pageTaskByProject', { activeStartTime: 'yesterday' }],
    ['bonusDetail', { consNo: '1' }],
    ['getByProjectCode', { projectCode: 'P1211' }],
    ['getByEvtId', { assignmentId: 'DR1211-20261214-1' }],
    ['getAreaSelectByLevel', {}],
    ['getByCode', {}],
  ] as const)
    expect((await ask(name, record)).success, name).toBe(false)
})

test('a project can take part, be invited, or know nothing of it', async () => {
  // P1004 shows that the two answers are independent: the function is enabled, but without an
  // account nothing is signed.
  for (const [code, enabled, signStatus] of [
    ['P1001', false, 0],
    ['P1002', true, 2],
    ['P1004', true, 0],
  ] as const) {
    expect((await ask('functionEnabled', { projectCode: code })).data).toBe(enabled)
    expect((await ask('getByProjectCode', { projectCode: code })).data).toMatchObject({ signStatus })
  }
})
