/*
 * Follows marta through the unit pages, checking where back leads from a tab and when unsent
 * settings hold it up, then that earlier searches are offered again. Locators built on `front` are
 * resolved anew at each use, so one `front` serves across page changes.
 */
import { expect, test } from './app'

test('back from a tab comes home first, and a command on its way lets its page go', async ({ app }) => {
  await app.enter('marta')
  const { front } = app
  await front.getByRole('button', { name: /^Fault \d/ }).tap()
  await expect(front.locator('article').nth(1)).toBeVisible()
  await front.locator('article').first().tap()
  await app.back()
  await expect(front).toHaveAttribute('data-page', 'pages/zef-device/index')
  await app.back()
  await expect(front).toHaveAttribute('data-page', 'pages/zef/index')

  await app.go('pages/zef-single-control/index?nid=n1001-2')
  // An increase that has not been sent is what makes the next back ask. Once Send is tapped, back
  // leaves without a question even though the command is still under way.
  await front.getByRole('button', { name: 'Increase' }).tap()
  await app.back()
  await expect(app.dialog).toContainText('have not been issued')
  await app.dialog.getByRole('button', { name: 'Stay' }).tap()
  await front.getByRole('button', { name: 'Send' }).tap()
  // Back has to come while the command is busy, so this state is awaited first.
  await expect(front.locator('[aria-busy=true]')).toBeVisible()
  await app.back()
  await expect(front).toHaveAttribute('data-page', 'pages/zef/index')
  await expect(app.toast).toHaveText('Instruction issued')
})

test('a unit is searched for again and again, with the last searches at hand', async ({ app }) => {
  await app.enter('marta')
  await app.go('pages/zef-device/index')
  // The field shows its hint at first and the last word searched for later, so the pattern accepts
  // either.
  const field = () => app.front.getByText(/^(Enter the name|kitchen$|lounge$)/).first()
  for (const [name, unit] of [
    ['kitchen', 'Kitchenette'],
    ['lounge', 'Lounge'],
  ] as const) {
    await field().tap()
    await app.front.locator('input').fill(name)
    await app.button('Search').tap()
    await expect(app.front.locator('article').first()).toContainText(unit)
  }
  await field().tap()
  // Kitchen is the older of the two searches, so finding it here shows that more than the latest
  // one is kept.
  await app.front.locator('input').fill('')
  await app.button('kitchen').tap()
  await expect(app.front.locator('article').first()).toContainText('Kitchenette')
})
