import { expect, test } from './app'

test('a unit is found, set and switched, and says whether it did it', async ({ app }) => {
  await app.enter('marta')
  await app.go('pages/zef-device/index')
  const card = app.front.locator('article').nth(1)
  await expect(card).toContainText('Meeting room 1.02')
  await card.tap()
  await app.front.getByRole('button', { name: 'Increase' }).tap()
  await app.front.getByRole('button', { name: 'OK' }).dblclick()
  await expect(app.toast).toHaveText('Instruction issued')
  await app.page.goBack()
  await expect(card).toContainText('24.5')

  await card.getByRole('switch').tap()
  await expect(card.getByRole('switch')).toHaveAttribute('aria-checked', 'false')
  const tasks = await app.call(
    'GET',
    'apps-cloud-manager/v1/zef-app/page-schedule-task?projectId=1001&type=3&pageSize=50',
  )
  expect(tasks.totalCount, 'each tap commands once').toBe(2)
})

test('what is chosen is what is commanded, also after "select all" and an untick', async ({ app }) => {
  await app.enter('marta')
  await app.go('pages/zef-device-batch/index')
  await app.front.getByRole('checkbox', { name: 'Select All' }).tap()
  await expect(app.front.locator('[data-chosen]')).toContainText('402')
  await app.front.locator('article').nth(1).tap()
  await app.front.locator('article').nth(3).tap()
  await expect(app.front.locator('[data-chosen]')).toContainText('400')
  await app.front.getByRole('button', { name: 'OFF', exact: true }).tap()
  await expect(app.page.locator('[data-dialog]')).toContainText('400')
  await app.page.locator('[data-dialog]').getByRole('button', { name: 'Close' }).tap()
  await app.front.locator('[data-task]').first().tap()
  await expect(app.front.getByText('Partial execution success')).toBeVisible()
  await expect(app.front.getByText('/400')).toBeVisible()
  const kept = await app.call('GET', 'apps-cloud-manager/v1/zef-app/device/getByNid?nid=n1001-2')
  expect(kept.data.onOff.value, 'an unticked unit is left alone').toBe('1')
})
