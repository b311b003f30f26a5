import { expect, test } from './app'

test('a shortcut of the home screen asks once, also for who must sign in first', async ({ app }) => {
  await app.page.goto(`${app.url}?quickControlId=1001000002`)
  await app.fillSignIn('marta')
  await expect(app.dialog).toContainText('Run this shortcut now?')
  await app.dialog.getByRole('button', { name: 'Cancel' }).tap()
  await expect(app.page.locator('.frame[data-page="pages/zef/index"]')).toBeVisible()
  await app.page.reload()
  await expect(app.page.locator('.frame[data-page="pages/zef/index"]')).toBeVisible()
  await expect(app.dialog).toHaveCount(0)
})
