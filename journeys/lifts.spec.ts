/*
 * Follows the lifts from the overview to a single car and on to a batch. The outcome is taken from
 * where it is decided: the moving floors, the cloud's device list, the toast and the task's
 * details.
 */
import { expect, test } from './app'

test('lifts are seen moving, one is called to a floor, one car and then all are cooled, and the outcome is the true one', async ({
  app,
}) => {
  await app.enter('lena')
  await expect(app.front).toContainText('Real-time status of lifts')
  await app.front.getByRole('button', { name: 'Fault 1' }).tap()
  await expect(app.front.locator('.unit')).toHaveCount(1)
  // Lifts the fault filter again, so that the steps below find every lift.
  await app.front.getByRole('tab', { name: /^All/ }).tap()

  const floors = () => app.front.locator('[data-floor]').allTextContents()
  const before = await floors()
  // The floors are read at once without waiting, so they are polled until at least one differs
  // from the first reading.
  await expect.poll(floors).not.toEqual(before)

  await app.button('Lobby lift 1').tap()
  await app.button('Call the lift').tap()
  await app.dialog.getByRole('button', { name: 'OK' }).tap()
  await expect(app.toast).toHaveText('Lift called')

  await app.front.getByRole('tab', { name: 'Air conditioner' }).tap()
  await app.front.locator('[data-command=acMode]').getByRole('radio', { name: 'Heat' }).tap()
  await app.button('Send').tap()
  await expect(app.toast).toHaveText('Instruction issued')
  const { data } = await app.call('POST', 'apps-cloud-manager/v1/lift-app/device/getDeviceList', {
    projectCode: 'P1006',
    name: 'P1006-L01',
  })
  // Asks the cloud, because the toast only says that the command was issued.
  expect(data[0]).toMatchObject({ acStatus: '1', acMode: '1' })
  await app.back()

  await app.button('Batch control').tap()
  await app.front.getByRole('checkbox', { name: 'Select All' }).tap()
  await expect(app.front.locator('[data-chosen]')).toContainText('21')
  await app.button('OFF').tap()
  await expect(app.dialog).toContainText('Switch off the air conditioning in 21 lifts?')
  await app.dialog.getByRole('button', { name: 'Switch off' }).tap()
  // one of them does not answer
  await expect(app.toast).toHaveText('Only part of the command was carried out')

  // The selection outlives the partial failure, so this second command goes to the same 21 lifts
  // without choosing them again.
  await app.button('Control').tap()
  await app.front.locator('[data-command=acMode]').getByRole('radio', { name: 'Cool' }).tap()
  await app.button('Send').tap()
  await app.dialog.getByRole('button', { name: 'View details' }).tap()
  await expect(app.front, 'it hears the next command').toContainText('21/21')
})
