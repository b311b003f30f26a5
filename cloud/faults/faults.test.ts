/*
 * Checks faults, repair orders, messages and notices through the public calls, on a seeded world
 * whose clock starts on a Monday at nine. Most tests read a state, change it with one call and
 * look at the effect through a different one, so that counts, lists and details have to agree.
 * Time passes only when a test sets the clock, and what is due by then is seen at the next call.
 * Several tests ask as a second person, to show that marks and rights belong to the one who asks.
 */
import { beforeEach, expect, test } from 'vitest'
import type { FaultRecord, HeatPumpFault, SystemMessage } from '../../src/api/calls/faults'
import type { EndpointName } from '../../src/api/endpoints'
import { asked, askedAll } from '../asked'
import { setClock } from '../core/clock'
import { findPerson } from '../people'
import { seed } from '../seed'

const MONDAY = Date.parse('2026-12-14T09:00+01:00')
const HOUR = 3_600_000
const DAY = 24 * HOUR
const hotel = { projectId: '1005' } // indoor units and heat pumps
const pumps = { projectCode: 'P1007' }

// The clock is set back before each seeding, since several tests leave it hours, days or weeks
// ahead.
beforeEach(() => {
  setClock(MONDAY, 0)
  seed()
})

/**
 * Asks as the same person unless a test names another, which is how rights are compared below.
 */
const ask = (name: EndpointName, record: unknown, who = 'theo') => asked(name, record, who)
const order = { name: 'T', phone: '0571-8888', address: 'Pier 1' }

test('in a project of two kinds each chip counts, lists and reports its own faults', async () => {
  const { data: counts } = await ask('countByCate', hotel)
  expect(counts.total).toBe(counts.indoorCount + counts.outdoorCount + counts.commercialHeatPumpCount)
  // Each chip is the filter as the app sends it, paired with the count it has to show. An empty
  // `devType` is no filter and stands for the total.
  for (const [chip, many] of [
    [{ devType: 'indoor', deviceType: 'vrf' }, counts.indoorCount],
    [{ devType: 'outdoor', deviceType: 'vrf' }, counts.outdoorCount],
    [{ deviceType: 'commercialHeatPump' }, counts.commercialHeatPumpCount],
    [{ devType: '' }, counts.total],
  ] as const) {
    // The page and the full list are separate calls, so both are held against the same count.
    expect((await ask('getCurrentFaultPage', { ...hotel, ...chip })).totalCount, JSON.stringify(chip)).toBe(many)
    expect((await ask('allFault', { ...hotel, ...chip })).data, JSON.stringify(chip)).toHaveLength(many)
  }
  // Without a heat pump fault the order below would have nothing in it, and the sums would agree
  // for no reason.
  expect(counts.commercialHeatPumpCount).toBeGreaterThan(0)
  const { data: found } = await ask('allFault', { ...hotel, deviceType: 'commercialHeatPump' })
  // Some faults may be reported already, so the test compares the growth and not the count itself.
  const { data: before } = await ask('postOrderCountByCate', hotel)
  await ask('afterServiceOrder', { ...hotel, ...order, faultIds: found.map(({ faultId }: FaultRecord) => faultId) })
  const { data: after } = await ask('postOrderCountByCate', hotel)
  expect(after.commercialHeatPumpCount).toBe(before.commercialHeatPumpCount + found.length)
  // Reporting heat pumps must not move the count of the indoor units in the same project.
  expect(after.indoorCount).toBe(before.indoorCount)
  expect((await ask('allFault', { ...hotel, deviceType: 'commercialHeatPump' })).data).toHaveLength(0)
})

test('the outdoor unit of a floor belongs to who was given it with the floor', async () => {
  const tower = { projectId: '1001' }
  const bruno = { roleIdList: ['t1-2'], deviceNidList: ['n1001-101'], userId: findPerson('bruno@velacor.example')!.id }
  // The value is both the right that is given and the number of faults expected. It runs from 0 to
  // 1 in one world, so the second grant has to take the place of the first.
  for (const containOutdoor of [0, 1]) {
    // Rights are given by one person and then used by another; the one who gives them is not the
    // one who is tested.
    await ask('postAuthoritySaveRoleUserAndUserDevice', { ...tower, ...bruno, containOutdoor }, 'marta')
    expect((await ask('countByCate', tower, 'bruno')).data).toMatchObject({ outdoorCount: containOutdoor })
    const { data: found } = await ask('allFault', { ...tower, devType: 'outdoor', deviceType: 'vrf' }, 'bruno')
    expect(found).toHaveLength(containOutdoor)
  }
})

test('a technician comes on the day that was chosen last; an order that was taken up is not replaced', async () => {
  const [{ faultId }] = (await ask('getFaultUnread', hotel)).data as [FaultRecord]
  const sent = { ...hotel, ...order, faultIds: [faultId], serviceTime: ['Fri'] }
  // The refused order comes before the count is taken, so it could not hide in `before`.
  expect((await ask('afterServiceOrder', { ...sent, phone: '-' })).success).toBe(false)
  const reported = async () => (await ask('postOrderCountByCate', hotel)).data.total as number
  const before = await reported()
  // Two orders for one fault, first for Tuesday, then for Friday. The count grows by 1 only, so
  // the second took the place of the first.
  expect((await ask('afterServiceOrder', { ...sent, serviceTime: ['Tue'] })).success).toBe(true)
  expect((await ask('afterServiceOrder', sent)).success).toBe(true)
  expect(await reported()).toBe(before + 1)
  // An hour later the order has been taken up, and from then on the same request is refused.
  setClock(MONDAY + HOUR)
  expect((await ask('afterServiceOrder', sent)).success).toBe(false)
  // Days and hours are counted from Monday at nine, not from the last call: `told(4, 1)` is Friday
  // at ten.
  const told = async (days: number, hours: number) => {
    setClock(MONDAY + days * DAY + hours * HOUR)
    return (await ask('getByFaultId', { ...hotel, faultId })).data.serviceStatus as string
  }
  // Thursday at 17:00 the order is merely taken, on Friday at ten the technician is on the way, at
  // noon it is done. Had Tuesday been kept, Thursday would not show this first stage.
  expect(await told(3, 8)).toMatch(/has taken/)
  expect(await told(4, 1)).toMatch(/on the way/)
  expect(await told(4, 3)).toMatch(/done/)
})

test('a unit runs on for three days, and for three more when it is told to', async () => {
  const hall = { projectId: '1003' }
  await ask('getFaultList', hall)
  setClock(MONDAY + 3 * DAY)
  // Keeps only faults that carry a `backup`, whether it still runs or has stopped.
  const backups = async () =>
    ((await ask('getFaultList', hall)).data as FaultRecord[]).flatMap(({ backup }) => (backup ? [backup] : []))
  // After three days at least one unit has used up its time. It keeps its backup entry with a
  // status of 0, but without hours left.
  const stopped = (await backups()).find(({ backupRunStatus }) => !backupRunStatus)!
  expect(stopped.backupRunLeftTime).toBeUndefined()
  expect((await ask('backupOn', { nid: stopped.nid })).success).toBe(true)
  // Three more days are 72 hours. The fault list gives them as a number, the details of the unit
  // as text.
  expect((await backups()).find(({ nid }) => nid === stopped.nid)).toMatchObject({ backupRunLeftTime: 72 })
  expect((await ask('getDeviceByNid', { nid: stopped.nid })).data.backupLeftTime).toBe('72')
  expect((await ask('backupOn', { nid: 'n1003-1' })).success).toBe(false)
})

/**
 * The type is required: the test below sees the same call refused without it.
 */
const inbox = { type: 'device_advent_tips' }

test('messages follow from the calendar, and each system has its own', async () => {
  // Noon on the first day of a new year, so that the report of a finished month is due.
  setClock(Date.parse('2027-01-01T12:00+01:00'))
  const messages = (sysType?: string): Promise<SystemMessage[]> =>
    askedAll('getSystemFaultPage', { ...hotel, ...inbox, sysType }, 'theo')
  const all = await messages()
  const reports = all.filter(({ type }) => type === 'notify_monthReport')
  // Comparing with a set of just `true` fails both for a report without a link and for no reports
  // at all.
  expect(new Set(reports.map(({ contentUrl }) => !!contentUrl))).toEqual(new Set([true])) // none that cannot be read
  expect(all.map(({ type }) => type)).toContain('schedule_tips')
  const [vrf, heatPump] = [await messages('vrf'), await messages('commercialHeatPump')]
  // The product is above zero only if both systems have messages, so neither count below can be an
  // empty match.
  expect(vrf.length * heatPump.length).toBeGreaterThan(0)
  expect((await ask('countBySysType', hotel)).data).toEqual({
    total: all.length,
    vrfCount: vrf.length,
    commercialHeatPumpCount: heatPump.length,
  })
  expect((await ask('getSystemFaultPage', hotel)).success).toBe(false)
  // The new status has to bring a message of a type of its own, so the inbox is read again after
  // the change.
  expect((await ask('modifyStatus', { projectCode: 'P1005', status: '0' })).success).toBe(true)
  expect((await messages()).map(({ type }) => type)).toContain('notify_after_sale_helper')
})

test('everybody reads and deletes messages for themselves', async () => {
  const tower = { projectId: '1001' }
  const messages = (who = 'theo'): Promise<SystemMessage[]> =>
    askedAll('getSystemFaultPage', { ...tower, ...inbox }, who)
  const all = await messages()
  // The message has to be unread at first, or marking it would show nothing.
  const { id } = all.find(({ isRead }) => !isRead)!
  // Fetches the list anew on each call, because the mark in `all` would stay as it was.
  const isRead = async (who?: string) => (await messages(who)).find((one) => one.id === id)!.isRead
  // The request names somebody else's `userId`, yet the mark must land on the one who sends it.
  await ask('readSystemFault', { msgId: id, userId: findPerson('marta@velacor.example')!.id })
  expect([await isRead(), await isRead('marta')]).toEqual([true, false])
  // One unknown id spoils the whole request: the message that does exist must still be there
  // afterwards.
  expect((await ask('deleteSystemFault', { ids: [id, 'm-1001-none'] })).success).toBe(false)
  expect(await messages()).toHaveLength(all.length)
  // The path for fan-coils deletes from the same inbox. The sender then has one message fewer, and
  // the other person still has them all.
  await ask('deleteSystemFaultFCU', { ids: [id] })
  expect([await messages(), await messages('marta')].map(({ length }) => length)).toEqual([all.length - 1, all.length])
  expect((await ask('getSystemFaultDetail', { id })).errorCode).toBe(404)
})

test('heat pumps: levels, days and both tabs agree', async () => {
  const page = (more: object): Promise<HeatPumpFault[]> =>
    askedAll('getHeatpumpFaultPage', { projectId: '1007', faultLevel: '', ...more }, 'theo')
  const now = await page({ status: 1 })
  const { data: totals } = await ask('heatPumpFault_statistics', pumps)
  // The levels 1, 2 and 3 are compared in this order with serious, general and slight.
  expect([totals.seriousTotal, totals.generalTotal, totals.slightTotal]).toEqual(
    [1, 2, 3].map((level) => now.filter(({ faultLevel }) => faultLevel === level).length),
  )
  const past = await page({ status: 0 })
  expect(past.every(({ status }) => status === 0)).toBe(true)
  // `every` above would hold for an empty list too; this line also proves that there are past
  // faults, which `past[0]` relies on.
  expect(past.some(({ isMaintain }) => isMaintain)).toBe(true)
  // The first ten characters of the time are its date. The same day as start and end must give
  // that whole day, so both ends are included.
  const day = past[0]!.faultReportTime.slice(0, 10)
  const ofDay = past.filter(({ faultReportTime }) => faultReportTime.startsWith(day))
  expect(await page({ status: 0, startTime: day, endTime: day })).toEqual(ofDay)
  const own = await askedAll('getHeatpumpDefaultList', { deviceNid: now[0]!.nid }, 'theo')
  // The list of one unit holds both tabs, present faults before past ones, each in the order of
  // its page; `toEqual` checks the order as well.
  expect(own).toEqual([...now, ...past].filter(({ nid }) => nid === now[0]!.nid))
})

test('somebody is told of a fault once in the time that they chose, until it is reported', async () => {
  const told = async (who?: string) =>
    ((await ask('getAppFaultNotify', pumps, who)).data as HeatPumpFault[]).map(({ nid }) => nid)
  const first = await told()
  expect(first.length).toBeGreaterThan(0)
  // Asking is what counts as being told, so the same question right afterwards finds nothing.
  expect(await told()).toEqual([])
  const { data: settings } = await ask('getFaultNotifyDetail', pumps)
  // A frequency of 60 is accepted for each level, and 59 is refused. With 60 set, moving the clock
  // by an hour makes the first faults due again.
  for (const level of settings.faultList) await ask('postEditNotifyFreq', { ...level, status: true, notifyFreq: 60 })
  expect((await ask('postEditNotifyFreq', { ...settings.faultList[0], notifyFreq: 59 })).success).toBe(false)
  setClock(MONDAY + HOUR)
  const again = await told()
  // Others may have become due in the meantime, so the first ones only have to be among them.
  expect(again).toEqual(expect.arrayContaining(first))
  await ask('heatPumpRepair_creatRepairOrder', { projectId: '1007', ...order, nids: again, serviceTime: [5] })
  // Another hour makes the same units due once more; that they stay out is then the effect of the
  // order, not of the waiting time.
  setClock(MONDAY + 2 * HOUR)
  expect((await told()).filter((nid) => again.includes(nid))).toEqual([])
  await ask('postFaultNotifyOnOff', { ...settings, status: false })
  // Switched off, the settings still list their four levels. The empty objects match any content,
  // so only the number of levels is checked.
  expect((await ask('getFaultNotifyDetail', pumps)).data).toMatchObject({ status: false, faultList: [{}, {}, {}, {}] })
})

test('a stranger reads, reports and changes nothing', async () => {
  // The ids are fetched by somebody who may see them, so the 404 below comes from missing rights
  // and not from ids that do not exist.
  const { data: faults } = await ask('getHeatpumpFaultPage', { projectId: '1007', status: 1 })
  const { data: messages } = await ask('getSystemFaultPage', { projectId: '1007', type: 'device_advent_tips' })
  const [fault, message] = [faults[0] as HeatPumpFault, messages[0] as SystemMessage]
  // The repair order is tried twice. The second one names project 1212 together with a unit from
  // 1007, so naming another project must not open the way to that unit.
  for (const [name, record] of [
    ['getHeatpumpFaultPage', { projectId: '1007', status: 1 }],
    ['getHeatpumpDefaultList', { deviceNid: fault.nid }],
    ['getHeatpumpDetailByFaultId', { faultRecordId: fault.id }],
    ['heatPumpRepair_contactInfo', pumps],
    ['heatPumpRepair_creatRepairOrder', { projectId: '1007', ...order, nids: [fault.nid], serviceTime: [1] }],
    ['heatPumpRepair_creatRepairOrder', { projectId: '1212', ...order, nids: [fault.nid], serviceTime: [1] }],
    ['postFaultNotifyOnOff', { ...pumps, status: false }],
    ['backupOn', { nid: fault.nid }],
    ['getSystemFaultDetail', { id: message.id }],
    ['deleteSystemFault', { ids: [message.id] }],
  ] as [EndpointName, unknown][])
    expect((await ask(name, record, 'otto')).errorCode, name).toBe(404) // has heat pumps of another company
})
