/*
 * Tests schedules mostly through the endpoints that the app calls, on freshly seeded projects and
 * with a clock set by hand. A typical test plans something, moves the clock past its time, and
 * compares what was answered with the tasks that the building carried out. The small builders at
 * the top make forms that are valid as they stand, so that each test spells out just what it
 * changes.
 */
import { beforeEach, expect, test } from 'vitest'
import type { CalendarDay, ScheduleCommand, ScheduleForm, ScheduleTask } from '../../src/api/calls/schedules'
import type { EndpointName } from '../../src/api/endpoints'
import { asked, askedAll, type Data } from '../asked'
import { settle, tasksOf } from '../building/commands'
import { buildingOf } from '../building/units'
import { now, setClock } from '../core/clock'
import { sites } from '../projects'
import { findPerson, type Person } from '../people'
import { seed } from '../seed'
import { runsOn, type Repeat } from './days'

/**
 * Nine in the morning at an offset of one hour, so that the commands at 10:00, 12:00 and 18:00 are
 * still to come on the same day.
 */
const MONDAY = Date.parse('2026-12-14T09:00+01:00')
const HOUR = 3_600_000

// The clock is set before seeding, so the seed is made on this Monday, and the state of one test
// does not leak into the next.
beforeEach(() => {
  setClock(MONDAY, 0)
  seed()
})

const theo = () => findPerson('theo@velacor.example')!
const ask = (name: EndpointName, record: unknown, who: string | Person = 'theo') => asked(name, record, who)
/** Somebody who plans for only these devices of a project. */
function planner(siteId: string, ...nids: string[]): Person {
  // Spreading copies the person and the membership, so the seeded person keeps their rights. Admin
  // is switched off because the limit is to come from the set of devices.
  const [membership] = theo().memberships
  const place = { id: '1', siteId, roleId: 't1-1', on: true, outdoor: false, units: new Set(nids) }
  return { ...theo(), memberships: [{ ...membership!, admin: false, places: [place] }] }
}

const order = (runTime: string, value: '0' | '1', ...deviceNids: string[]): ScheduleCommand => ({
  deviceNids,
  runTime,
  propertyList: [{ name: 'onOff', value }],
})
/**
 * Runs daily from 14 to 31 December unless told otherwise; `more` is spread last and wins over
 * these values.
 */
const form = (projectId: string, taskInstructList: ScheduleCommand[], more: Partial<ScheduleForm> = {}) => ({
  projectId,
  name: 'Evening',
  startDate: '2026-12-14',
  endDate: '2026-12-31',
  repeatMode: 1,
  scheduleRule: '0 0 0 ? * 1,2,3,4,5,6,7',
  taskInstructList,
  ...more,
})
/**
 * Unpacks the JSON text in context and lays the id and status of the command over it, so the
 * result can be sent back in an update.
 */
const commandsOf = (tasks: ScheduleTask[]) =>
  tasks.map(({ context, ...one }) => ({ ...(JSON.parse(context) as ScheduleCommand), ...one }))
/**
 * Tasks are found by the name of their schedule, which is why tests that compare runs give their
 * schedules different names.
 */
const runs = (siteId: string, of: string) =>
  tasksOf(siteId)
    .filter((task) => task.of === of)
    .map(({ steps }) => steps.map(({ unit }) => unit.nid))

/**
 * Reads the unit from the building itself, not through a call, to see what a command really left
 * behind.
 */
const unitOf = (siteId: string, nid: string) => buildingOf(sites.get(siteId)!).units.get(nid)!

/**
 * Monday to Friday throughout 2026, holidays included; the cases below each change a part of it.
 */
const base: Repeat = {
  startDate: '2026-01-01',
  endDate: '2026-12-31',
  alwaysEnable: false,
  excludeDate: '',
  repeatMode: 0,
  scheduleRule: '0 0 0 ? * 1,2,3,4,5',
  ignoreHoliday: false,
}
// The days follow the Chinese table, the one in force at the start. Labour Day covers 1 to 5 May
// 2026, so Monday the 4th is free and Saturday the 9th is worked instead. For the winter case the
// years of its dates do not count: it runs from November to February again and again.
test.each<[string, Partial<Repeat>, yes: string[], no: string[]]>([
  ['chosen days', {}, ['2026-05-04'], ['2026-05-09', '2027-01-04']],
  ['chosen days without holidays', { ignoreHoliday: true }, ['2026-05-06'], ['2026-05-04', '2026-05-09']],
  ['working days, with the Saturday that makes up', { repeatMode: 2 }, ['2026-05-09'], ['2026-05-04', '2026-05-10']],
  ['public holidays', { repeatMode: 4, scheduleRule: '' }, ['2026-02-17', '2026-10-01'], ['2026-05-09', '2026-05-10']],
  [
    'days left out',
    { excludeDate: '2026-06-01,2026-06-03~2026-06-04' },
    ['2026-06-02', '2026-06-05'],
    ['2026-06-01', '2026-06-03', '2026-06-04'],
  ],
  [
    'every winter',
    { alwaysEnable: true, startDate: '2020-11-01', endDate: '2020-02-28' },
    ['2026-12-14', '2027-02-26'],
    ['2026-10-30', '2027-03-01'],
  ],
])('runs on %s', (_name, more, yes, no) => {
  // The day is passed as the message too, so a failure names the day that went wrong.
  for (const day of yes) expect(runsOn({ ...base, ...more }, day), day).toBe(true)
  for (const day of no) expect(runsOn({ ...base, ...more }, day), day).toBe(false)
})

test('an integrated schedule commands rooms and heat pumps, each with its own commands', async () => {
  const warm = [
    { name: 'onOff', value: '1' },
    { name: 'modeSetting', value: '4' },
    { name: 'tempSetting', value: '50' },
  ]
  // Both commands stand at 18:00 but have different devices and settings, so they must stay two
  // commands.
  const list = [order('18:00', '0', 'n1005-1', 'n1005-2'), { ...order('18:00', '1', 's1005-h2'), propertyList: warm }]
  // Sends both holiday flags along with repeatMode 1; the record below must show them as false,
  // since they do not fit this way of repeating.
  const { data: made } = await ask('scheduleAdd', form('1005', list, { ignoreHoliday: true, holidaySchedule: true }))
  const { data: record } = await ask('getById', { scheduleId: made.id })
  expect(record).toMatchObject({ deviceType: 'integrated', isAll: 0, holidaySchedule: false, ignoreHoliday: false })
  // One tree for each type, in the order of the commands.
  expect(record.deviceTree.map((node: Data) => [node.deviceType, node.deviceTotal])).toEqual([
    ['indoor', 2],
    ['heatingWaterUnit', 1],
  ])
  expect(commandsOf(record.scheduleTaskDtos)).toMatchObject([
    { deviceType: 'indoor', deviceNids: ['n1005-1', 'n1005-2'], scheduleRule: '0 0 18 ? * 1,2,3,4,5,6,7' },
    { deviceType: 'heatingWaterUnit', deviceNids: ['s1005-h2'], propertyList: warm },
  ])
  // Reduces each entry to whether it was executed and how many devices it lists. Seeded schedules
  // are filtered out by id.
  const calendar = async () =>
    ((await ask('calendarPeriod', { projectId: '1005', start: '2026-12-13', end: '2026-12-15' })).data as CalendarDay[])
      .map(({ tasks }) => tasks.filter(({ scheduleId }) => scheduleId === made.id))
      .map((tasks) => tasks.map(({ executed, taskInstruct }) => [executed, taskInstruct.deviceNids.length]))
  // The 13th lies before the start and is empty. The first entry lists the two rooms and the heat
  // pump, three in all, and the later ones list none.
  expect(await calendar()).toEqual([
    [],
    [
      [false, 3],
      [false, 0],
    ],
    [
      [false, 0],
      [false, 0],
    ],
  ])
  // It is now 19:00, so both commands of the 14th are done and those of the 15th are not.
  setClock(MONDAY + 10 * HOUR)
  expect(await calendar()).toEqual([
    [],
    [
      [true, 3],
      [true, 0],
    ],
    [
      [false, 0],
      [false, 0],
    ],
  ])
  // Each command became a task of its own. The heat pump was sent as "s1005-h2" but runs under its
  // nid "n1005-h2".
  expect(runs('1005', 'Evening')).toEqual([['n1005-h2'], ['n1005-1', 'n1005-2']])
})

test('fan-coils are planned under paths of their own, and holidays need no days of the week', async () => {
  const list = [order('07:30', '0', 'n1008-c1', 'n1008-c2')]
  // An empty rule is accepted with repeatMode 4, because the days come from the holiday table.
  const holidays = form('1008', list, { endDate: '2027-01-31', repeatMode: 4, scheduleRule: '' })
  expect((await ask('qryConflictScheduleFCU', holidays)).data).toEqual([])
  const { id: scheduleId } = (await ask('scheduleAddFCU', holidays)).data
  const { data: record } = await ask('getByIdFCU', { scheduleId })
  expect(record).toMatchObject({ deviceType: 'AC_FCU', scheduleRule: '', holidaySchedule: true })
  // With no days behind it the rule shrinks to second, minute and hour.
  expect(commandsOf(record.scheduleTaskDtos)).toMatchObject([{ scheduleRule: '0 30 7' }])
  const span = { projectId: '1008', start: '2026-12-14', end: '2027-01-31' }
  const days = ((await ask('calendarPeriodFCU', span)).data as CalendarDay[]).filter(({ tasks }) =>
    tasks.some((task) => task.scheduleId === scheduleId),
  )
  // New Year's Day is the one holiday in this span; the Chinese new year of 2027 comes in
  // February.
  expect(days.map(({ day }) => day)).toEqual(['2027-01-01'])
  // The clock jumps past the run at 07:30 on 1 January, and settle then carries it out.
  setClock(Date.parse('2027-01-02T09:00+01:00'))
  settle()
  expect(runs('1008', 'Evening')).toEqual([['n1008-c1', 'n1008-c2']])
})

test('a schedule for all heat pumps that match finds them anew whenever it runs', async () => {
  // The command names no devices of its own: the query stands for whatever matches in that
  // partition.
  const query = { masterType: 'heatingUnit', projectId: '1007', status: 3, partitionCodeList: ['10070060'] }
  const all = { ...order('12:00', '0'), isQuery: true, hpControlDeviceQry: query } as ScheduleCommand
  const add = async (person?: Person) =>
    (await ask('postScheduleAdd', form('1007', [all], { name: person ? 'Mine' : 'All' }), person)).data.id
  const id = await add()
  // This planner reaches two heat pumps, and just the first of them stands in the partition at
  // this moment.
  const mine = await add(planner('1007', 'n1007-h3', 'n1007-h1'))
  const read = async () =>
    commandsOf((await ask('getHeatPumpScheduleById', { scheduleId: id })).data.scheduleTaskDTOList)
  const [before] = await read()
  expect(before!.deviceNids.length).toBeGreaterThan(2)
  expect(before!.hpControlDeviceQry).toMatchObject({ masterType: 'heatingUnit' })

  const sysPartitionList = [{ nid: 's1007-h1' }] // stood in another partition before
  // Moving the heat pump into the partition makes it match, so the schedule for all must list one
  // more without being saved again.
  await ask('associatedExistedHeatpumpArea', { sysPartitionList, newPartitionCode: '10070060' })
  const [after] = await read()
  expect(after!.deviceNids).toHaveLength(before!.deviceNids.length + 1)
  setClock(MONDAY + 4 * HOUR)
  settle()
  // At 13:00 the run at noon is over, and it used the devices found after the move, in the same
  // order as the record lists them.
  expect(runs('1007', 'All')[0]!.map((nid) => nid.replace('n', 's'))).toEqual(after!.deviceNids)
  expect(runs('1007', 'Mine')).toEqual([['n1007-h3']]) // what they reached when they planned it
  // The schedule commands h3 alone, so someone who reaches just h1 does not see it and gets 404,
  // not 403.
  expect((await ask('postScheduleDeletes', [mine], planner('1007', 'n1007-h1'))).errorCode).toBe(404)
})

test('a schedule for a partition goes on with the units that stood in it when it is deleted', async () => {
  const query = { masterType: 'heatingUnit', projectId: '1007', partitionCodeList: ['10070060'] }
  const all = { ...order('12:00', '0'), isQuery: true, hpControlDeviceQry: query } as ScheduleCommand
  const { id: scheduleId } = (await ask('postScheduleAdd', form('1007', [all], { name: 'All' }))).data
  const read = async () =>
    commandsOf((await ask('getHeatPumpScheduleById', { scheduleId })).data.scheduleTaskDTOList)[0]!
  // Read before the partition goes, to compare with what the schedule lists and commands
  // afterwards.
  const { deviceNids } = await read()
  expect(deviceNids.length).toBeGreaterThan(2)
  // From here on the query names a partition that is gone; the listed devices and the run at noon
  // must still be the earlier ones.
  await ask('deleteHeatpumpArea', { partitionId: 10070060 })
  expect(await read()).toMatchObject({ deviceNids })
  setClock(MONDAY + 4 * HOUR)
  settle()
  expect(runs('1007', 'All')).toEqual([deviceNids.map((nid) => nid.replace('s', 'n'))])
})

// The same steps run for a room unit and for a fan-coil, whose calls have names of their own.
test.each([
  ['1001', 'n1001-2', 'deviceControl', 'scheduleAdd'],
  ['1008', 'n1008-c1', 'deviceControlFCU', 'scheduleAddFCU'],
] as const)(
  'in project %s a scheduled command goes as far as locks let it, and the log names them',
  async (projectId, nid, tell, add) => {
    const items = (settings: Record<string, string>) =>
      Object.entries(settings).map(([name, value]) => ({ name, value }))
    const heat = { onOff: '1', runMode: '3', tempSetting: '23' }
    // Each round first sets the locks and switches the unit off, so that a successful start is
    // visible. The clock goes from 9:00 to 9:30, the schedule is added, and then it moves ten
    // seconds past 10:00. Later rounds begin where the last one ended, so the run times must rise
    // by an hour.
    const after = async (locks: Record<string, string>, runTime: string) => {
      const controls = items({ lockOn: '0', lockOff: '0', lockMode: '0', onOff: '0', ...locks })
      expect((await ask(tell, { nid, projectId, controls })).success).toBe(true)
      setClock(now() + HOUR / 2)
      settle()
      const command = { ...order(runTime, '1', nid), propertyList: items(heat) }
      await ask(add, form(projectId, [command], { name: runTime }))
      setClock(now() + HOUR / 2 + 10_000)
      settle()
      const { onOff, runMode, tempSetting } = unitOf(projectId, nid).settings
      // The run time doubles as the name of the schedule, which is how its task is found again.
      const [step] = tasksOf(projectId).find(({ of }) => of === runTime)!.steps
      return [onOff, runMode, tempSetting, step!.outcome, step!.reason?.words[0]]
    }
    // A limit does not make the command fail: 23 is lowered to 20 and the step succeeds, with the
    // reason noted.
    expect(await after({ isLockHeatingTempUpper: '1', lockHeatingTempUpperLimit: '20' }, '10:00')).toEqual([
      '1',
      '3',
      '20',
      'SUCCESS',
      'The highest heating temperature is locked at 20℃',
    ])
    // The locked mode stays at 2 although 3 was asked for, while power and temperature go through.
    expect(await after({ isLockHeatingTempUpper: '0', lockMode: '1' }, '11:00')).toEqual([
      '1',
      '2',
      '23',
      'SUCCESS',
      'Run mode is locked at Cool',
    ])
    // With the power locked at off nothing is applied: mode 2 and temperature 23 are left from the
    // round before, although mode 3 was asked for.
    expect(await after({ lockOff: '1' }, '12:00')).toMatchObject(['0', '2', '23', 'FAIL', 'Power is locked at Off'])
  },
)

test('an update keeps the commands that were sent with their ids, and a refused one changes nothing', async () => {
  const { data: made } = await ask(
    'scheduleAdd',
    form('1001', [order('10:00', '1', 'n1001-1'), order('12:00', '0', 'n1001-1')], { forgetSmartSchId: 7 }),
  )
  const read = async () => commandsOf((await ask('getById', { scheduleId: made.id })).data.scheduleTaskDtos)
  const [first, second] = await read()
  await ask('enableScheduleTask', { enable: false, scheduleTaskId: second!.id })
  // The first command is replaced by one without an id, while the second goes back with the id and
  // the status it was read with.
  const changed = form('1001', [order('11:00', '1', 'n1001-2'), { ...second!, status: 'DISABLE' }], { id: made.id })
  expect((await ask('scheduleUpdate', changed)).success).toBe(true)
  // Within this test the name stands for the commands just read and hides the clock function
  // imported above.
  const now = await read()
  expect(now).toMatchObject([
    { runTime: '11:00', status: 'ENABLE' },
    { id: second!.id, status: 'DISABLE' },
  ])
  // A command sent without an id gets a new one and does not take over that of the command it
  // replaces.
  expect(now[0]!.id).not.toBe(first!.id)

  // Switches the same unit on and off in the same minute, which has to be refused.
  const twice = [...changed.taskInstructList, order('11:00', '0', 'n1001-2')]
  // Each entry spoils one thing in a valid form: no commands, a doubled time, a unit of another
  // project, an hour that does not exist, a number as the value, no days of the week, and an end
  // before the start.
  for (const [wrong, errorCode] of [
    [{ taskInstructList: [] }, 400],
    [{ taskInstructList: twice }, 400],
    [{ taskInstructList: [order('11:00', '1', 'n1002-1')] }, 404],
    [{ taskInstructList: [order('24:00', '1', 'n1001-1')] }, 400],
    [{ taskInstructList: [{ ...order('11:00', '1', 'n1001-1'), propertyList: [{ name: 'onOff', value: 7 }] }] }, 400],
    [{ scheduleRule: '' }, 400],
    [{ endDate: '2026-12-01' }, 400],
  ] as const)
    expect((await ask('scheduleUpdate', { ...changed, ...wrong })).errorCode, JSON.stringify(wrong)).toBe(errorCode)
  // Compares the whole list after the refusals, so a half-applied update would show.
  expect(await read()).toEqual(now)

  const span = { projectId: '1001', start: '2026-12-14', end: '2026-12-14' }
  // The update did not send forgetSmartSchId, yet the schedule is still found among the
  // intelligent ones, so the mark outlives an update.
  const smart = (await ask('calendarPeriod', { ...span, isIntelligence: 'true' })).data[0].tasks as Data[]
  expect(new Set(smart.map(({ scheduleName }) => scheduleName))).toEqual(new Set(['Evening']))
})

test('two schedules conflict where they command a device in the same minute of a day to come', async () => {
  const list = [order('18:00', '0', 's1007-h1', 's1007-h3')]
  const { data: made } = await ask('postScheduleAdd', form('1007', list))
  // The draft shares just h3 with the stored schedule, so one conflict is expected, not one for
  // each device.
  const check = async (more: Partial<ScheduleForm>, devices = ['s1007-h3', 's1007-h5']) =>
    (await ask('postHPQryConflictSchedule', form('1007', [order('18:00', '1', ...devices)], more))).data as Data[]
  const conflict = { nid: 's1007-h3', runTime: '18:00', hpScheduleDTO: { id: made.id, editable: true } }
  expect(await check({})).toMatchObject([conflict])
  // Always enabled, the draft repeats its period each year, so dates in 2020 still meet the stored
  // schedule in December 2026.
  expect(await check({ startDate: '2020-01-01', endDate: '2020-12-31', alwaysEnable: true })).toHaveLength(1)
  expect(await check({ id: made.id })).toEqual([])
  expect(await check({ startDate: '2027-01-01', endDate: '2027-12-31' })).toEqual([])
  // No public holiday falls between 14 and 31 December, so the two never meet. The check answers
  // with an empty list and does not refuse such a draft.
  expect(await check({ repeatMode: 4 })).toEqual([])
  expect(await check({}, ['s1007-h5'])).toEqual([])
  setClock(MONDAY + 10 * HOUR)
  // At 19:00 they still meet from tomorrow on, but the other schedule has run once and is
  // therefore no longer editable here.
  expect(await check({})).toMatchObject([{ hpScheduleDTO: { editable: false } }])
  expect(await check({ endDate: '2026-12-14' }), 'on the only day they share it is over').toEqual([])
  await ask('postSchduleEnableSchedule', { enable: false, scheduleId: made.id })
  // A schedule that is switched off takes no part in conflicts.
  expect(await check({})).toEqual([])
})

test('a schedule without a day to run on is refused, or stands on the first of its period', async () => {
  const add = (more: Partial<ScheduleForm>) =>
    ask('scheduleAdd', form('1001', [order('18:00', '0', 'n1001-1')], { ...more, name: 'Never' }))
  // 1 January 2027 is a Friday and a public holiday, so neither working days nor Mondays find a
  // day in this period.
  const friday = { startDate: '2027-01-01', endDate: '2027-01-01' }
  expect((await add({ ...friday, repeatMode: 2 })).errorCode, 'a holiday').toBe(400)
  expect((await add({ ...friday, scheduleRule: '0 0 0 ? * 1' })).errorCode, 'no Monday').toBe(400)
  // Leaving out the whole period by hand is allowed, unlike a period that has no fitting day from
  // the start.
  expect((await add({ endDate: '2026-12-15', excludeDate: '2026-12-14~2026-12-15' })).success).toBe(true)
  const { data } = await ask('calendarPeriod', { projectId: '1001', start: '2026-12-14', end: '2026-12-15' })
  // The first day shows the schedule once with an empty range, so that it can still be opened; the
  // second day does not show it.
  expect(
    (data as CalendarDay[]).map(({ tasks }) =>
      tasks.flatMap(({ scheduleName, dateRange }) => (scheduleName === 'Never' ? [dateRange] : [])),
    ),
  ).toEqual([[[]], []])
})

test('heat pump schedules are filtered as they are shown, and by the day on which they run', async () => {
  const page = async (more = {}) => {
    // Empty text and null stand for filters that nobody has set.
    const all = { scheduleType: '', status: '', deviceType: '', alwaysEnable: '', startTime: null, endTime: null }
    return askedAll('postSchedulePage', { projectId: '1007', ...all, ...more }, 'theo')
  }
  const list = [order('10:00', '0', 's1007-h1')]
  await ask('postScheduleAdd', form('1007', list, { name: 'Today', endDate: '2026-12-14', scheduleType: 'SPECIAL' }))
  const names = async (more = {}) => (await page(more)).map(({ name }) => name)
  expect(await names()).toEqual(['Today', 'Hot water for weekends', 'Heating by day'])
  // Here alwaysEnable is false and must filter, unlike the empty text above.
  expect(await names({ scheduleType: 'SPECIAL', alwaysEnable: false, deviceType: 'heatingUnit' })).toEqual(['Today'])
  // Times behind the dates are cut off, so a whole day is asked for as a span of one day.
  const day = (text: string) => names({ startTime: `${text} 00:00:00`, endTime: `${text} 23:59:59` })
  // The 15th is a Tuesday after the end of "Today"; the 19th is a Saturday, which brings in the
  // weekend schedule.
  expect(await day('2026-12-15')).toEqual(['Heating by day'])
  expect(await day('2026-12-19')).toEqual(['Hot water for weekends', 'Heating by day'])
  // A day later "Today" is past its end. It is still switched on, but it is shown as ineffective,
  // so the filter for enabled ones leaves it out.
  setClock(MONDAY + 24 * HOUR)
  expect(await names({ status: 'ENABLE' })).toEqual(['Hot water for weekends', 'Heating by day'])
  expect((await page())[0]).toMatchObject({ name: 'Today', status: 'INEFFECTIVE' })
})

test('who does not reach all devices of a schedule is told so before they try to change it', async () => {
  const { data: made } = await ask('postScheduleAdd', form('1007', [order('18:00', '0', 's1007-h1', 's1007-h3')]))
  const span = { projectId: '1007', start: '2026-12-14', end: '2026-12-14' }
  // The second caller reaches one of the two heat pumps: enough to see the schedule, not enough to
  // change it.
  for (const [who, editable] of [
    ['theo', true],
    [planner('1007', 'n1007-h1'), false],
  ] as const) {
    expect((await ask('getById', { scheduleId: made.id }, who)).data).toMatchObject({ editable })
    const [{ tasks }] = (await ask('calendarPeriod', span, who)).data
    expect(tasks.find((task: Data) => task.scheduleId === made.id)).toMatchObject({ editable })
    // Switching on what is already on changes nothing for the next caller, yet it goes through the
    // same check of rights.
    const answer = await ask('enableSchedule', { enable: true, scheduleId: made.id }, who)
    expect(answer.success).toBe(editable)
  }
})

test('a schedule of a controller in the building can be copied, not changed', async () => {
  // The seeded project has a schedule of origin 4, which the summary of the week must include.
  const { data } = await ask('calendarPeriodCollect', { projectId: '1002', start: '2026-12-14', end: '2026-12-20' })
  const { scheduleId } = (data as Data[]).find(({ origin }) => origin === 4)
  for (const [name, record] of [
    ['calendarDelete', [scheduleId]],
    ['enableSchedule', { enable: false, scheduleId }],
  ] as const)
    expect((await ask(name, record)).success, name).toBe(false)
  const { data: record } = await ask('getById', { scheduleId })
  // The form overrides the name, the period and the commands of the record, and the undefined id
  // makes it a new schedule. The origin is still sent as 4.
  const copy = { ...record, ...form('1002', commandsOf(record.scheduleTaskDtos)), id: undefined }
  const { id } = (await ask('scheduleAdd', copy)).data
  // Deleting works, which shows that the copy did not take over the origin of the controller.
  expect((await ask('calendarDelete', [id])).success).toBe(true)
})
