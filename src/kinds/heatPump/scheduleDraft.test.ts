/*
 * Follows one stored schedule from its record to a draft and on to the form that is sent, then
 * through a merge with a newer record. The cases spread their changes over the shared `command`
 * and `record`, so each differs from them only in what it is about. One case concerns the query
 * behind "all units" instead.
 */
import { expect, it } from 'vitest'
import type { HeatPumpSchedule } from '@/api/calls/schedules'
import { repeatOf } from '@/features/schedules/rule/rule'
import { emptyFilter, filterOf, listQuery, UNPARTITIONED } from './devices'
import { draftOf, formOf, mergedSchedule } from './scheduleDraft'

const command = {
  runTime: '05:30',
  propertyList: [{ name: 'onOff', value: '0' }],
  deviceNids: ['s1', 's2'],
  deviceSns: ['g1', 'g2'],
  isQuery: true,
  hpControlDeviceQry: { masterType: 'heatingUnit', unGroupDevice: true },
}
/**
 * `draftOf` turns "INEFFECTIVE" into "ENABLE" and cuts both times to their first ten characters,
 * the day.
 */
const record: HeatPumpSchedule = {
  ...repeatOf(4),
  id: '7',
  name: 'Night',
  status: 'INEFFECTIVE',
  scheduleType: 'SPECIAL',
  alwaysEnable: false,
  excludeDate: '',
  deviceType: 'heatingUnit',
  startTime: '2026-11-01 00:00:00',
  endTime: '2026-11-30 23:59:59',
  executeAreaList: [],
  scheduleTaskDTOList: [{ id: '8', status: 'DISABLE', context: JSON.stringify(command) }],
}

it('sends a changed schedule with its ids, its new days in every command, and all units that match', () => {
  const form = formOf({ ...draftOf(record), ...repeatOf(0, [2, 4]) })
  expect(form).toMatchObject({ id: '7', status: 'ENABLE', startDate: '2026-11-01', holidaySchedule: false })
  // `formOf` drops the query of each command and spreads the draft's units over it; the query is
  // back here only because `isQuery` is true.
  expect(form.taskInstructList).toEqual([
    { ...command, id: '8', status: 'DISABLE', deviceType: 'heatingUnit', scheduleRule: '0 30 5 ? * 2,4' },
  ])
  expect(formOf(draftOf(record)).holidaySchedule).toBe(true)
})

it('sends a copy as a new schedule, and listed units without the query of others', () => {
  const units = { isQuery: false, deviceNids: ['s3'], deviceSns: ['g3'] }
  const form = formOf({ ...draftOf(record, true), units })
  expect(form.id).toBeUndefined()
  expect(form.taskInstructList[0]).toMatchObject(units)
  expect(form.taskInstructList[0]!.id).toBeUndefined()
  expect(form.taskInstructList[0]).not.toHaveProperty('hpControlDeviceQry')
})

// Queries are compared, not filters: only what is asked for has to survive the way back.
it.each([
  { name: '', partitions: [] },
  { name: 'North', partitions: [{ name: 'Cellar', ids: ['7', '8'] }] },
  { name: '', partitions: [{ name: 'Others', ids: [UNPARTITIONED] }] }, // as "no filter" it would mean all units
])('keeps to the units that were meant when "all" are chosen again: %o', (narrowed) => {
  const meant = listQuery({ ...emptyFilter, ...narrowed })
  expect(listQuery(filterOf(meant))).toEqual(meant)
})

it.each([null, undefined])('opens without commands and units where the cloud sends %s', (none) =>
  expect(draftOf({ ...record, scheduleTaskDTOList: none })).toMatchObject({ commands: [], units: { deviceNids: [] } }),
)

it('keeps what a colleague has done to the schedule while another part of it was changed', async () => {
  const listed = { ...command, isQuery: false, hpControlDeviceQry: undefined }
  const read = (change: object, over: Partial<HeatPumpSchedule> = {}) =>
    draftOf({
      ...record,
      ...over,
      scheduleTaskDTOList: [{ id: '8', status: 'DISABLE', context: JSON.stringify({ ...listed, ...change }) }],
    })
  const base = read({})
  // Against the base s1, s2 this removes s1 and adds s3, while the newer record adds s4. Both
  // changes hold: s2, s4, s3. Each serial number is looked up by its `nid`, so g4 comes from the
  // newer record.
  const units = { isQuery: false, deviceNids: ['s2', 's3'], deviceSns: ['g2', 'g3'] } // without s1, with s3
  const now = read(
    { runTime: '06:15', deviceNids: ['s1', 's2', 's4'], deviceSns: ['g1', 'g2', 'g4'] },
    { status: 'DISABLE' },
  )
  expect(await mergedSchedule({ base, mine: { ...base, name: 'Quiet night', units }, now })).toMatchObject({
    name: 'Quiet night',
    status: 'DISABLE',
    commands: [{ id: '8', runTime: '06:15' }],
    units: { deviceNids: ['s2', 's4', 's3'], deviceSns: ['g2', 'g4', 'g3'] },
  })
})
