/*
 * Lets theo read up on a heat pump fault, order a repair with a weekend visit and find the fault
 * marked as reported. The device name read from the card links the form and the later list to the
 * fault chosen at first.
 */
import { expect, test } from './app'

test('a fault is looked into and reported for repair at the weekend, and everybody sees that', async ({ app }) => {
  await app.enter('theo')
  await app.front.locator('button', { hasText: 'Commercial heat pump' }).tap()
  await expect(app.page.locator('.frame[data-page="pages/heatPump/index"]')).toContainText('heat pumps')
  await app.go('pages/heatpump-fault/real-time-fault/index')
  // Looked up anew at each use, so it still finds the card after coming back from the details.
  const fault = app.front.locator('article').filter({ hasText: 'No repair ordered' }).first()
  const name = await fault.locator('.device').innerText()
  await fault.locator('.device').tap()
  await expect(app.front).toContainText('Troubleshooting suggestions')
  await app.back()

  await fault.getByRole('button', { name: 'Order repair' }).tap()
  await expect(app.front.getByRole('button', { name: 'Device for repair' })).toContainText(name)
  // Not a phone number, so submitting must be refused and the form must stay open for a
  // correction.
  await app.front.getByLabel('Contact info').fill('call me')
  await app.button('Submit').tap()
  await expect(app.front).toContainText('Please enter the correct phone number')
  await app.front.getByLabel('Contact info').fill('+49 40 1234'.replaceAll(' ', ''))
  await app.field('Site service time').tap()
  await app.dialog.getByRole('button', { name: 'Weekend' }).tap()
  await app.dialog.getByRole('button', { name: 'OK' }).tap()
  await app.button('Submit').dblclick()
  await app.dialog.getByRole('button', { name: 'Close' }).tap()

  // Once the repair is ordered the filter of `fault` no longer fits this card, so the name has to
  // find it.
  const reported = app.front.locator('article').filter({ hasText: name })
  await expect(reported).toContainText('Repair ordered')
  await expect(reported.getByRole('button', { name: 'Order repair' })).toHaveCount(0)
})
