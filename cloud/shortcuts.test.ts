/*
 * Tests how the local cloud answers calls about shortcuts, the helper of a project, and the guides
 * and messages of a person, asked as several named people. Each test begins at a set time with a
 * fresh call of `seed`. `ask` gives the whole answer, with `success` and `errorCode` for the
 * refusals, and `data` only its content. Where a shortcut is run, the clock is moved ten seconds
 * on before the units or the log are read.
 */
import { beforeEach, expect, test } from 'vitest'
import type { EndpointName } from '../src/api/endpoints'
import { asked, askedAll, person, type Data } from './asked'
import { now, setClock } from './core/clock'
import { membershipOf } from './people'
import { seed } from './seed'

const projectId = '1001'
const projectCode = 'P1001'

beforeEach(() => {
  // The offset in the text fixes the moment, whatever time zone the machine has.
  setClock(Date.parse('2026-12-14T09:00+01:00'))
  seed()
})

/**
 * An undefined `who`, as `data` and `names` may pass it on, becomes marta here, since a default
 * also steps in for undefined.
 */
const ask = (name: EndpointName, record: unknown, who = 'marta') => asked(name, record, who)
const data = async (name: EndpointName, record: unknown, who?: string) => (await ask(name, record, who)).data
const names = async (who?: string) =>
  (await data('postQuickControlList', { projectId }, who)).map(({ name }: Data) => name)
const unit = (nid: string) => data('getDeviceByNid', { nid })

/**
 * `name` has to stand before `value`: the first test compares `context` with the JSON text of this
 * list.
 */
const on = [
  { name: 'onOff', value: '1' },
  { name: 'runMode', value: '3' },
]
const form = {
  projectId,
  name: 'Morning',
  icon: 'icon-制热',
  onOff: 'ON',
  summary: 'ON | Heat',
  deviceNids: ['n1001-1', 'n1001-2'],
  propertyList: on,
}

/** Somebody whose role reaches two units of the tower. */
function colleague() {
  const membership = membershipOf(person('jonas'))!
  // Of the two units in `form`, jonas reaches only n1001-1.
  const units = new Set(['n1001-1', 'n1001-3'])
  membership.places = [{ id: 'p', siteId: projectId, roleId: 't1-3', on: true, outdoor: false, units }]
}

test('a shortcut is saved, changed in part, run and told in the log', async () => {
  const { id } = await data('postQuickControlAdd', form)
  // Only the remark is sent. The next check shows that name, icon, units and commands were kept.
  await ask('postQuickControlUpdate', { id, remark: 'from 6 to 8' })
  expect(await data('postQuickControlGetById', { quickControlId: id })).toMatchObject({
    ...{ name: 'Morning', icon: 'icon-制热', remark: 'from 6 to 8', summary: 'ON | Heat', isAll: 0, origin: 0 },
    deviceNids: form.deviceNids,
    deviceSns: ['P1001-00001', 'P1001-00002'],
    context: JSON.stringify(on),
    deviceTree: [{ name: 'Tower A', deviceTotal: 2, children: [{ name: 'Floor 1' }] }],
  })
  // The id goes as a text here and as a number elsewhere, and both have to find the shortcut.
  await ask('postQuickControlAction', { quickControlId: String(id) })
  setClock(now() + 10_000)
  expect((await unit('n1001-1')).runMode.value).toBe('3')
  const day = { startTime: '2026-12-14', endTime: '2026-12-14', status: '' }
  const [run] = await data('getPageScheduleTask', { projectId, type: 2, ...day })
  expect(run).toMatchObject({ status: 3, quickControl: { name: 'Morning' } })
})

test('fresh-air units follow their own mode, and the others theirs', async () => {
  const units = await askedAll('getDeviceList', { projectId, deviceType: ['indoor'], status: '3' }, 'marta')
  // `first(true)` finds the first unit of indoor type 13, `first(false)` the first of another
  // type.
  const first = (fresh: boolean) => units.find((one: Data) => (one.indoorType === '13') === fresh).nid
  const chosen = [first(true), first(false)]
  // Both units are sent all three commands. Each must take the mode of its own kind, so one ends
  // at 1 and the other at 3.
  const propertyList = [...on, { name: 'hrv_runMode', value: '1' }]
  const { id } = await data('postQuickControlAdd', { ...form, deviceNids: chosen, propertyList })
  await ask('postQuickControlAction', { quickControlId: id })
  setClock(now() + 10_000)
  expect([(await unit(chosen[0])).runMode.value, (await unit(chosen[1])).runMode.value]).toEqual(['1', '3'])
})

// The ids come in the order of the list: all on, all off, lunch break. The first row puts the one
// that may be deleted before the built-in one, so a deletion that checked while it went along
// would already have lost it. The long name has only 11 characters against a limit of 20, so
// `countNameLength` has to count such characters as more than one. In the last row the first id
// leads to project 1001, where the id that begins with 1002 is not found.
test.each<[string, EndpointName, (ids: number[]) => unknown]>([
  ['a built-in one is deleted beside another', 'postQuickControlDelete', ([all, , lunch]) => [lunch, all]],
  ['a built-in one is renamed', 'postQuickControlUpdate', ([id]) => ({ id, name: 'Everything' })],
  ['a built-in one switches the other way', 'postQuickControlUpdate', ([, id]) => ({ id, propertyList: on })],
  ['a name is taken', 'postQuickControlAdd', () => ({ ...form, name: 'Weekend' })],
  ['a name is too long', 'postQuickControlAdd', () => ({ ...form, name: '早晨制热早晨制热早晨热' })],
  ['a unit is foreign', 'postQuickControlAdd', () => ({ ...form, deviceNids: ['n1001-1', 'n1002-1'] })],
  [
    'a command is unknown',
    'postQuickControlUpdate',
    ([, , id]) => ({ id, name: 'New', propertyList: [{ name: 'explode', value: '1' }] }),
  ],
  ['the project is another one', 'postQuickControlSetOnOff', ([, , id]) => ({ id, projectId: '1002', onOff: 'OFF' })],
  ['an order names a foreign one', 'postQuickControlSort', ([all, off]) => [off, all, 1_002_000_001]],
])('nothing changes when %s', async (_case, name, record) => {
  const before = await data('postQuickControlList', { projectId })
  expect((await ask(name, record(before.map(({ id }: Data) => id)))).success).toBe(false)
  // Compares the whole list with its order, so half a change would show as well.
  expect(await data('postQuickControlList', { projectId })).toEqual(before)
})

test('an order is kept, and what it does not name stays in its place', async () => {
  const { id } = await data('postQuickControlAdd', form)
  // Weekend is left out because the shortcut itself is switched off. 设备全关 is there: it turns units
  // off, but its own `onOff` is ON.
  const shown = await data('postQuickControlList', { projectId, onOff: 'ON' })
  expect(shown.map(({ name }: Data) => name)).toEqual(['设备全开', '设备全关', 'Lunch break', 'Morning'])
  // Weekend is not named and holds the fourth of five places. The four named ones fill places 1,
  // 2, 3 and 5 in the order sent.
  await ask('postQuickControlSort', [id, ...shown.slice(0, 3).map((one: Data) => one.id)])
  expect(await names()).toEqual(['Morning', '设备全开', '设备全关', 'Weekend', 'Lunch break'])
  await ask('postQuickControlDelete', [id])
  expect(await names()).toEqual(['设备全开', '设备全关', 'Weekend', 'Lunch break'])
  // The number of a deleted shortcut is not given again, so an old id cannot lead to a new
  // shortcut.
  expect((await data('postQuickControlAdd', form)).id).not.toBe(id)
})

test('who reaches some units runs shortcuts on these alone, and changes only their own', async () => {
  const { id: foreign } = await data('postQuickControlAdd', { ...form, deviceNids: ['n1001-2'] })
  colleague()
  const [, allOff, lunch] = await data('postQuickControlList', { projectId }, 'jonas')
  expect(await names('jonas')).not.toContain('Morning')
  expect(allOff.deviceNids).toEqual(['n1001-1', 'n1001-3'])
  // The first of these is refused, as jonas reaches none of its units. Only the second leaves a
  // run in the log.
  for (const quickControlId of [foreign, allOff.id]) await ask('postQuickControlAction', { quickControlId }, 'jonas')
  setClock(now() + 10_000)
  const off = { projectId, type: 2, startTime: '2026-12-14', endTime: '2026-12-14', status: '' }
  const runs = await data('getPageScheduleTask', off)
  expect(runs).toHaveLength(1)
  // The built-in shortcut is for all units, yet his run went to the two that he reaches.
  expect((await data('getActionTaskDetail', { taskId: runs[0].id })).deviceNum).toBe(2)

  // He sees the lunch break because it commands a unit of his, but it commands others too, and
  // that forbids the change.
  expect((await ask('postQuickControlUpdate', { id: lunch.id, name: 'Mine' }, 'jonas')).errorCode).toBe(403)
  const own = { ...form, name: 'Mine', deviceNids: ['n1001-3'] }
  const { id } = await data('postQuickControlAdd', own, 'jonas')
  expect((await ask('postQuickControlDelete', [id], 'jonas')).success).toBe(true)
  // The name is free again after the deletion above, so the refusal comes from the lock command.
  const locks = [{ name: 'lockMode', value: '1' }]
  expect((await ask('postQuickControlAdd', { ...own, propertyList: locks }, 'jonas')).errorCode).toBe(403)
})

test('the helper of a project has one to ten contacts, and is offered once a month while it is off', async () => {
  const status = (who?: string) => data('queryStatus', { projectCode }, who)
  expect(await status()).toEqual({ status: 1, isStarted: true, needRemind: false })
  await ask('modifyStatus', { projectCode, status: '0' })
  expect(await status()).toMatchObject({ status: 0, needRemind: true })
  await ask('setRemindStatus', { projectCode, needRemind: '0' })
  const others = [await status('ines'), await status('jonas')] // who does not manage the project is not asked
  expect([(await status()).needRemind, ...others.map(({ needRemind }) => needRemind)]).toEqual([false, true, false])
  // In a new month the answer from December no longer counts.
  setClock(Date.parse('2027-01-02T09:00+01:00'))
  expect((await status()).needRemind).toBe(true)

  const [{ id }] = await data('getAllMemberList', { projectCode })
  // The only contact cannot be deleted.
  expect((await ask('deleteMember', { id })).success).toBe(false)
  const more = Array.from({ length: 9 }, () => ({ projectCode, tellName: 'Ada', tellPhone: '13912345678' }))
  // One contact and ten more would make eleven.
  expect((await ask('addMember', [...more, more[0]])).success).toBe(false)
  expect((await ask('addMember', [{ ...more[0], tellPhone: '12912345678' }])).success).toBe(false)
  // Refused lists have added nobody, not even the nine that would have fitted.
  expect(await data('getAllMemberList', { projectCode })).toHaveLength(1)
  // 1 + 9 = 10 is just allowed, and with others there the first contact can go.
  await ask('addMember', more)
  await ask('deleteMember', { id })
  expect(await data('getAllMemberList', { projectCode })).toHaveLength(9)

  const empty = { projectCode: 'P1004' }
  expect(await data('queryStatus', empty)).toMatchObject({ status: 0, isStarted: false })
  expect((await ask('modifyStatus', { ...empty, status: 1 })).success).toBe(false)
  // An outsider hears 404 and not 403, as if there were no such project.
  expect((await ask('getAllMemberList', { projectCode }, 'pavel')).errorCode).toBe(404)
})

test('guides and messages are remembered for each person', async () => {
  const guide = { guidanceCode: 'another' }
  await ask('getQuickControlAddGuidance', guide)
  // What marta has seen does not count as seen for jonas.
  expect([await data('hasGuidance', guide), await data('hasGuidance', guide, 'jonas')]).toEqual([true, false])
  const plant = { projectCode: 'P1009' }
  const notifyType = 'CHILLER_WARNING_INFO_NOTIFY'
  await ask('updateSwitchStatus', { ...plant, notifyType, notifyStatus: true }, 'hanna')
  const wished = async (who: string) => (await data('querySwitchStatus', plant, who)).isOpenWarningInfoSwitch
  expect([await wished('hanna'), await wished('jule')]).toEqual([true, false])
})
