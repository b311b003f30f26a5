/*
 * Plays through the cloud as its pages would: the tests call endpoints by name in the role of some
 * person and compare what different calls say about the same plant. Before each test the clock
 * goes back to one Monday morning and the data are seeded anew, so no test depends on another.
 * Within a test, later and setClock move the time, which lets commands, orders and repairs run
 * their course without waiting. Most go through ask, which gives the whole answer, or data, which
 * gives only its content.
 */
import { beforeEach, expect, test } from 'vitest'
import { endpoints, type EndpointName } from '../../src/api/endpoints'
import { asked, askedAll, type Data } from '../asked'
import type { Machine } from '../building/chiller'
import { buildingOf } from '../building/units'
import { localText, now, setClock } from '../core/clock'
import { sendReport } from '../core/pdf'
import { sites } from '../projects'
import { seed } from '../seed'

/**
 * 10:20 local time. The offset agrees with the tz of 1 that ask sends, so told times can be
 * compared with this one.
 */
const MONDAY = Date.parse('2026-12-14T10:20+01:00')
const MINUTE = 60_000
const HOUR = 60 * MINUTE
const plant = { projectId: '1009', projectCode: 'P1009' }
/**
 * chillers: one in the control mode of the cloud, one in another mode, one of a type that takes no commands, and a
 * slave of the first
 */
const [OWN, ELSEWHERE, OTHER, SLAVE] = ['n1009-1', 'n1009-7', 'n1009-5', 'n1009-2']

beforeEach(() => {
  // Comes before seed, so that whatever is derived from the current time there starts from this
  // Monday.
  setClock(MONDAY, 0)
  seed()
})

/**
 * The fixed fields of an endpoint come first, so a test can replace them. Without a name the
 * caller is hanna.
 */
const ask = (name: EndpointName, record: object, who = 'hanna') =>
  asked(name, { ...endpoints[name].fixed, ...record }, who, { tz: 1, origin: 'http://cloud' })
/**
 * Drops success and errorCode, so tests of a refusal use ask instead.
 */
const data = async (name: EndpointName, record: object, who?: string) => (await ask(name, record, who)).data as Data
/**
 * Counts from the clock as it stands, so several calls add up.
 */
const later = (ms: number) => setClock(now() + ms)

/**
 * Sends a command as jule. What is in more comes last and can replace any field, even the
 * controls.
 */
const tell = (name: string, value: string | number = '1', more = {}) =>
  ask('postChillerControl', { ...plant, nid: OWN, controls: [{ name, value }], _password: '', ...more }, 'jule')
const statusOf = async (nid: string) => (await data('getDeviceDetailByNid', { deviceNid: nid })).runningStatus.value
/**
 * How many machines are in the status with this code. A missing code makes the test fail here
 * rather than count as zero.
 */
const count = async (code: string) =>
  (await data('getWaterDeviceStatistic', plant)).deviceStatus.find((one: Data) => one.code === code).value as number

test('a chiller that is switched off stops everywhere, and its curve tells when', async () => {
  // Taken before the command, because some machines are switched off already.
  const off = await count('6')
  expect((await tell('i_stop')).success).toBe(true)
  later(3000)
  expect(await data('queryDeviceCommandResultV2', { deviceNid: OWN })).toEqual({ status: 'PROCESSING' })
  // Three seconds on, the command is under way and the machine still runs; after seven it has
  // stopped.
  expect(await statusOf(OWN)).toBe('1')
  later(4000)
  expect(await data('queryDeviceCommandResultV2', { deviceNid: OWN })).toEqual({ status: 'SUCCESS' })
  expect(await statusOf(OWN)).toBe('0')
  expect(await statusOf(SLAVE), 'a slave follows its master').toBe('0')
  // The machine itself and the two that follow it, the same three that the log tells of below.
  expect(await count('6')).toBe(off + 3)

  // Leaves enough points after the stop, and time for the water to warm up.
  later(2 * HOUR)
  // Two hours on either side of the stop. That is 16 quarters, so the points are a quarter of an
  // hour apart.
  const [startTime, endTime] = [now() - 4 * HOUR, now()].map((time) => localText(time, 1))
  const deviceParams = [{ deviceNid: OWN, devicePropertyList: ['unit_power', 'Chilled water out'] }]
  const { xaxis, series } = await data('getHistoryDataRequest', { deviceParams, startTime, endTime })
  // Times are written from year down to second, so comparing them as text puts them in order. The
  // first point after the stop is 10:30.
  const stopped = xaxis.findIndex((text: string) => text > '2026-12-14 10:20:30')
  // The series come in the order of the asked properties.
  const [power, water] = series.map(({ originData }: Data) => originData as number[])
  expect(Math.min(...power.slice(0, stopped))).toBeGreaterThan(20)
  expect(Math.max(...power.slice(stopped))).toBe(0)
  // Compares the last point with the last one before the stop: without cooling the water gets
  // warmer by more than four degrees.
  expect(water.at(-1)! - water[stopped - 1]!).toBeGreaterThan(4)

  const log = { ...plant, type: 3, startTime: '2026-12-14', endTime: '2026-12-14', status: '', pageSize: 1 }
  const [task] = await data('getPageScheduleTask', log)
  const detail = await data('getActionTaskDetail', { taskId: task.id })
  expect(detail.devicePropertyList).toMatchObject([{ name: 'i_stop', title: { i18n: 'Switch off' } }])
  expect(detail.deviceNum, 'those that follow stand in the log').toBe(3)
})

// Each case changes one thing in a command that succeeds in the test above, so the refusal can
// only come from that change. In the last case the known half must not be carried out either.
test.each([
  ['a slave', { nid: SLAVE }],
  ['a chiller of another sort', { nid: OTHER }],
  ['another control mode', { nid: ELSEWHERE }],
  ['a foreign project', { projectId: '1001' }],
  ['a wrong password', { _password: '1234' }],
  ['a parameter without its right', { controls: [{ name: 'i_target_temp', value: 9 }] }],
  [
    'an unknown command beside a known one',
    {
      controls: [
        { name: 'i_stop', value: '1' },
        { name: 'onOff', value: '0' },
      ],
    },
  ],
])('%s: the command is refused and nothing changes', async (_name, more) => {
  expect((await tell('i_stop', '1', more)).success).toBe(false)
  // Far longer than the seven seconds after which a command has taken effect, so a late change
  // would show.
  later(MINUTE)
  // Two machines are off from the start; a third would mean that the command got through.
  expect(await count('6')).toBe(2)
})

test('commands for other machines do not get round the rules for chillers', async () => {
  // The form of the general device calls, which know nothing of masters, modes or passwords in
  // their fields.
  const off = { ...plant, deviceType: 'chiller', nid: OWN, nidList: [OWN], isAll: 0 }
  // Tries both ways of naming the command with both calls, four attempts in all.
  for (const controls of [[{ name: 'i_stop', value: '1' }], [{ name: 'onOff', value: '0' }]])
    for (const name of ['deviceControl', 'batchDeviceControl'] as const)
      expect((await ask(name, { ...off, controls })).success, name).toBe(false)
  expect(await data('postQuickControlList', plant)).toEqual([])
  // The list offers no quick control, yet its id can be put together from the project: 1009000002.
  // Leaving it out of the list is therefore not enough; the action must be refused too.
  const allOff = Number(`${plant.projectId}000002`)
  expect((await ask('postQuickControlAction', { quickControlId: allOff })).success).toBe(false)
  later(MINUTE)
  expect(await statusOf(OWN)).toBe('1')
})

test('a manager controls chillers only after the project was authorised', async () => {
  // A function, because the same question is asked before and after the authorisation.
  const list = () => ask('postChillerControlActionList', { nid: OWN })
  expect((await list()).errorCode).toBe(403)
  // The one who may send commands in the other tests may not give this authorisation.
  expect((await ask('postChillerSendControlAuth', plant, 'jule')).errorCode).toBe(403)
  await ask('postChillerSendControlAuth', plant)
  // Giving it takes effect with a delay: the check tells 2 at first and 3 two minutes later, and
  // only then is the list asked for again.
  expect(await data('postChillerCheckControlAuth', plant)).toBe(2)
  later(2 * MINUTE)
  expect(await data('postChillerCheckControlAuth', plant)).toBe(3)
  expect((await list()).data.map(({ name }: Data) => name)).toContain('i_target_temp')
})

test('a command password is never sent out, and an old one is worth nothing', async () => {
  const { gatewaySn } = await data('getDeviceDetailByNid', { deviceNid: OWN })
  const set = (password: string) => ask('postSetControlCommandPwd', { gatewaySn, password }, 'jule')
  // Too short a password is refused, and the next line then sets the first real one.
  expect((await set('abc')).success).toBe(false)
  await set('quay-77')
  const { password } = await data('postQueryControlCommandPwd', { gatewaySn }, 'jule')
  // Ten characters come back although the password has seven, so not even its length gets out.
  expect(password).toHaveLength(10)
  expect(password).not.toContain('quay')
  // Once a password is set, the empty one that tell sends no longer does.
  expect((await tell('i_stop')).errorCode).toBe(403)
  // The page may send what the person typed or what it was given; both must work.
  for (const _password of ['quay-77', password]) expect((await tell('i_stop', '1', { _password })).success).toBe(true)
  await set(password) // the page sends back the stand-in that it was given
  // Saving the form unchanged must not make the masked text the new password, so the typed one
  // still has to work.
  expect((await tell('i_start', '1', { _password: 'quay-77' })).success).toBe(true)
  await set('pier-99')
  // The masked text belongs to one password and ends with it; otherwise an old page could go on
  // sending commands.
  expect((await tell('i_start', '1', { _password: password })).errorCode).toBe(403)
  // Somebody without access gets 404 and not 403, as if there were no such gateway.
  expect((await ask('postQueryControlCommandPwd', { gatewaySn }, 'piet')).errorCode).toBe(404)
})

test('counts, lists, lamps and the prompt tell of the same faults', async () => {
  const active = () => ask('getDevicesFaultByPage', { ...plant, status: 1 })
  const { totalCount, data: faults } = await active()
  expect(totalCount).toBeGreaterThan(0)
  // The statistic and the list count separately, so they could drift apart.
  expect(await count('2')).toBe(totalCount)
  for (const { nid, errorCode } of faults) {
    const values = await data('getDevicePropertyListByNid', { nid })
    // Exactly one lamp of group 101 may be lit on each machine with an active fault: none would
    // hide the fault, two would tell of another.
    const lit = values.filter(({ group, value }: Data) => group[0].val === '101' && value === '1')
    expect(lit, errorCode).toHaveLength(1)
  }
  const unread = async (who?: string) => (await data('getWaterFaultUnread', plant, who)).length
  const [{ id, nid }] = faults
  await ask('getFaultDetail', { id, deviceNid: nid })
  // Opening a fault marks it as read for hanna alone; jule still has them all.
  expect([await unread(), await unread('jule')]).toEqual([totalCount! - 1, totalCount])

  const order = { ...plant, name: 'H', phone: '1', address: 'x', nids: [nid] }
  const send = async (name: string) => (await ask('postCreateRepairOrder', { ...order, name })).success
  const pending = async () => (await data('getContactInfo', plant)).pending.map((one: Data) => one.name)
  // The calls in the list run one after another from the left, so the pending orders are read
  // after both were sent.
  expect([await send('H'), await send('J'), await pending()], 'the first is replaced').toEqual([true, true, ['J']])
  later(HOUR)
  // After an hour the order is no longer pending, so it cannot be replaced and a second one is
  // refused.
  expect([await send('H'), await pending()], 'the service is on its way').toEqual([false, []])
  expect(await data('getFaultDetail', { id, deviceNid: nid })).toMatchObject({ isMaintain: true, status: 1 })
  // 26 hours after the order the fault is over, but it is still marked as one that had a repair.
  later(25 * HOUR)
  expect(await data('getFaultDetail', { id, deviceNid: nid })).toMatchObject({ isMaintain: true, status: 0 })
  const year = { startTime: '2026-01-01', endTime: '2026-12-31', status: 0 }
  const { totalCount: cleared } = await ask('getDevicesFaultByPage', { ...plant, ...year })
  const { seriousTotal, generalTotal, slightTotal } = await data('getFaultStatistics', { ...plant, ...year })
  // Each cleared fault has exactly one of the three grades, so their sum has to meet the total of
  // the list.
  expect(seriousTotal + generalTotal + slightTotal).toBe(cleared)
})

test('an alarm can be reset once its cause is gone', async () => {
  const nid = 'n1009-4'
  // Goes the whole way of a manager: authorise, wait until that counts, send, wait for the
  // outcome. Each call moves the clock on by three minutes.
  const reset = async () => {
    await ask('postChillerSendControlAuth', plant)
    later(2 * MINUTE)
    await ask('postChillerControl', { ...plant, nid, controls: [{ name: 'w_reset', value: '1' }], _password: '' })
    later(MINUTE)
    return data('queryDeviceCommandResultV2', { deviceNid: nid })
  }
  const [fault] = await data('getDeviceAllFault', { ...plant, deviceNid: nid })
  expect(fault.status).toBe(1)
  // The start is told in local time, so the offset has to be added before it is parsed.
  const began = Date.parse(`${fault.startTime.replace(' ', 'T')}+01:00`)
  // Sets the clock by the start of the fault and not by Monday, because the outcome depends on how
  // long the fault has lasted: one hour is too early, thirteen are enough.
  setClock(began + HOUR)
  expect(await reset()).toEqual({ status: 'FAIL', reason: 'The cause of the alarm is still there' })
  setClock(began + 13 * HOUR)
  expect(await reset()).toEqual({ status: 'SUCCESS' })
  // The same fault is now over; the reset did not make a new entry.
  expect((await data('getDeviceAllFault', { ...plant, deviceNid: nid }))[0]).toMatchObject({ id: fault.id, status: 0 })
})

test('a dirty condenser is warned of, seen in its chart and score, and clean after the repair', async () => {
  // No period is given, so the answer has one row, that of today.
  const score = async (nid: string) =>
    (await data('getDeviceHistory', { deviceNid: nid, index: 'resfdd_condScore' })).data[0].resfdd_condScore as number
  // Type 0 is the condenser. Warnings with an order are passed over, as the seeded past already
  // holds some.
  const find = async () =>
    (await data('getWarningInfoList', plant)).find((one: Data) => one.warningType === 0 && !one.maintainStatus)
  // Dirt takes time to build up, so the clock goes on week by week, at most 30 times. It stays on
  // Monday at 10:20, when the week just ended has been told of. If nothing turns up, the next line
  // fails.
  for (let week = 0; week < 30 && !(await find()); week++) later(7 * 24 * HOUR)
  const { id, nid, startDate, endDate } = await find()
  const propNameList = 'differ_cond_lwt_and_sat_cond_temp'
  const points = await data('getHistoryData', { nid, startDate, endDate, propNameList })
  // First and last day both count, Monday to Sunday.
  expect(points).toHaveLength(7)
  for (const { differCondLwtAndSatCondTemp: value, max } of points) {
    expect(value).toBeGreaterThan(2.5)
    expect(value).toBeLessThan(max)
  }
  expect(await score(nid)).toBeLessThan(45)
  expect((await data('getRepairDeviceInfo', plant)).map((one: Data) => one.nid)).toContain(nid)
  await ask('postCreateRepairOrder', { ...plant, name: 'H', phone: '1', address: 'x', nids: [nid] })
  // The order names only the machine, yet the warning counts as ordered at once, and no second
  // order is offered.
  expect(await data('getWarningInfoDetail', { id })).toMatchObject({ maintainStatus: true, isSupportMaintain: false })
  later(26 * HOUR)
  // From below 45 to above 95: the repair resets the wear itself, not only the warning.
  expect(await score(nid)).toBeGreaterThan(95)
})

test('a report is a file that its link alone opens, and tells the energy of its days', async () => {
  // The list starts with the newest report, here of a single machine.
  const [report] = await data('queryWaterReportList', { ...plant, deviceName: 'Chiller 2' })
  const open = (link: string) => {
    const { pathname, searchParams } = new URL(link)
    let [status, body] = [0, '']
    // Just enough of a server's response for sendReport; writeHead returns the object so that
    // calls can be chained.
    const response = {
      writeHead: (code: number) => ((status = code), response),
      end: (file = '') => (body = String(file)),
    }
    sendReport(pathname, searchParams, response as never)
    return { status, body }
  }
  const { status, body } = open(report.reportUrl)
  expect([status, body.slice(0, 5)]).toEqual([200, '%PDF-'])
  // A link holds for its own report only: with another machine put into it, it opens nothing.
  expect(open(report.reportUrl.replace('n1009-2', 'n1009-3')).status).toBe(404)
  // The text stands in the PDF as hexadecimal strings before the operator Tj, and is decoded here
  // to be searched.
  const text = [...body.matchAll(/<([\da-f]+)> Tj/g)].map(([, hex]) => Buffer.from(hex!, 'hex').toString('latin1'))
  // Asks for exactly the days of the report, so that both sums go over the same ones.
  const days = { deviceNid: report.nid, startPeriod: report.reportStartTime, endPeriod: report.reportEndTime }
  const rows: Data[] = (await data('getDeviceHistory', { ...days, index: 'resEnergy_totalEnergy' })).data
  // Days without energy have no such field and add nothing.
  const sum = rows.reduce((total, row) => total + (row.resEnergy_totalEnergy ?? 0), 0)
  expect(text).toContain(`Energy: ${Math.round(sum).toLocaleString('en')} kWh`)
})

test('order and favourites belong to a person', async () => {
  const names = async (who?: string) =>
    (await data('getAllSysDevicesById', plant, who)).map(({ name }: Data) => name) as string[]
  const before = await names()
  await ask('saveSortRule', { ...plant, deviceNids: [OTHER] }) // in System 3
  // Only one system was named; it moves to the front and the others keep their order.
  expect(await names()).toEqual(['System 3', ...before.filter((name) => name !== 'System 3')])
  expect(await names('jule')).toEqual(before)
  const favourite = { nid: OWN, paramNameList: ['Chilled water out'] }
  await ask('addRealtimeCollect', favourite)
  // One unknown name is refused, and the count below shows that it left nothing behind.
  expect((await ask('addRealtimeCollect', { nid: OWN, paramNameList: ['none'] })).success).toBe(false)
  const kept = async (who?: string) => (await data('getRealtimeCollect', { nid: OWN }, who)).length
  expect([await kept(), await kept('jule')]).toEqual([1, 0])
})

test('strangers learn nothing of the plant', async () => {
  // Real ids, fetched by someone with access. With invented ones a 404 would prove nothing.
  const [fault] = await data('getDevicesFaultByPage', { ...plant, status: 1 })
  const [warning] = await data('getWarningInfoList', plant)
  const [report] = await data('queryWaterReportList', plant)
  const days = { startDate: '2026-12-07', endDate: '2026-12-13' }
  // What each record lacks is filled in from plant, so piet names the right project every time.
  const tries: [EndpointName, object][] = [
    ['getAllSysDevicesById', {}],
    ['getDeviceDetailByNid', { deviceNid: OWN }],
    ['getDevicePropertyListByNid', { nid: OWN }],
    ['getHistoryParamsList', { nidArray: [OWN] }],
    ['getDeviceHistory', { deviceNid: OWN }],
    ['getFaultDetail', { id: fault.id, deviceNid: fault.nid }],
    ['getFaultDetail', { id: fault.id, deviceNid: 'n1010-1' }],
    ['getWarningInfoDetail', { id: warning.id }],
    ['getWarnData', { nid: OWN, ...days }],
    ['queryWaterReportList', {}],
    ['setReadReport', { nid: report.nid, reportId: report.id }],
    ['queryDeviceFlowList', {}],
    ['postCreateRepairOrder', { name: 'P', phone: '1', address: 'x', nids: [OWN] }],
    ['postChillerControlActionList', { nid: OWN }],
    ['queryDeviceCommandResultV2', { deviceNid: OWN }],
  ]
  for (const [name, record] of tries)
    expect((await ask(name, { ...plant, ...record }, 'piet')).errorCode, name).toBe(404)
})

test('a machine that stands still does not age, and has no faults of a running one', async () => {
  const year = { ...plant, startTime: '2025-12-15', endTime: '2026-12-14', status: 0 }
  const faults = await askedAll('getDevicesFaultByPage', year, 'hanna')
  // The two machines of the plant that stand still.
  const stands = faults.filter(({ nid }) => ['n1009-6', 'n1009-12'].includes(nid))
  // Makes sure that the running machines do have faults; otherwise the next check could pass on an
  // empty list.
  expect(faults.length).toBeGreaterThan(stands.length)
  // C05 is the one code that may turn up without running.
  expect(stands.filter(({ errorCode }) => errorCode !== 'C05')).toEqual([])

  const hours = async (nid: string) => {
    const told: Data[] = await data('getDevicePropertyListByNid', { nid })
    return Number(told.find(({ title }) => title.en === 'running_hours').value)
  }
  const before = [await hours('n1009-6'), await hours('n1009-1')]
  later(48 * HOUR)
  const after = [await hours('n1009-6'), await hours('n1009-1')]
  // Exactly the same, not merely close: standing still adds no hours at all.
  expect(after[0]).toBe(before[0])
  // Of the 48 hours that went by, the running machine must have worked more than 20.
  expect(after[1]! - before[1]!).toBeGreaterThan(20)
})

test('an alarm shows in the value that it speaks of', async () => {
  // Takes the machine from the model itself, since no call can end a fault at a chosen moment.
  const { family, wear } = buildingOf(sites.get('1009')!).units.get('n1009-4')! as Machine
  const read = async (name: string) => {
    const told: Data[] = await data('getDevicePropertyListByNid', { nid: 'n1009-4' })
    return Number(told.find(({ title }) => title.en === name).value)
  }
  const hot = await read('Discharge temp.')
  // Confirms that the present fault is the one about this temperature, or the comparison would
  // mean nothing.
  expect(family.faults.find(({ code }) => code === wear.now()?.code)?.name).toBe('Compressor discharge too hot')
  // Ends the fault without moving the clock, so load and weather are the same in both readings and
  // the difference comes from the fault alone.
  wear.mend(wear.now()!.id, now())
  expect(hot - (await read('Discharge temp.'))).toBeGreaterThan(30)
})
