/*
 * Opens the home on a spring day, releases the heating locks in the dialog and compares the number
 * of locks before and after.
 */
import { expect, test } from './app'

test.use({ begins: '2027-04-05T09:00+02:00' })

test('when a season ends, its mode locks are released from the home, and the home counts fewer', async ({ app }) => {
  await app.enter('marta')
  const locked = app.front.locator('.row', { hasText: 'Mode lock' }).locator('.val')
  const before = Number(await locked.innerText())
  const ok = app.dialog.getByRole('button', { name: 'OK' })
  await expect(ok).toBeDisabled()
  await app.dialog.getByRole('radio', { name: 'One-click release of heating lock' }).tap()
  await ok.tap()
  await expect(app.dialog).toHaveCount(0)
  // Polled, as innerText reads only once and the count may follow late.
  await expect.poll(async () => Number(await locked.innerText())).toBeLessThan(before)
  await expect(app.dialog).toHaveCount(0)
})
