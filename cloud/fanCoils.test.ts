/*
 * Drives the fan-coil calls through `asked` against a seeded project, with a clock that the tests
 * move by hand. A test usually finds units with a list call, sends a command, lets ten seconds
 * pass and reads the outcome through another call. `time` mirrors the clock and is shared by the
 * tests, so whatever moves one has to move the other.
 */
import { beforeEach, expect, test } from 'vitest'
import type { EndpointName } from '../src/api/endpoints'
import { asked, askedAll, type Data } from './asked'
import { setClock } from './core/clock'
import { seed } from './seed'

const MONDAY = Date.parse('2026-12-14T09:00+01:00')
const projectId = '1008'
let time = MONDAY

// `time` goes back together with the clock, because `tell` adds to it and a later test would
// otherwise start late.
beforeEach(() => {
  setClock((time = MONDAY), 0)
  seed()
})

const ask = (name: EndpointName, record: object, who = 'frida') => asked(name, record, who)
/**
 * `more` is spread last, so a test can replace the project or the device type as well as add
 * filters.
 */
const list = async (more = {}) => askedAll('getDeviceListFCU', { projectId, deviceType: ['AC_FCU'], ...more }, 'frida')
const one = async (nid: string) => (await ask('getDeviceByNidFCU', { nid, projectId })).data
const controls = (told: Record<string, string>) => Object.entries(told).map(([name, value]) => ({ name, value }))
/**
 * Gives false if the command is refused at once, else the status of its record ten seconds later.
 * The clock moves in both cases, so a refused command also costs ten seconds.
 */
async function tell(nid: string, told: Record<string, string>) {
  const sent = await ask('deviceControlFCU', { nid, projectId, deviceType: 'AC_FCU', controls: controls(told) })
  setClock((time += 10_000))
  return sent.success && (await ask('getActionTaskRecordFCU', { recordId: sent.data })).data.status
}
/** A unit that runs, cools, obeys and has no lock. */
const free = async () =>
  (await list({ status: '1', runMode: ['cool'] })).find(
    ({ controllable, lock, nid }) => controllable && lock.value === '0' && !nid.endsWith('13'),
  ).nid as string

const lock = (esSearchReqName: string, esSearchReqValue: string) => ({ esSearchReqName, esSearchReqValue })

test('homes, lists and the tree count the same units', async () => {
  const { data } = await ask('postRealtimeContractStatisticFCU', { projectId, projectCode: 'P1008' })
  const { data: projects } = await ask('getProjectList', { projectType: 'fengjipanguan' })
  expect(projects[0].deviceRunStatisticDTO.deviceStatus).toEqual(data.deviceStatus)
  for (const { code, value } of data.deviceStatus) expect(await list({ status: code })).toHaveLength(value)
  // The English name of a mode, in lower case, is what the filter takes. Only running units are
  // asked for, as the counts of modes are compared with lists of status 1.
  for (const { en, value } of data.runMode.slice(0, 3))
    expect(await list({ status: '1', runMode: [en.toLowerCase()] })).toHaveLength(value)
  // `showUngroup` brings in the units without a group; the sum over the nodes has to reach the
  // total with them.
  const { data: tree } = await ask('getTreeWithDeviceFCU', { projectId, deviceType: 'AC_FCU', showUngroup: true })
  expect(tree.reduce((sum: number, node: Data) => sum + node.deviceTotal, 0)).toBe(data.realtimeStatusTotal)
  expect(data.realtimeStatusTotal).toBe(120)
})

test.each([
  [
    'a locked speed, whichever it is',
    { esSearchReq: [lock('lockFanSpeed', '1')] },
    (one: Data) => one.lock.value === '1',
  ],
  ['a name that is suggested', { key: 'meeting' }, (one: Data) => one.name.startsWith('Meeting')],
])('a list is narrowed by %s', async (_what, filter, fits) => {
  const found = await list(filter)
  // `every` is true for an empty list, so without this line a filter that finds nothing would
  // pass.
  expect(found.length).toBeGreaterThan(1)
  expect(found.every(fits)).toBe(true)
})

test('a command to all goes to those that take one now; nobody is meant by a filter that fits nothing', async () => {
  const all = { projectId, deviceType: 'AC_FCU', isAll: 1, nidList: [], controls: controls({ onOff: '0' }) }
  const { data: taskId } = await ask('batchDeviceControlFCU', { ...all, projectCode: 'P1008' })
  // Counted without a filter, then compared with the number of devices in the task: units that
  // take no command now must not be part of it.
  const able = (await list()).filter(({ controllable }) => controllable).length
  expect((await ask('getActionTaskDetail', { taskId })).data.deviceNum).toBe(able)
  // Of the 120 units at least six must be unable to obey, or the comparison above would prove
  // little.
  expect(able).toBeLessThan(115)
  // If one of these were ignored, the command would switch off the whole project. P1001
  // contradicts the id 1008, and `nmae` is a misspelt key that has to be refused, not skipped.
  for (const wrong of [{ status: '0' }, { runMode: ['heatexchange'] }, { projectCode: 'P1001' }, { nmae: 'Office' }])
    expect((await ask('batchDeviceControlFCU', { ...all, ...wrong })).success, JSON.stringify(wrong)).toBe(false)
  expect((await ask('batchDeviceControlFCU', all, 'pavel')).errorCode).toBe(404)
})

test('a lock holds at once, stops what would break it, and can always be opened again', async () => {
  const nid = await free()
  expect(
    await tell(nid, { lockMode: '2', lockFanSpeed: '3', isLockHeatingTempUpper: '1', lockHeatingTempUpperLimit: '19' }),
  ).toBe('SUCCESS')
  // The lock changes the unit as well as guarding it: the mode reads 3 and the temperature 19, the
  // upper limit that was just set.
  expect(await one(nid)).toMatchObject({ runMode: { value: '3' }, tempSetting: { value: '19' }, lock: { value: '1' } })
  // One breach for each lock: mode 2 against the locked 3, speed 1 against 3, and 20 degrees above
  // the limit of 19.
  const breaking: Record<string, string>[] = [{ runMode: '2' }, { fanSpeedSetting: '1' }, { tempSetting: '20' }]
  for (const told of breaking) {
    // The check and the command have to agree: what the check calls a conflict, the command
    // refuses.
    const check = await ask('postSingleControlLockConflictCheckFCU', { nid, controls: controls(told) })
    expect(check.data, JSON.stringify(told)).toMatchObject({ isConflict: true, conflictDesc: expect.any(String) })
    expect(await tell(nid, told)).toBe(false)
  }
  // A batch is taken on as a task even though its only unit is locked; the conflict shows later,
  // as status 4 of the task.
  const many = { projectId, isAll: 0, nidList: [nid], controls: controls({ runMode: '2' }) }
  const { data: taskId } = await ask('batchDeviceControlFCU', many)
  setClock((time += 10_000))
  expect((await ask('getActionTaskDetail', { taskId })).data).toMatchObject({ status: 4 })

  // Opening the mode lock and changing the mode go in one command, so the lock must be judged as
  // it will be afterwards. `lockOn` then blocks even switching off, until `lockOff`.
  expect(await tell(nid, { lockMode: '0', runMode: '2' })).toBe('SUCCESS')
  await tell(nid, { lockOn: '1' })
  expect(await tell(nid, { onOff: '0' })).toBe(false)
  await tell(nid, { lockOff: '1' })
  expect(await tell(nid, { onOff: '0' })).toBe('SUCCESS')
})

test('what a unit can be told depends on its type; without a unit it is all', async () => {
  const names = async (more: object) =>
    ((await ask('getListDeviceActionFCU', { projectId, ...more })).data as Data[])?.map(({ name }) => name as string)
  const many = await names({ scene: 'ac_fcu_batch' })
  expect(many).toContain('sterilizationSetting')
  expect(await names({ scene: 'ac_fcu_schedule' })).toEqual(many)
  const units = await list()
  const ofType = (type: string) => units.find((unit) => unit.vrfIndoorTypeName === type).nid
  // A cassette can do all that a batch offers, while a concealed unit lacks
  // `sterilizationSetting`.
  expect(await names({ scene: 'single', nid: ofType('Cassette') })).toEqual(many)
  expect(await names({ scene: 'single', nid: ofType('Concealed unit') })).not.toContain('sterilizationSetting')
  // `single` needs a unit, and `batch` is no scene of fan-coils, whose own is called
  // `ac_fcu_batch`.
  expect((await ask('getListDeviceActionFCU', { projectId, scene: 'single' })).success).toBe(false)
  expect((await ask('getListDeviceActionFCU', { projectId, scene: 'batch' })).success).toBe(false)
})

test('the log tells the kinds of command apart, and when each began', async () => {
  const nid = await free()
  await tell(nid, { onOff: '0' })
  await ask('batchDeviceControlFCU', { projectId, isAll: 0, nidList: [nid], controls: controls({ onOff: '1' }) })
  // False stands for a refused type, so that it cannot be mistaken for a count of 0.
  const log = async (type: number) => {
    const { success, totalCount } = await ask('getPageScheduleTaskFCU', { projectId, type })
    return success && totalCount
  }
  const runs = await log(10)
  expect(runs).toBeGreaterThan(3)
  // Type 9 finds the batch and 3 the single command, one each. Types 10 and 1 both mean the runs
  // that were there before this test, and 0 is no type of the log.
  expect([await log(9), await log(3), await log(1), await log(0)]).toEqual([1, 1, runs, false])
  const first = async (type: number) => (await ask('getFirstTaskTimeFCU', { projectId, type })).data as string
  // `tell` sends at 09:00:00 and then moves the clock, so the batch starts at 09:00:10. Tab 0 asks
  // for the batch, tab 2 for the single command.
  expect([await first(0), await first(1), await first(2)]).toEqual([
    '2026-12-14 09:00:10',
    expect.stringMatching(/^2026-12-0/),
    '2026-12-14 09:00:00',
  ])
})
