/*
 * Orders a lift repair, finds it in the list of services, cancels it and then searches the list by
 * the lift's name.
 */
import { expect, test } from './app'

test('somebody orders the repair of a lift, follows it, and takes it back', async ({ app }) => {
  await app.enter('lena')
  await app.fillLiftRepair()
  // Two quick taps must make a single order, which the count of one in the list proves.
  await app.button('Submit').dblclick()
  await app.dialog.getByRole('button', { name: 'Close' }).tap()

  await app.go('pages/lift/service/index')
  const order = app.front.locator('article').filter({ hasText: 'Harbour Street 1' })
  await expect(order).toHaveCount(1)
  await expect(order).toContainText('Waiting')
  await order.getByRole('button', { name: 'Cancel service' }).tap()
  await app.dialog.getByRole('button', { name: 'Cancel service' }).tap()
  await expect(order).toContainText('Cancelled')
  await expect(order.getByRole('button')).toHaveCount(0)

  await app.front.getByRole('searchbox').fill('lobby lift 1')
  await app.front.getByRole('searchbox').press('Enter')
  // Looks for cards without the name, so other orders for the same lift may stay.
  await expect(app.front.locator('article').filter({ hasNotText: 'Lobby lift 1' })).toHaveCount(0)
})
