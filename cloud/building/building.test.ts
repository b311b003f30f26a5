/*
 * Checks a simulated building through its endpoints, from groups and names to commands, locks,
 * schedules, faults and energy. Each test starts from freshly seeded data on the same Monday
 * morning and asks as a named person; many move the clock by hand to let commands land, schedules
 * run and faults pass. Some reach into the units directly to see their settings. Since asked
 * settles the building before it answers, a jump of the clock followed by a request is enough to
 * see the effects.
 */
import { beforeEach, expect, test } from 'vitest'
import type { GroupNode } from '../../src/api/calls/devices'
import type { EndpointName } from '../../src/api/endpoints'
import { asked, askedAll, person, type Data } from '../asked'
import { chance, now, setClock } from '../core/clock'
import type { Person } from '../people'
import { seed } from '../seed'
import { has } from '../model/machines'
import { sites } from '../projects'
import { settle } from './commands'
import { buildingOf, change } from './units'

/**
 * Nine in the morning at an offset of one hour, so the hours added below can be read as local
 * time: 13 hours later is 22:00.
 */
const MONDAY = Date.parse('2026-12-14T09:00+01:00')
const HOUR = 3_600_000
const projectId = '1001'

// The clock comes before the data, so that whatever is seeded from the current time starts on this
// Monday and not where the previous test stopped.
beforeEach(() => {
  setClock(MONDAY)
  seed()
})

const ask = (name: EndpointName, record: unknown, who: string | Person = 'marta') => asked(name, record, who)
const tree = async (showUngroup = false) =>
  (await ask('getTreeWithDevice', { projectId, deviceType: 'indoor', showUngroup })).data as GroupNode[]
/**
 * Adds the top level only; the total of a group already includes the groups inside it, so going
 * deeper would count units twice.
 */
const total = (nodes: readonly GroupNode[]) => nodes.reduce((sum, { deviceTotal = 0 }) => sum + deviceTotal, 0)
const page = async (more = {}) =>
  (await ask('getDeviceList', { projectId, deviceType: ['indoor'], pageSize: 1, ...more })).totalCount

test('units are never lost, whatever happens to their groups', async () => {
  expect(total(await tree(true))).toBe(412)
  const [tower] = await tree()
  let parentId: string | number = tower!.id
  // The tower is the first level, so Shelf is the fifth and the last one allowed. The level sent
  // stays 1 in each request, so the depth has to come from parentId.
  for (const name of ['East', 'Room', 'Corner', 'Shelf', 'Too deep']) {
    const made = await ask('app_addGroup', { name, projectId, parentId, level: 1, code: null })
    expect(made.success, name).toBe(name !== 'Too deep')
    if (made.success) parentId = made.data
  }
  // n1001-2 comes twice and must count once, hence the 2 below.
  const devices = ['n1001-1', 'n1001-2', 'n1001-2'].map((nid) => ({ nid, deviceName: '' }))
  await ask('app_removeDeviceToGroup', { devices, projectId, groupId: parentId })
  expect(await page({ groupQries: [{ groupId: String(parentId), ungrouped: false }] })).toBe(2)
  expect((await ask('getDeviceByNid', { nid: 'n1001-1' })).data.groupList).toHaveLength(5)

  // Taken after the move. The sum below holds because both moved units were in the tower from the
  // start, so its total has not changed.
  const loose = await page({ groupQries: [{ groupId: '1', ungrouped: true }] })
  // One unknown id fails the whole request, and the tower must survive it, otherwise the next
  // deletion could not succeed.
  expect((await ask('deleteGroup', [tower!.id, 'none'])).success).toBe(false)
  expect((await ask('deleteGroup', [tower!.id])).success).toBe(true)
  expect(await page({ groupQries: [{ groupId: '1', ungrouped: true }] })).toBe(loose! + tower!.deviceTotal!)
  expect(total(await tree(true))).toBe(412)
})

test('groups keep the order they were given', async () => {
  const ids = (await tree()).map(({ id }) => Number(id)).reverse()
  await ask('postGroupSort', ids)
  expect((await tree()).map(({ id }) => id)).toEqual(ids)
})

test('only units that were never named are named after their groups', async () => {
  const top = (await tree()).find(({ needAiRename }) => needAiRename)!
  const before = await page({ name: 'Office' })
  await ask('app_smartRename', { projectId, groupId: [top.id, ...top.children!.map(({ id }) => id)] })
  expect((await ask('getDeviceList', { projectId, name: `${top.name}-Floor` })).data[0].name).toMatch(/-Floor \d+-1$/)
  expect(await page({ name: 'Office' })).toBe(before)
  expect((await tree()).find(({ id }) => id === top.id)!.needAiRename).toBe(false)
})

test('several units that are given one name are numbered, and each name stays the only one', async () => {
  const rename = (nidList: string[]) => ask('app_deivceReName', { nidList, deviceName: 'Lab', projectId })
  const names = async () =>
    (await ask('getDeviceList', { projectId, name: 'Lab' })).data.map(({ name }: { name: string }) => name).sort()
  // Gives Lab-1 and Lab-2. The next line renames n1001-2 together with n1001-3 while n1001-1 keeps
  // Lab-1, so the two have to take Lab-2 and Lab-3. A number held by another unit is skipped.
  await rename(['n1001-1', 'n1001-2'])
  await rename(['n1001-2', 'n1001-3'])
  expect(await names()).toEqual(['Lab-1', 'Lab-2', 'Lab-3'])
  await rename(['n1001-3'])
  expect(await names()).toContain('Lab')
})

test('a stranger and a colleague without the right change nothing', async () => {
  const [{ id }] = (await tree()) as [GroupNode]
  const devices = [{ nid: 'n1001-1', deviceName: '' }]
  // Fault and schedule are fetched as marta, so the ids exist and a 404 can only be about the
  // person who asks.
  const fault = (await ask('getFaultUnread', { projectId })).data[0].faultId
  const schedule = (await ask('calendarDay', { projectId, day: '2026-12-14' })).data.tasks[0].scheduleId
  const tries: [EndpointName, unknown][] = [
    ['app_editGroup', { id, name: 'Mine' }],
    ['deleteGroup', [id]],
    ['postGroupSort', [id]],
    ['app_removeDeviceToGroup', { devices, projectId, groupId: id }],
    ['deviceNameUpdate', { projectId, deviceNameList: [{ nid: 'n1001-1', deviceName: 'Mine' }] }],
    ['updateDeviceIcon', { nid: 'n1001-1', iconId: '4' }],
  ]
  const free: typeof tries = [
    ['enableSchedule', { enable: false, scheduleId: schedule }],
    ['calendarDelete', [schedule]],
  ]
  for (const [name, record] of free) expect((await ask(name, record, person('pavel'))).errorCode, name).toBe(404)
  for (const [name, record] of tries) {
    // Someone outside the project is told 404, as if nothing were there, and a member without the
    // right gets 403.
    expect((await ask(name, record, person('pavel'))).errorCode, name).toBe(404)
    expect((await ask(name, record, person('jonas'))).errorCode, name).toBe(403)
  }
  expect((await ask('getByFaultId', { faultId: fault, projectId }, person('pavel'))).errorCode).toBe(404)
  const foreign = { devices: [{ nid: 'n1002-1', deviceName: '' }], projectId, groupId: id }
  expect((await ask('app_removeDeviceToGroup', foreign)).errorCode).toBe(404) // of another project of the same owner
})

test('tomorrow the schedule has run, the units have obeyed, and the day has its energy', async () => {
  const runs = async (day: string) =>
    (await ask('getScheduleTaskList', { projectId, type: 1, startTime: day, endTime: day, pageSize: 9 })).data as Data[]
  // At 09:00 the morning run is past and the evening one still to come, so the day has a single
  // entry; further down it has two.
  expect((await runs('2026-12-14')).map(({ prjRunTime }) => prjRunTime)).toEqual(['2026-12-14 07:30:00'])
  setClock(MONDAY + 13 * HOUR) // 22:00
  const { taskInstruct } = (await ask('calendarDay', { projectId, day: '2026-12-14' })).data.tasks[0]
  // Counts the units of the task that are still listed with status 1, so a small number means that
  // they obeyed. The list comes in pages, and reading only the first would miss units.
  const off = async () => {
    const data = await askedAll('getDeviceList', { projectId, status: '1' }, 'marta')
    return taskInstruct.deviceNids.filter((nid: string) => data.some((unit: Data) => unit.nid === nid)).length
  }
  expect(await off()).toBeLessThan(3) // one never answers
  // Tuesday 09:00: the morning run has switched the units on again, and it is the only run of that
  // day so far.
  setClock(MONDAY + 24 * HOUR)
  expect(await off()).toBeGreaterThan(30)
  expect((await runs('2026-12-15')).map(({ status }) => status)).toEqual([2])
  expect(await runs('2026-12-14')).toHaveLength(2)

  const month = { projectId, groupType: 'month', year: 2026, month: 12 }
  const yesterday = async () => (await ask('getEnergyYesterdayStatistic', month)).data.yesterdayEnergyTotal as number
  const normal = await yesterday()
  const nidList = ['-1']
  const controls = [{ name: 'onOff', value: '0' }]
  // isAll with the nid -1 addresses all units that fit the filter, here the indoor units of the
  // project.
  await ask('batchDeviceControl', { projectId, isAll: 1, nidList, controls, deviceType: 'indoor' })
  setClock(MONDAY + 49 * HOUR)
  settle()
  // Thursday 09:00, so yesterday is Wednesday, a full day after the command. The clock gets there
  // in two steps, each of them settled.
  setClock(MONDAY + 72 * HOUR)
  settle()
  expect(await yesterday()).toBeLessThan(normal / 3)
})

test('faults come and go, and are unread for each person until they open them', async () => {
  const unread = async (who?: Person) =>
    ((await ask('getFaultUnread', { projectId }, who)).data as Data[]).map(({ faultId }) => faultId as string)
  const first = await unread()
  expect(first.length).toBeGreaterThan(0)
  await ask('postSaveReadFault', { projectId, faultId: first[0] })
  expect(await unread()).toEqual(first.slice(1))
  expect(await unread(person('jonas'))).toEqual(first)
  const order = { projectId, name: 'M', phone: '1', address: 'x', faultIds: [first[0]] }
  expect((await ask('afterServiceOrder', order)).success).toBe(true)
  setClock(MONDAY + 10 * 24 * HOUR)
  const later = await unread()
  expect(later.length).toBeGreaterThan(0)
  expect(later.some((id) => first.includes(id))).toBe(false)
  const old = await ask('getByFaultId', { projectId, faultId: first[0] })
  expect(old.data).toMatchObject({ maintenanceStatus: 1, serviceOrderNo: expect.stringMatching(/^SO/) })
})

test('a schedule that would run at the same time as another is told', async () => {
  const [{ scheduleId }] = (await ask('calendarDay', { projectId, day: '2026-12-14' })).data.tasks
  const { data: record } = await ask('getById', { scheduleId })
  // Turns a stored schedule back into the form that is sent: the instructions lie in context as
  // JSON text and have to be parsed.
  const form = {
    ...record,
    projectId,
    startDate: '2026-12-01',
    endDate: '2026-12-31',
    taskInstructList: record.scheduleTaskDtos.map(({ context }: Data) => JSON.parse(context)),
  }
  expect((await ask('qryConflictSchedule', form)).data).toHaveLength(0) // a schedule is in no conflict with itself
  // Without an id it counts as a new schedule, and so collides with its own original in 80
  // entries.
  const copy = { ...form, id: undefined }
  expect((await ask('qryConflictSchedule', copy)).data).toHaveLength(80)
  expect((await ask('qryConflictSchedule', { ...copy, scheduleRule: '0 0 0 ? * 6' })).data).toHaveLength(0)
  // A conflict is only told and does not stop the schedule from being added.
  const { id } = (await ask('scheduleAdd', copy)).data
  await ask('enableSchedule', { enable: false, scheduleId: id })
  expect((await ask('getById', { scheduleId: id })).data.status).toBe('DISABLE')
})

const lock = (esSearchReqName: string, esSearchReqValue: string) => ({ esSearchReqName, esSearchReqValue })

// Each filter has to narrow the 412 units to fewer than 60, which shows that none is silently
// ignored. Two values of one lock mean either of them: no unit has both, so asking for both at
// once would find nothing.
test.each([
  ['a name', { name: 'Office 7' }],
  ['two values of one lock', { esSearchReq: [lock('lockMode', '0'), lock('lockMode', '1')], name: 'Lounge' }],
  ['units without a group', { unGroupDevice: true }],
  ['a state that is told as a number', { status: 0 }],
])('list, count and command see the same units: %s', async (_name, filter) => {
  const many = await page(filter)
  expect(many).toBeGreaterThan(0)
  expect(many).toBeLessThan(60)
  const indoor = { ...filter, projectId, deviceType: 'indoor' }
  expect((await ask('postRealtimeContractStatistic', indoor)).data.total).toBe(many)
  const off = { ...indoor, isAll: 1, nidList: ['-1'], controls: [{ name: 'onOff', value: '0' }] }
  const { data: taskId } = await ask('batchDeviceControl', off)
  expect((await ask('getActionTaskDetail', { taskId })).data.deviceNum).toBe(many)
})

// Misspelled names, unknown values and an empty group id. If the server dropped what it does not
// understand, isAll would widen the command to all indoor units, so it has to fail instead.
test.each([
  { nmae: 'Office' },
  { deviceType: 'elevator' },
  { status: '9' },
  { esSearchReq: [lock('lokOn', '1')] },
  { groupQries: [{ groupId: '', ungrouped: false }] },
])('a filter that fits nothing switches nothing off: %o', async (filter) => {
  const all = { projectId, deviceType: 'indoor', isAll: 1, nidList: ['-1'], ...filter }
  expect((await ask('batchDeviceControl', { ...all, controls: [{ name: 'onOff', value: '0' }] })).success).toBe(false)
})

test.each([
  ['cooling lets the air be moved and dried', { lockMode: '1' }, 'runMode', ['2', '1', '6'], ['3', '7']],
  ['heating lets nothing else', { lockMode: '2' }, 'runMode', ['3'], ['2', '1', '6', '7']],
  ['a speed lets no other', { lockFanSpeed: '1', lockFan7Speed: '3' }, 'fan7SpeedSetting', ['3'], ['2', '8']],
])('a lock on %s', async (_, locks, name, allowed, refused) => {
  const nid = 'n1001-2'
  // lockMode 0 goes first, so a row without a lockMode clears it and a row with its own replaces
  // the 0.
  const controls = Object.entries({ lockMode: '0', ...locks }).map(([key, value]) => ({ name: key, value }))
  expect((await ask('deviceControl', { nid, projectId, controls })).success).toBe(true)
  // Ten seconds give the unit time to take the locks; without them the checks would meet the old
  // settings.
  setClock(MONDAY + 10_000)
  for (const value of [...allowed, ...refused]) {
    const told = { nid, projectId, controls: [{ name, value }] }
    // The check beforehand and the command itself must agree for each value, so that the two
    // cannot drift apart.
    const { isConflict } = (await ask('postSingleControlLockConflictCheck', told)).data
    expect(isConflict, value).toBe(refused.includes(value))
    expect((await ask('deviceControl', told)).success, value).toBe(!isConflict)
  }
})

test('a lock holds against a command to many units too', async () => {
  const nidList = ['n1001-2', 'n1001-3']
  const tell = (nids: string[], name: string, value: string) =>
    ask('batchDeviceControl', { projectId, isAll: 0, nidList: nids, controls: [{ name, value }] })
  await tell(nidList, 'lockMode', '0')
  setClock(MONDAY + 10_000)
  await tell(nidList.slice(0, 1), 'lockMode', '1') // cooling only
  setClock(MONDAY + 20_000)
  // Mode 3 is heating: the first unit is locked to cooling and fails, the second obeys. One
  // refusal does not stop the rest.
  const { data: taskId } = await tell(nidList, 'runMode', '3')
  setClock(MONDAY + 30_000)
  const { actionGroupRecordList: groups } = (await ask('getActionTaskDetail', { taskId })).data
  const records = groups.flatMap(({ records: list }: Data) => list)
  expect(records.map(({ status }: Data) => status)).toEqual(['FAIL', 'SUCCESS'])
  expect(records[0].reason).toContain('Run mode')
})

test('no unit ever answers to neither on nor off, whoever locks its power', async () => {
  const nid = 'n1001-2'
  let time = MONDAY
  const items = (told: object) => Object.entries(told).map(([name, value]) => ({ name, value }))
  // Moves the clock before reading, so the command sent just before has landed. The calls share
  // time, which keeps the clock going forward.
  const locks = async () => {
    setClock((time += 10_000))
    const { data } = await ask('getListDeviceAction', { nid })
    return ['lockOn', 'lockOff'].map((name) => data.find((item: Data) => item.name === name).value)
  }
  // Both locks at once are refused on each way in: a single command, a batch and a saved quick
  // control. Setting just one of them releases the other.
  const both = items({ lockOn: '1', lockOff: '1' })
  expect((await ask('deviceControl', { nid, projectId, controls: both })).success).toBe(false)
  expect((await ask('batchDeviceControl', { projectId, isAll: 0, nidList: [nid], controls: both })).success).toBe(false)

  await ask('deviceControl', { nid, projectId, controls: items({ lockOn: '1' }) })
  expect(await locks()).toEqual(['1', '0'])
  await ask('batchDeviceControl', { projectId, isAll: 0, nidList: [nid], controls: items({ lockOff: '1' }) })
  expect(await locks()).toEqual(['0', '1'])

  const form = { projectId, name: 'Stays on', onOff: 'ON', deviceNids: [nid], propertyList: both }
  expect((await ask('postQuickControlAdd', form)).success).toBe(false)
  const { data } = await ask('postQuickControlAdd', { ...form, propertyList: items({ lockOn: '1' }) })
  await ask('postQuickControlAction', { quickControlId: data.id })
  expect(await locks()).toEqual(['1', '0'])
})

test('the water of a heat pump keeps to what its mode can do, whoever sets another one', () => {
  const { units } = buildingOf(sites.get('1211')!)
  const pump = [...units.values()].find(({ settings }) => settings.modeSetting === '3')!
  // Works on the unit directly. 45 is accepted in mode 3 but out of range in mode 2, and changing
  // the mode pulls it to 20 without a new target being told.
  change(pump, [{ name: 'tempSetting', value: '45' }])
  change(pump, [{ name: 'modeSetting', value: '2' }])
  expect(pump.settings.tempSetting).toBe('20')
})

test('a unit that missed a command hears the next one', async () => {
  const controls = [{ name: 'onOff', value: '0' }]
  const outcomes = []
  for (const _ of [1, 2]) {
    // This unit misses the first command, which ends with status 4; the same command ten seconds
    // later ends with 3.
    const { data: taskId } = await ask('deviceControl', { nid: 'n1001-113', projectId, controls })
    setClock(now() + 10_000)
    outcomes.push((await ask('getActionTaskDetail', { taskId })).data.status)
  }
  expect(outcomes).toEqual([4, 3])
})

// The second row succeeds although a ventilator cannot take the mode, because switching off is a
// part that it knows. In the last row the lower limit of 26 lifts the set temperature at once.
test.each([
  ['a ventilator cannot cool', 'n1001-11', { runMode: '2', tempSetting: '22' }, 'FAIL'],
  ['but be switched off beside', 'n1001-11', { onOff: '0', runMode: '2' }, 'SUCCESS'],
  ['a ceiling unit does not feel people', 'n1001-5', { humanSensorSetting: '1' }, 'FAIL'],
  ['an air handler has no locks', 'n1001-1', { lockOff: '1' }, 'FAIL'],
  [
    'a lock lets a unit take its value at once',
    'n1001-3',
    { isLockCoolingTempLower: '1', lockCoolingTempLowerLimit: '26' },
    'SUCCESS',
  ],
])('what a type lacks is not told as done: %s', async (_, nid, told, status) => {
  const controls = Object.entries(told).map(([name, value]) => ({ name, value }))
  const { data: taskId } = await ask('batchDeviceControl', { projectId, isAll: 0, nidList: [nid], controls })
  setClock(MONDAY + 10_000)
  expect((await ask('getActionTaskRecord', { recordId: taskId })).data.status).toBe(status)
  const { settings } = buildingOf(sites.get(projectId)!).units.get(nid)!
  if (nid === 'n1001-3') expect(settings).toMatchObject({ runMode: '2', tempSetting: '26' })
  else expect(settings).toMatchObject({ humanSensorSetting: '0', lockOff: '0' })
})

test('no unit has a lock that its type does not know', () => {
  // Units need a 0 even for locks that their type lacks; a missing setting would be reported as
  // well.
  const strange = [...buildingOf(sites.get(projectId)!).units.values()].flatMap(({ nid, type, family, settings }) =>
    Object.entries(family.abilities).flatMap(([name, ability]) =>
      /lock/i.test(name) && ability.labels && settings[name] !== '0' && !has(ability, type.code)
        ? `${nid} ${name}`
        : [],
    ),
  )
  expect(strange).toEqual([])
})

test('a leap of the clock leaves the same building as a day that somebody watched', async () => {
  const later = async (...hours: number[]) => {
    setClock(MONDAY, 0)
    seed()
    // Each request settles the building, so 72 hourly stops are compared with one leap. Whatever
    // depended on the number of requests and not on the time would make the two differ.
    for (const hour of [0, ...hours]) {
      setClock(MONDAY + hour * HOUR, 0)
      await ask('getDeviceList', { projectId: '1002' }, 'theo')
    }
    const units = await askedAll('getDeviceList', { projectId: '1002' }, 'theo')
    const tasks = await askedAll('getPageScheduleTask', { projectId: '1002' }, 'theo')
    return { units, tasks, energy: (await ask('getEnergyOverView', { projectCode: 'P1002' }, 'theo')).data }
  }
  const watched = await later(...Array.from({ length: 72 }, (_, i) => i + 1))
  expect(await later(72)).toEqual(watched)
})

test('a mode names the units that work in it, also where others have another mode behind the same value', async () => {
  const { data: counts } = await ask('postRealtimeContractStatistic', { projectId: '1001', deviceType: 'indoor' })
  const running = async (runMode: string) =>
    askedAll('getDeviceList', { projectId: '1001', status: '1', runMode: [runMode] }, 'marta')
  for (const [name, en, fresh] of [
    ['cool', 'Cool', false],
    ['heatexchange', 'heat exchange', true],
  ] as const) {
    const units = await running(name)
    expect(units).toHaveLength(counts.runMode.find((mode: { en: string }) => mode.en === en).value)
    // Comparing sets demands that all units of the answer are of one kind: type 13 for heat
    // exchange, none of it for cooling. An empty answer would fail too.
    expect(new Set(units.map((unit: { indoorType: string }) => unit.indoorType === '13'))).toEqual(new Set([fresh]))
  }
})

test('10,000 units are searched, counted and paged within a moment', async () => {
  const big = { projectId: '1003', deviceType: ['indoor'], name: 'office 7', pageSize: 10 }
  // Left out of the measurement, as the first request may have to build the 10,000 units.
  await ask('getDeviceList', big)
  const times: number[] = []
  for (let i = 0; i < 15; i++) {
    const began = process.cpuUsage() // other work on the machine does not count
    await ask('getDeviceList', { ...big, name: `office ${Math.floor(chance(i) * 90)}` })
    await ask('postRealtimeContractStatistic', { projectId: '1003', deviceType: 'indoor' })
    // Microseconds of two requests, so dividing by 2000 gives milliseconds for one: 12,000 becomes
    // 6. The best round is judged, which keeps a single slow one from failing the test.
    times.push(process.cpuUsage(began).user / 2000)
  }
  expect(Math.min(...times)).toBeLessThan(10)
})
