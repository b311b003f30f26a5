/*
 * Fills in the repair forms as a user would and compares what is finally sent with what the cloud
 * already holds. Each test seeds the cloud anew, catches the order through the asked hook and
 * presses the last button of the page to submit. The first test is about coordinates that must
 * match the address; the other two are about an order that is already waiting for the same machine
 * and would be replaced.
 */
import '../prove'
import { expect, test, vi } from 'vitest'
import type { EndpointName } from '@/api/endpoints'
import { faultyUnits } from '@/features/repair/order'
import { givePlace } from '@/features/repair/places'
import { t } from '@/locale'
import { open } from '@/shell/stack'
import { timestampToTime } from '@/utils/time'
import { now, setClock } from '../../cloud/core/clock'
import { asked, person, type Data } from '../../cloud/asked'
import { sites } from '../../cloud/projects'
import { seed } from '../../cloud/seed'
import { all, begin, near, overlay, pass, tap, write } from '../phone/phone'

const QUAY = { name: 'Quay 9', province: 'Bremen', latitude: '53.1', longitude: '9.1' }
const field = (key: 'validAddress') =>
  all('input').find((piece) => piece.getAttribute('placeholder') === t(`page.repair.${key}`))!

/** Service staff are sent to the coordinates, if an order has some. */
test.each<[how: string, change: () => unknown, address: string, at: object]>([
  ['as it is known', () => undefined, '', { la: 53.54, long: 9.99 }],
  [
    'chosen on the map',
    async () => {
      open('pages/heatpump-fault/repairForm/customerMap')
      await pass(1000)
      givePlace(QUAY, 'zef')
    },
    'Bremen Quay 9',
    { la: QUAY.latitude, long: QUAY.longitude },
  ],
  ['typed', () => write(field('validAddress'), 'Quay 8'), 'Quay 8', {}],
  [
    'in another area',
    async () => {
      await tap(all('button').find((piece) => piece.textContent.trim().startsWith(t('page.repair.areaName')))!)
      await pass(500)
      // Takes the last choice on each of four levels, and only then confirms the sheet with its
      // own button.
      for (let level = 0; level < 4; level++) {
        await tap(near('[role=radio]').at(-1)!)
        await pass(500)
      }
      await tap(near('.ok')[0]!)
    },
    '',
    {},
  ],
])('an order for repair names the coordinates of its address, %s', async (_how, change, address, at) => {
  seed('en')
  let order: Record<string, unknown> = {}
  await begin(person('marta'), sites.get('1001')!, 'zef', 'pages/user/index', undefined, {
    does: () => ({ there: 1, back: 1 }),
    // The order stays an empty object until one is sent, so a form that sends nothing fails at the
    // address below.
    asked: (name, ask) => void (name === 'afterServiceOrder' && (order = ask)),
  })
  faultyUnits.put([{ nid: 'n1001-1', deviceName: 'Office' }])
  open('pages/repair/index')
  await pass(500)
  await vi.dynamicImportSettled()
  await pass(1000)
  await change()
  await pass(1000)
  await tap(all('.btn').at(-1)!)
  await pass(1000)
  // An empty address matches any text, so those rows only require that some address was sent.
  expect(order.address).toContain(address)
  const { la, long } = order
  // Rows without coordinates expect both to be undefined. For "Quay 8", typed by hand, at is {},
  // so a leftover la of 53.54 would fail, as it belongs to the old address.
  expect({ la, long }).toEqual({ la: undefined, long: undefined, ...at })
})

test('an order that has come since the form was opened is not replaced without a question', async () => {
  seed('en')
  const site = sites.get('1001')!
  const sent: EndpointName[] = []
  await begin(person('marta'), site, 'zef', 'pages/user/index', undefined, {
    does: () => ({ there: 1, back: 1 }),
    // Holds what the app itself sends. The order that Ines places through asked below does not get
    // in here, or the first submit would already give true.
    asked: (name) => void sent.push(name),
  })
  const { data: faults } = await asked('getFaultList', { projectId: site.id }, 'marta')
  const { nid, deviceName, faultId } = faults.find((one: Data) => one.faultId)
  faultyUnits.put([{ nid, deviceName, faultId }])
  open('pages/repair/index')
  await pass(500)
  await vi.dynamicImportSettled()
  await pass(1000)
  const theirs = { name: 'Ines', phone: '13800000003', address: 'Quay 9', serviceTime: ['Fri'], remark: 'Ring twice' }
  // Comes after the form has been opened, so the form cannot have shown it yet and has to find out
  // when it is submitted.
  await asked('afterServiceOrder', { projectId: site.id, faultIds: [faultId], ...theirs }, 'ines')

  const submit = async () => {
    await tap(all('.btn').at(-1)!)
    await pass(1000)
    return sent.includes('afterServiceOrder')
  }
  expect(await submit()).toBe(false)
  expect(overlay()!.textContent).toContain('Ines, 13800000003, Fri, Ring twice')
  // The first button goes back to the form without sending. The form then shows the notice, and
  // the second submit goes through without another question.
  await tap(near('.btn')[0]!)
  await pass(1000)
  expect(near('.notice')[0]!.textContent).toBe(t('repair.replaces', { name: deviceName }))
  expect(await submit(), 'now the form says what it replaces').toBe(true)
  expect(sent).toContain('postSaveReadFault')
})

// The last value tells whether the order is for the lift of the fault. If another lift is typed
// in, the order must not carry the faultId the page was opened with.
test.each([
  ['of the fault', (lift: string) => lift, true],
  ['that was named since', () => 'Lobby lift 1', false],
])('an order for a lift begins with the one that waits for the lift %s', async (_which, choose, ofFault) => {
  seed('en')
  const site = sites.get('1006')!
  const projectCode = site.code
  let order: Record<string, unknown> = {}
  await begin(person('lena'), site, 'lift', 'pages/user/index', undefined, {
    does: () => ({ there: 1, back: 1 }),
    asked: (name, ask) => void (name === 'liftServiceOrder' && (order = ask)),
  })
  const { data: faults } = await asked('getCurrentLiftFaultPage', { projectCode, faultLevel: 'all' }, 'lena')
  const { id: faultId, liftName: faulty } = faults[0]
  const liftName = choose(faulty)
  // Tomorrow, so that the time asked for still lies ahead whenever the test runs.
  const day = timestampToTime(Date.now() + 86_400_000).slice(0, 10)
  const theirs = {
    ...{ contactPerson: 'Ines', contactPhone: '13800000003', contactAddress: 'Quay 9', message: 'Ring twice' },
    ...{ locationCode: 'DE-4', repairType: 'doorCycling', liftName, projectCode },
    ...{ prepareStartTime: `${day} 09:00:00`, prepareEndTime: `${day} 12:00:00` },
  }
  // All that follows rests on this order being accepted, as it is the one the form has to begin
  // with.
  expect((await asked('liftServiceOrder', theirs, 'lena')).success).toBe(true)

  open('pages/repair/lift', { liftName: faulty, faultId })
  await pass(500)
  await vi.dynamicImportSettled()
  await pass(1000)
  await write(all('input')[0]!, liftName)
  await pass(1000)
  expect(near('.notice')[0]!.textContent).toBe(t('repair.replaces', { name: liftName }))
  if (!ofFault) setClock(now() + 3_600_000) // a technician takes it while the form is open
  await tap(all('.btn').at(-1)!)
  await pass(1000)
  if (!ofFault) {
    // Nothing has been sent yet: the form first says that the waiting order was taken, and the
    // last button of that question sends it all the same.
    expect(order).toEqual({})
    expect(overlay()!.textContent).toContain(t('repair.taken', { name: liftName }))
    await tap(near('.btn').at(-1)!)
    await pass(1000)
  }
  // Only the lift's name was typed, so every other field must come from the waiting order.
  // Spreading false adds nothing, which leaves faultId out for the other lift.
  expect(order).toEqual({ ...theirs, repairPictureFileNames: [], ...(ofFault && { faultId }) })
})
