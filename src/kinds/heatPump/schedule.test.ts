/*
 * Checks that heat pump schedules keep their meaning while they are edited. A stored record
 * becomes a draft and then a form, a filter becomes a query and returns, and two changed drafts
 * are merged. What matters throughout is whether a command stands for a query or for units picked
 * by hand.
 */
import { expect, it } from 'vitest'
import type { ScheduleRecord } from '@/api/calls/schedules'
import { repeatOf } from '@/features/schedules/rule/rule'
import { draftOf, formOf } from '@/features/schedules/wizard/draft'
import { mergedWhole } from '@/features/schedules/wizard/merging'
import { emptyFilter, filterOf, lastingQuery, UNPARTITIONED } from './devices'
import { onePage } from './scheduleKind'

const command = {
  runTime: '05:30',
  propertyList: [{ name: 'onOff', value: '0' }],
  deviceNids: ['s1', 's2'],
  isQuery: true,
  hpControlDeviceQry: { masterType: 'heatingUnit', unGroupDevice: true },
}
const record: ScheduleRecord = {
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
  scheduleTaskDtos: [{ id: '8', status: 'DISABLE', context: JSON.stringify(command) }],
}
const about = { projectId: '1', deviceType: 'heatingUnit' }
const units = (...nids: string[]) => nids.map((nid) => ({ nid, sn: nid, name: nid, type: 'heatingUnit' }))

it('sends all units that match as long as nobody has chosen others', () => {
  // Only the repetition changes: days 2 and 4 with the stored 05:30 give the rule expected below.
  // The matching units come in another order than the stored ones, which must not count as a
  // choice.
  const draft = { ...draftOf(record, false), ...repeatOf(0, [2, 4]) }
  const { hpControlDeviceQry } = command
  expect(formOf(draft, about, () => units('s2', 's1'))).toMatchObject({
    id: '7',
    status: 'ENABLE',
    taskInstructList: [
      { id: '8', status: 'DISABLE', scheduleRule: '0 30 5 ? * 2,4', isQuery: true, hpControlDeviceQry },
    ],
  })
  // Drafted with `true`, the command loses its id. As s2 is no longer among the units, the query
  // gives way to the list of s1.
  const [other] = formOf(draftOf(record, true), about, () => units('s1')).taskInstructList
  expect([other!.id, other!.isQuery, other!.deviceNids]).toEqual([undefined, undefined, ['s1']])
})

it.each([
  { name: '', partitions: [] },
  { name: 'North', partitions: [{ name: 'Cellar', ids: ['7', '8'] }] },
  { name: '', partitions: [{ name: 'Others', ids: [UNPARTITIONED] }] }, // as "no filter" it would mean all units
])('keeps to the units that were meant when "all" are chosen again: %o', (narrowed) => {
  const meant = lastingQuery({ ...emptyFilter, ...narrowed })
  // Queries are compared, not filters, because a query loses the names of partitions: `Cellar`
  // does not come back, but its codes 7 and 8 do.
  expect(lastingQuery(filterOf(meant))).toEqual(meant)
})

it('keeps what a colleague has done to a command that was changed here, too', async () => {
  const read = (change: object) => ({
    ...draftOf(
      {
        ...record,
        scheduleTaskDtos: [{ id: '8', status: 'ENABLE', context: JSON.stringify({ ...command, ...change }) }],
      },
      false,
    ),
    ticked: [['s1', 's2']],
  })
  const base = read({})
  const hot = [{ name: 'onOff', value: '1' }]
  // Here s1 is taken out, s3 added and the command switched on, while the colleague below adds s4
  // and moves the time to 06:15.
  const mine = { ...base, ticked: [['s2', 's3']], commands: base.commands.map((one) => ({ ...one, items: hot })) }
  const now = { ...read({ runTime: '06:15' }), ticked: [['s1', 's2', 's4']], matching: {} }
  // Both sides survive: s1 stays out, s4 is kept, and s3 follows after the colleague's units.
  expect(await mergedWhole(onePage, { base, mine, now })).toMatchObject({
    commands: [{ id: '8', runTime: '06:15', items: hot }],
    ticked: [['s2', 's4', 's3']],
    matching: {},
  })
})
