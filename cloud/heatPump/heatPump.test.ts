/*
 * Tests the heat pump endpoints from outside, through asked, on a freshly seeded cloud with a
 * clock that the tests move by hand. Commands are not finished when their call returns, so a test
 * sends one, sets the clock ahead and then reads the unit or the task. Most calls are made as
 * theo, who can reach project 1007; otto stands for somebody who cannot. The expected names and
 * counts come from the seed, so changes there show here.
 */
import { beforeEach, expect, test } from 'vitest'
import type { HeatPumpFilter, HeatPumpPartition, HeatPumpTaskDetail, HeatPumpUnit } from '../../src/api/calls/heatPump'
import type { EndpointName } from '../../src/api/endpoints'
import { asked, askedAll, type Data } from '../asked'
import { setClock } from '../core/clock'
import { seed } from '../seed'

const MONDAY = Date.parse('2026-12-14T09:00+01:00')
const MINUTE = 60_000
const projectId = '1007'
const deviceType = 'commercialHeatPump'

beforeEach(() => {
  // The clock is set before seeding, so that times the seed takes from it start at this moment.
  setClock(MONDAY, 0)
  seed()
})

const ask = (name: EndpointName, record: unknown, who = 'theo') => asked(name, record, who)
const list = async (filter: HeatPumpFilter = {}): Promise<HeatPumpUnit[]> =>
  askedAll('getHeatpumpDeviceList', { projectId, ...filter }, 'theo')
const unit = async (nid: string): Promise<HeatPumpUnit> => (await ask('getHeatpumpDeviceByNid', { nid })).data
/**
 * By itself this switches off an empty list of units; more is spread last, so a test can replace
 * the list, the controls or both.
 */
const batch = (more: object) =>
  ask('sendBatchControl', { projectId, deviceType, nidList: [], controls: [{ name: 'onOff', value: '0' }], ...more })
const detail = async (actionTaskId: string): Promise<HeatPumpTaskDetail> =>
  (await ask('getHeatpumpActionTaskDetailV2', { actionTaskId })).data
const all = (task: HeatPumpTaskDetail) => task.actionGroupRecordList.flatMap((group) => group.records)
/** without the pumps behind others */
const records = (task: HeatPumpTaskDetail) => all(task).filter(({ deviceNid }) => !deviceNid.includes('.'))
/**
 * Status 0 blocks a unit, and so does status 2 unless its error code is one of these four, with
 * which it still takes commands.
 */
const isBlocked = ({ status, errorCode }: HeatPumpUnit) =>
  status === 0 || (status === 2 && !['E3', 'E6', '1E5', '2E5'].includes(errorCode))

// The same filter goes to three endpoints, so a filter that one of them reads in another way shows
// as a difference.
test.each<HeatPumpFilter>([
  { masterType: 'heatingUnit' },
  { masterType: 'heatingUnit', status: '2' },
  { masterType: 'heatingWaterUnit', deviceName: 'water 1' },
  { masterType: 'moduleUnit', runModeList: ['cooling'] },
  { masterType: 'heatingUnit', unGroupDevice: true, partitionCodeList: ['10070060'] },
  { masterType: 'heatingUnit', groupQries: [{ id: -1 }, { id: 10070060, partitionCode: '10070060' }] },
])(
  'list, counts and a command to all see the same units, and none is commanded that is blocked: %j',
  async (filter) => {
    const units = await list(filter)
    const { data } = await ask('postContractRealtimeContractStatistic', {
      projectId,
      deviceTypes: [deviceType],
      ...filter,
    })
    // The filter must find something and yet leave something out; one that was ignored would give
    // all 40 units.
    expect(units.length).toBeGreaterThan(0)
    expect(units.length).toBeLessThan(25)
    expect(data.realtimeStatusTotal).toBe(units.length)
    const free = units.filter((one) => !isBlocked(one) && one.isMasterControl).map(({ nid }) => nid)
    const name = { heatingUnit: 'HeatingUnit', heatingWaterUnit: 'HeatingWaterUnit', moduleUnit: 'ModuleUnit' }
    // The count has the master type in its key: heatingUnit is read from
    // allowControlHeatingUnitTotal.
    expect(data[`allowControl${name[filter.masterType as 'heatingUnit']}Total`]).toBe(free.length)
    const { data: taskId } = await batch({ isQuery: true, hpControlDeviceQry: filter })
    // arrayContaining lets further records pass, so the exact count on the next line is needed to
    // show that no blocked unit was commanded.
    expect(records(await detail(taskId)).map(({ deviceNid }) => deviceNid)).toEqual(expect.arrayContaining(free))
    expect((await detail(taskId)).deviceNum).toBe(free.length)
  },
)

// Each row is unclear in one way: no query or no master type, a misspelt key, a value that does
// not exist, another project or another kind of device. Dropping the unclear part would command
// more units than were meant, so the whole call has to fail.
test.each([
  undefined,
  {},
  { status: '1' },
  { masterType: 'heatingUnit', statsu: '1' },
  { masterType: 'heatingUnit', status: 9 },
  { masterType: 'heatingUnit', partitionCodeList: ['gone'] },
  { masterType: 'heatingUnit', partitionCodeList: [''] },
  { masterType: 'heatingUnit', runModeList: ['dry'] },
  { masterType: 'heatingUnit', projectId: '1005' },
  { masterType: 'heatingUnit', deviceType: ['indoor'] },
])('a query that is not clear commands nothing: %j', async (hpControlDeviceQry) =>
  expect((await batch({ isQuery: true, hpControlDeviceQry })).success).toBe(false),
)

test('a heat pump starts up, warms its water, and its record is read as that of any machine', async () => {
  const controls = [
    { name: 'tempSetting', value: 45 },
    { name: 'modeSetting', value: '3' },
    { name: 'onOff', value: '1' },
  ]
  const cold = await unit('n1007-h1')
  expect(cold).toMatchObject({ status: 3, onOff: '0', onOffDesc: '' })
  // The command names the unit by its sysId while the reads use its nid; both must lead to the
  // same heat pump.
  const { data: recordId } = await ask('heatpumpDeviceControl', { nid: cold.sysId, controls })
  // Until the command is done onOff keeps its old value and only onOffDesc tells that something is
  // under way.
  expect(await unit('n1007-h1')).toMatchObject({ onOff: '0', onOffDesc: '3' })
  setClock(MONDAY + 4000)
  expect((await ask('getActionTaskRecord', { recordId })).data.status).toBe('SUCCESS')
  const behind = all(await detail(recordId)).map(({ devName, status }) => [devName, status])
  // One command gives a record for the master and one for each pump behind it, the master first.
  expect(behind, 'and those behind it').toEqual([cold.name, ...cold.unitNameList!].map((name) => [name, 'SUCCESS']))
  expect((await ask('getActionTaskDetail', { taskId: recordId })).data).toMatchObject({
    status: 3,
    deviceType: 'heatingUnit',
  })
  expect(await unit('n1007-h1')).toMatchObject({ status: 1, onOff: '1', onOffDesc: '', runMode: '3' })
  setClock(MONDAY + 180 * MINUTE)
  // Three hours on, the water must be over 20 degrees warmer than before the start, so the
  // temperature follows the clock.
  expect((await unit('n1007-h1')).twoTemp).toBeGreaterThan(cold.twoTemp! + 20)

  // The other way round: a command to an indoor unit, sent through the general endpoint, can be
  // read with the heat pump detail.
  const indoor = { projectId: '1005', nid: 'n1005-1', controls: [{ name: 'onOff', value: '0' }] }
  const { data: actionTaskId } = await ask('deviceControl', indoor)
  expect(await detail(actionTaskId)).toMatchObject({ deviceNum: 1, runContext: JSON.stringify(indoor.controls) })
})

test('who is offline, in fault, run on site or locked is told so and stays as it is', async () => {
  const units = await list({ masterType: 'heatingUnit' })
  // Takes the units that are blocked or not under central control, and names n1007-h21 itself so
  // that it is there in any case.
  const held = units.filter((one) => isBlocked(one) || !one.isMasterControl || one.nid === 'n1007-h21')
  // Without this an empty list would pass all that follows.
  expect(held.length).toBeGreaterThan(4)
  const { data: taskId } = await batch({ nidList: held.map(({ sysId }) => sysId) })
  setClock(MONDAY + 4000)
  const results = records(await detail(taskId))
  expect(results.map(({ status }) => status)).toEqual(held.map(() => 'FAIL'))
  // Besides the failed record, the unit itself must still be on or off as it was.
  for (const { nid, onOff } of held) expect((await unit(nid)).onOff, nid).toBe(onOff)
})

test('a failed unit is tried once more within the hour', async () => {
  const again = (actionTaskId: string, nidList?: string[]) => ask('postControlFailReTry', { actionTaskId, nidList })
  const states = async (id: string) => records(await detail(id)).map(({ status, retryStatus }) => [status, retryStatus])
  // Of these two, h13 fails on the first try and h3 succeeds.
  const { data: id } = await batch({ nidList: ['s1007-h13', 's1007-h3'] })
  expect((await again(id)).success).toBe(false) // still under way
  setClock(MONDAY + MINUTE)
  expect(await states(id)).toEqual([
    ['FAIL', 'NO_TRY'],
    ['SUCCESS', ''],
  ])
  // h3 has succeeded, so no step of it is open and the call is refused.
  expect((await again(id, ['n1007-h3'])).success).toBe(false)
  expect((await again(id, ['n1007-h13'])).success).toBe(true)
  // The record stays FAIL while the second try runs; only retryStatus tells of it.
  expect(await states(id)).toContainEqual(['FAIL', 'TRYING'])
  // Type 0 asks for all tabs, and the retryStatus of the row is "1" while any of its units is
  // being tried again.
  expect((await ask('getHeatpumpPageScheduleTaskV2', { projectId, type: 0 })).data[0]).toMatchObject({
    id,
    status: 2,
    retryStatus: '1',
  })
  setClock(MONDAY + 2 * MINUTE)
  // The outcome of the second try replaces the first, and ALREADY_TRY stays beside it even after
  // success.
  expect(await states(id)).toEqual([
    ['SUCCESS', 'ALREADY_TRY'],
    ['SUCCESS', ''],
  ])
  expect((await unit('n1007-h13')).onOff).toBe('0')

  const { data: twice } = await batch({ nidList: ['s1007-h9'] }) // is offline
  setClock(MONDAY + 3 * MINUTE)
  expect((await again(twice)).success).toBe(true)
  setClock(MONDAY + 4 * MINUTE)
  // The second try failed as well, and a third is refused although the hour is not over.
  expect((await again(twice)).success, 'has failed again').toBe(false)

  const { data: late } = await batch({ nidList: ['s1007-h9'] })
  // This task was sent at minute 4, so at minute 65 it is 61 minutes old and just past the hour.
  setClock(MONDAY + 65 * MINUTE)
  expect((await again(late)).success).toBe(false)
})

test.each([
  ['coolingHeating', 'heatingUnit'],
  ['heatingWater', 'heatingWaterUnit'],
  ['module', 'moduleUnit'],
] as const)('what the set "%s" offers can be commanded, within its limits', async (controlType, masterType) => {
  // No unit is named, so the values offered are the starting ones, the first mode at its lowest
  // temperature.
  const { data } = await ask('postBatchDeviceAction', { scene: 'hp_batch', controlType })
  const items = data as Data[]
  const value = (name: string) => items.find((item) => item.name === name)?.value
  // Items marked as not shown and those with lock in their name are left out of the command.
  const offered = items.filter(({ name, isShow }) => isShow !== false && !/lock/i.test(name))
  const controls = offered.map(({ name, value }) => ({ name, value }))
  const send = async (set: object[]) =>
    (await batch({ controls: set, isQuery: true, hpControlDeviceQry: { masterType } })).success
  expect(controls.length).toBeGreaterThan(2)
  // What is offered must be accepted unchanged, all in one command.
  expect(await send(controls)).toBe(true)
  // Joins the value of a mode to the names of its limits: mode 2 reads coolingTempLowerLimit and
  // coolingTempUpperLimit.
  const ranges = { 2: 'cooling', 3: 'heating', 4: 'heatWater' }
  for (const { value: mode } of items.find(({ name }) => name === 'modeSetting').propertyEnums) {
    const limit = (end: string) => Number(value(`${ranges[mode as '2']}Temp${end}Limit`))
    // Both limits belong to the range, and one degree above the upper one is refused.
    for (const [temp, fits] of [
      [limit('Lower'), true],
      [limit('Upper'), true],
      [limit('Upper') + 1, false],
    ]) {
      // The mode goes along with the temperature because each mode has its own range.
      const set = [
        { name: 'modeSetting', value: mode },
        { name: 'tempSetting', value: temp },
      ]
      expect(await send(set), `${mode} ${temp}`).toBe(fits)
    }
  }
})

test('partitions come and go, and no unit is lost', async () => {
  const tree = async (): Promise<HeatPumpPartition[]> => (await ask('getHeatpumpGroupTree', { projectId })).data
  // Sums the top entries of the tree, where a missing count adds 0.
  const total = async () => (await tree()).reduce((sum, { deviceTotalNum = 0 }) => sum + deviceTotalNum, 0)
  const add = (partitionName: string, parentId: number) =>
    ask('addHeatpumpArea', { projectId, partitionName, parentId, levelRelation: 1 })
  expect(await total()).toBe(40)
  // A partition name may be neither empty nor blank nor hold a space, while the sign in Sauna#1 is
  // allowed.
  for (const name of ['', ' ', 'two words']) expect((await add(name, 0)).success, name).toBe(false)
  const { data: pool } = await add('Pool', 0)
  const { data: sauna } = await add('Sauna#1', pool)
  const move = { sysPartitionList: (await list()).slice(0, 3), newPartitionCode: String(sauna) }
  expect((await ask('associatedExistedHeatpumpArea', move)).success).toBe(true)
  // The units are in Sauna#1, and asking for Pool above it must find them too.
  expect(await list({ partitionCodeList: [String(pool)] })).toHaveLength(3)
  expect(await unit('n1007-h1')).toMatchObject({ onePartitionName: 'Pool', twoPartitionName: 'Sauna#1' })
  const loose = (await list({ unGroupDevice: true })).length
  await ask('deleteHeatpumpArea', { partitionId: pool })
  // Deleting Pool takes Sauna#1 with it, and its three units join those without a partition.
  expect(await list({ unGroupDevice: true })).toHaveLength(loose + 3)
  expect(await total()).toBe(40)

  // in an integrated project the groups of other machines are no partitions
  const [tower] = (await ask('getTreeWithDevice', { projectId: '1005', deviceType: 'indoor' })).data
  // The group exists but holds indoor units, so here it is answered like one that does not exist.
  expect((await ask('deleteHeatpumpArea', { partitionId: tower.id })).errorCode).toBe(404)
  const into = { sysPartitionList: [{ nid: 'n1005-h1' }], newPartitionCode: tower.id }
  expect((await ask('associatedExistedHeatpumpArea', into)).errorCode).toBe(404)
})

test('a pump behind a master has a name of its own', async () => {
  // The part after the dot names the second pump behind n1007-h1.
  const names = [{ nid: 'n1007-h1.2', deviceName: 'Left pump' }]
  await ask('heatpumpNameUpdate', { projectId, deviceNameList: names })
  const { data } = await ask('getQueryUnitList', { nid: 'n1007-h1' })
  // Only the named pump changes; the master and the first pump keep the names they had.
  expect([data.name, ...data.slaveOutdoorList.map(({ name }: Data) => name)]).toEqual([
    'Heating 1',
    'Heating 1-1',
    'Left pump',
  ])
  // Asked for by its own nid, the pump answers for itself and not with the record of its master.
  expect((await ask('getHeatpumpDeviceByNid', { nid: 'n1007-h1.2' })).data).toMatchObject({
    name: 'Left pump',
    isMasterOutdoor: false,
  })
})

test('a stranger reaches nothing', async () => {
  // theo sends the task first, so that otto asks about an id that exists.
  const { data: actionTaskId } = await batch({ nidList: ['s1007-h13'] })
  const tries: [EndpointName, unknown][] = [
    ['getHeatpumpDeviceList', { projectId }],
    ['getHeatpumpDeviceByNid', { nid: 'n1007-h1' }],
    ['postBatchDeviceAction', { scene: 'hp_batch', controlType: 'module', projectCode: 'P1007' }],
    ['heatpumpDeviceControl', { nid: 's1007-h1', controls: [{ name: 'onOff', value: '1' }] }],
    ['getHeatpumpActionTaskDetailV2', { actionTaskId }],
    ['postControlFailReTry', { actionTaskId }],
    ['getColdWarnByProject', { projectCode: 'P1007' }],
    ['updateHeatpumpArea', { id: 10070060, projectId, partitionName: 'Mine' }],
  ]
  // The answer is 404 and not a refusal of rights, so it does not tell otto that these things
  // exist.
  for (const [name, record] of tries) expect((await ask(name, record, 'otto')).errorCode, name).toBe(404)
})
