/*
 * Checks the lift calls against a seeded cloud whose clock the tests move by hand. Most calls go
 * through asked, while the pictures need a real server, started once for all tests. The tests lean
 * on particular lifts that cars.ts sets up: number 5 starts with a fault and number 16 starts in
 * its yearly inspection.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { LiftFault, LiftPlanOrder, LiftRepair } from '../../src/api/calls/lift'
import type { EndpointName } from '../../src/api/endpoints'
import { asked } from '../asked'
import { setClock } from '../core/clock'
import { startCloud } from '../main'
import { findPerson, startSession } from '../people'
import { seed } from '../seed'

const MONDAY = Date.parse('2026-12-14T09:00+01:00')
const HOUR = 3_600_000
const DAY = 24 * HOUR
const projectCode = 'P1006'

// The clock has to stand before the seed, because the lifts take now() as their start and count
// their services from that day.
beforeEach(() => {
  setClock(MONDAY, 0)
  seed()
})

/**
 * The record is spread last, so a test can name another project.
 */
const ask = (name: EndpointName, record: object, who = 'lena') => asked(name, { projectCode, ...record }, who)
/**
 * Faults that still last come first, so a page of one holds the newest of these.
 */
const firstFault = async () =>
  (await ask('getCurrentLiftFaultPage', { faultLevel: 'all', pageSize: 1 })).data[0] as LiftFault
const newestOrder = async () => (await ask('getLiftRepairList', { pageSize: 1 })).data[0] as LiftRepair
/**
 * There is no faultId here: the name alone must lead to the lift. Tests that need the fault add
 * it.
 */
const order = {
  liftName: 'Service lift 5',
  contactPerson: 'L',
  contactPhone: '1',
  contactAddress: 'x',
  locationCode: 'DE-4',
  repairType: 'other',
  prepareStartTime: '2026-12-15 12:00:00',
  prepareEndTime: '2026-12-15 18:00:00',
  message: '',
  repairPictureFileNames: [],
}

// Service lift 5 is the car with index 4, whose wear starts with a fault "now".
test('an order stands beside its fault, is replaced or cancelled while it waits, and is carried out when it was booked', async () => {
  const { id: faultId } = await firstFault()
  const sent = { ...order, faultId }
  // Both are refused before anything is sent: the first has no end to its visit, the second names
  // another lift than the one with the fault.
  expect((await ask('liftServiceOrder', { ...sent, prepareEndTime: '' })).success).toBe(false)
  expect((await ask('liftServiceOrder', { ...sent, liftName: 'Lobby lift 1' })).success).toBe(false)
  expect((await ask('liftServiceOrder', sent)).success).toBe(true)
  // This order finds the same fault by the lift's name and takes the place of the first, which
  // nobody has received yet.
  expect((await ask('liftServiceOrder', { ...order, message: 'Ring twice' })).success).toBe(true)
  const [second, first] = (await ask('getLiftRepairList', { pageSize: 2 })).data as LiftRepair[]
  expect([second, first]).toMatchObject([
    { message: 'Ring twice', repairStatus: 'PendingAssignment' },
    { repairStatus: 'Cancelled' },
  ])
  // The fault shows the latest of its orders, not the cancelled one.
  expect(await firstFault()).toMatchObject({ id: faultId, repairStatus: true, orderStatus: 'Pending' })

  const { id } = await newestOrder()
  // For somebody who does not reach the lift, the order does not exist, hence 404 and not a
  // refusal to cancel.
  expect((await ask('cancelLiftRepair', { id }, 'karl')).errorCode).toBe(404)
  expect((await ask('cancelLiftRepair', { id })).success).toBe(true)
  expect(await firstFault()).toMatchObject({ repairStatus: false, orderStatus: 'Cancelled' })
  // the name of the lift is enough to mean its fault
  expect((await ask('liftServiceOrder', order)).success).toBe(true)
  expect(await firstFault()).toMatchObject({ id: faultId, repairStatus: true })
  // An hour later the order is no longer "sent", so it can be neither cancelled nor replaced.
  setClock(MONDAY + HOUR)
  expect((await ask('cancelLiftRepair', { id: (await newestOrder()).id })).success).toBe(false)
  expect((await ask('liftServiceOrder', order)).success, 'somebody has received the first').toBe(false)

  const faulty = async () => (await ask('getLiftDeviceList', { name: 'P1006-L05' })).data[0].status as string
  // Tuesday at 09:00 is before the booked visit, yet an accepted order is already listed as
  // InProgress. The lift keeps its fault until the repair is done.
  setClock(MONDAY + DAY)
  expect([(await newestOrder()).repairStatus, await faulty()]).toEqual(['InProgress', 'fault'])
  // Tuesday at 18:00 is the end of the booked visit.
  setClock(MONDAY + DAY + 9 * HOUR)
  const done = await newestOrder()
  expect(done.repairStatus).toBe('Completed')
  // Both sides are written as "YYYY-MM-DD HH:mm:ss", so comparing the texts compares the times.
  expect(done.repairStartTime! >= order.prepareStartTime && done.repairEndTime! <= order.prepareEndTime).toBe(true)
  expect(await faulty()).toBe('normal')
})

test.each([
  ['liftCountByCate', 'getCurrentLiftFaultPage', 'faultLevel'],
  ['getLiftEventTypes', 'getLiftEventPage', 'eventType'],
] as const)('every count of %s is the length of its list', async (counts, list, field) => {
  const { data: rows } = await ask(counts, {})
  expect(rows[0]).toMatchObject({ [field]: 'all' })
  // Without this the loop below could pass on lists that are nearly empty.
  expect(rows[0].num).toBeGreaterThan(10)
  // totalCount covers all pages, so the size of a page does not matter.
  for (const row of rows) expect((await ask(list, { [field]: row[field] })).totalCount).toBe(row.num)
  expect((await ask(list, { [field]: 'other' })).totalCount).toBe(0)
})

test('the plan, its progress and the lift itself tell the same', async () => {
  // The car with index 15 has its yearly service on the day of the seed. That lasts 65 hours from
  // midnight, until Wednesday at 17:00.
  const outCode = 'P1006-L16'
  const month = { outCode, startTime: '2026-12-01 00:00:00', endTime: '2026-12-31 23:59:59' }
  const plan = async () => (await ask('getLiftPlanList', month)).data as LiftPlanOrder[]
  const busy = (await plan()).find(({ orderStatus }) => orderStatus === 'InProgress')!
  const call = () => ask('callLiftTo', { outCode, innerCallFloor: '1' })
  expect((await call()).success).toBe(false)
  // Thursday at 09:00 is after the inspection, so the lift must take calls again.
  setClock(MONDAY + 3 * DAY)
  expect((await call()).success).toBe(true)
  expect((await plan()).find(({ orderNo }) => orderNo === busy.orderNo)).toMatchObject({ orderStatus: 'Completed' })
  const { data: near } = await ask('getLiftLastPlan', { outCode })
  expect(near.lastMaintenanceTime).toBe(busy.annualInspectionDate)
  const span = { liftName: 'lobby lift 16', startTime: '2026-12-01 00:00:00', endTime: '2026-12-31 23:59:59' }
  const { data: progress } = await ask('getLiftProgressList', span)
  // The two lists are sorted differently, so only their ids are compared.
  expect(progress.map(({ id }: { id: string }) => id).sort()).toEqual(
    (await plan()).map(({ orderNo }) => orderNo).sort(),
  )
  // If a completed service stood among the others, this slice would differ from the filtered list.
  const ahead = progress.filter(({ orderStatus }: { orderStatus: string }) => orderStatus !== 'Completed')
  expect(progress.slice(0, ahead.length), 'the next one comes first').toEqual(ahead)
  // The plan runs by date, so the first one pending is the next: 29 December, fifteen days after
  // the inspection.
  const next = (await plan()).find(({ orderStatus }) => orderStatus === 'Pending')
  expect(near.nextMaintenanceTime).toBe(next?.annualInspectionDate)
})

let cloud: Awaited<ReturnType<typeof startCloud>>
beforeAll(async () => void (cloud = await startCloud({ quiet: true })))
afterAll(() => cloud.close())

test('pictures are taken from people who are signed in, all or none, and only such pictures go into an order', async () => {
  const PNG = '89504e470d0a1a0a00'
  const token = startSession(findPerson('lena@velacor.example')!, 'main')
  const send = async (session: string, ...files: string[]) => {
    const form = new FormData()
    for (const bytes of files) form.append('file', new File([Buffer.from(bytes, 'hex')], 'x.png'))
    const path = 'api/apps-cloud-manager/v1/lift-app/device/uploadRepairPic'
    const headers = { 'sso-session': session }
    const found = await (await fetch(cloud.url + path, { method: 'POST', headers, body: form })).json()
    return found as { success: boolean; data: { fileName: string; signatureUrl: string }[] }
  }
  expect((await send('', PNG)).success).toBe(false)
  // One file that is not accepted refuses the whole upload, including the good one beside it.
  expect((await send(token, PNG, '3c7376673e')).success).toBe(false)
  const { data } = await send(token, PNG, PNG)
  expect((await fetch(data[1]!.signatureUrl)).headers.get('Content-Type')).toBe('image/png')
  const pictures = data.map(({ fileName }) => fileName)
  // The name "x" came from no upload, and one such name is enough to refuse the order.
  expect((await ask('liftServiceOrder', { ...order, repairPictureFileNames: [...pictures, 'x'] })).success).toBe(false)
  expect((await ask('liftServiceOrder', { ...order, repairPictureFileNames: pictures })).success).toBe(true)
})
