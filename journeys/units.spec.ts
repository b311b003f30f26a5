/*
 * Finds, selects and commands units from the list and the batch page, and checks that the app's
 * words agree with what the cloud did. Tests drive the page by touch, then compare its counts,
 * dialogs and task results, and some ask the cloud directly through app.call. The recurring rule
 * is that the number chosen, the number confirmed and the number in the task are the same.
 */
import { expect, test, type App } from './app'

test('a unit is found, set and switched, and says whether it did it', async ({ app }) => {
  await app.enter('marta')
  await app.go('pages/zef-device/index')
  const card = app.front.locator('article').nth(1)
  await expect(card).toContainText('Meeting room 1.02')
  await card.tap()
  await app.front.getByRole('button', { name: 'Increase' }).tap()
  // The second click must not send a second command; the task count at the end of the test would
  // show it.
  await app.front.getByRole('button', { name: 'Send' }).dblclick()
  await expect(app.toast).toHaveText('Instruction issued')
  await app.back()
  await expect(card).toContainText('24.5')

  await card.getByRole('switch').tap()
  await expect(card.getByRole('switch')).toHaveAttribute('aria-checked', 'false')
  const tasks = await app.call(
    'GET',
    'apps-cloud-manager/v1/zef-app/page-schedule-task?projectId=1001&type=3&pageSize=50',
  )
  // One task comes from Send and one from the switch. A double click that went through twice would
  // make it 3.
  expect(tasks.totalCount, 'each tap commands once').toBe(2)
})

test('whoever switches a unit while the line goes away cannot switch by what is out of date', async ({ app }) => {
  await app.enter('marta')
  await app.go('pages/zef-device/index')
  const card = app.front.locator('article').nth(1)
  const toggle = card.getByRole('switch')
  await expect(toggle).toHaveAttribute('aria-checked', 'true')
  // the unit obeys, but neither the answer nor its new state arrives
  let lost = 0
  // Fetching first lets the command reach the cloud, and only then is the answer dropped. The list
  // is blocked before the abort, so that no refresh triggered by the failure can slip through with
  // the new state.
  await app.page.route('**/action/deviceControl', async (route) => {
    await route.fetch()
    await app.page.route('**/device/page-v2', (one) => {
      lost++
      return one.abort()
    })
    await route.abort()
  })
  await toggle.tap()
  await expect(app.toast).toContainText('No answer')
  await expect.poll(() => lost).toBeGreaterThan(0)
  // While the state is unknown the card offers no switch at all, so nobody can toggle from the old
  // value.
  await expect(toggle).toHaveCount(0)
  await expect(app.toast).toHaveCount(0)
  // Only the list is let through again, and nothing is tapped, so the "false" below has to come
  // from freshly loaded state.
  await app.page.unroute('**/device/page-v2')
  await expect(toggle).toHaveAttribute('aria-checked', 'false')
})

/**
 * Waits for a digit other than 0, since the count may still be empty or zero right after a tap,
 * then reads the first number: "Selected 2 devices 1 out of sight" gives 2.
 */
async function chosenOf({ front }: App): Promise<number> {
  const chosen = front.locator('[data-chosen]')
  await expect(chosen).toContainText(/[1-9]/)
  return Number((await chosen.innerText()).match(/\d+/)![0])
}

test('what is chosen is what is commanded, also after "select all" and an untick', async ({ app }) => {
  await app.enter('marta')
  await app.go('pages/zef-device-batch/index')
  await app.front.getByRole('checkbox', { name: 'Select All' }).tap()
  const all = await chosenOf(app)
  expect(all).toBeGreaterThan(380) // the others are offline
  // Everything is ticked by now, so these taps untick the second and fourth cards. If 390 were
  // chosen, the bar, the dialog and the task would all have to say 388.
  await app.front.locator('article').nth(1).tap()
  await app.front.locator('article').nth(3).tap()
  await expect(app.front.locator('[data-chosen]')).toContainText(String(all - 2))
  await app.front.getByRole('button', { name: 'OFF', exact: true }).tap()
  await expect(app.page.locator('[data-dialog]')).toContainText(String(all - 2))
  await app.page.locator('[data-dialog]').getByRole('button', { name: 'Switch off' }).tap()
  await app.front.locator('[data-task]').first().tap()
  await expect(app.front.getByText('Partial execution success')).toBeVisible()
  await expect(app.front.getByText(`/${all - 2}`)).toBeVisible()
  // Asks the cloud rather than the page, as the list could be showing an old state. The check
  // means something only for a unit that was on before the command.
  const kept = await app.call('GET', 'apps-cloud-manager/v1/zef-app/device/getByNid?nid=n1001-2')
  expect(kept.data.onOff.value, 'an unticked unit is left alone').toBe('1')
  await app.back()
  await app.back()
  await expect(app.front.locator('article').first(), 'the list has seen it').toContainText('--')
})

test('what is ticked stays ticked through searches, states and commands, and is named while it is out of sight', async ({
  app,
}) => {
  await app.enter('marta')
  await app.go('pages/zef-device-batch/index')
  const cards = app.front.locator('article')
  const chosen = app.front.locator('[data-chosen]')
  const all = app.front.getByRole('checkbox', { name: 'Select All' })
  // Measured while nothing is ticked, to be compared once the selection bar has its longest text.
  const place = await all.boundingBox()
  await app.front.getByRole('tab', { name: /^Running/ }).tap()
  await expect(cards.nth(1)).toContainText('Meeting room 1.02')
  await cards.nth(1).tap()
  await app.button('Enter the name/number').tap()
  // The search replaces the list, so the unit ticked before is no longer shown but still counts: 2
  // chosen, 1 out of sight.
  await app.front.getByRole('searchbox').fill('Corridor 1.03')
  await app.button('Search').tap()
  await expect(cards).toHaveCount(1)
  await app.listSettled()
  await cards.first().tap()
  await expect(chosen).toHaveText('Selected 2 devices 1 out of sight')
  expect(await all.boundingBox(), 'nothing has moved under the thumb').toEqual(place)
  // Taps by coordinates, 20 pixels to the right of the checkbox at half its height, because a
  // locator would hit the box itself. A hit would untick the only listed card and turn "true" into
  // "false".
  await app.page.touchscreen.tap(place!.x + place!.width + 20, place!.y + place!.height / 2)
  await expect(all, 'beside it there is nothing to tap').toHaveAttribute('aria-checked', 'true')

  await app.button('OFF').tap()
  await expect(app.dialog).toContainText(/1 out of sight\s*Meeting room 1.02\s*In the list\s*Corridor 1.03/)
  await app.dialog.getByRole('button', { name: 'Switch off' }).tap()
  await app.front.locator('[data-task]').first().tap()
  await expect(app.front.getByText('/2', { exact: false })).toBeVisible()
  await app.back()
  await app.back()
  // Both units are off now and no longer fit the Running tab, yet they stay ticked, so 1 out of
  // sight becomes 2.
  await expect(chosen).toHaveText('Selected 2 devices 2 out of sight')

  await chosen.tap()
  await app.button('Management').tap()
  await app.front.getByRole('checkbox', { name: 'Meeting room 1.02' }).tap()
  await app.button('Remove').tap()
  await app.dialog.getByRole('button', { name: 'Remove' }).tap()
  await app.back()
  await expect(chosen).toHaveText('Selected 1 device 1 out of sight')
  await app.button('Control').tap()
  await expect(app.front).toContainText(/Selected Devices 1\s*1 out of sight\s*Corridor 1.03/)

  // a colleague lets it heat meanwhile
  const heat = { controls: [{ name: 'runMode', value: '3' }], nid: 'n1001-3', deviceType: 'indoor', projectId: '1001' }
  await app.call('POST', 'apps-cloud-manager/v1/zef-app/action/deviceControl', heat)
  const unit = () => app.call('GET', 'apps-cloud-manager/v1/zef-app/device/getByNid?nid=n1001-3')
  // The command takes effect with a delay, so the test waits until the cloud reports the new mode
  // before it sends. The control page was opened earlier; a warning built only on what it loaded
  // then would miss this unit.
  await expect.poll(async () => (await unit()).data.runMode.value).toBe('3')
  await app.front.getByRole('tab', { name: 'Lock' }).tap()
  await app.front.locator('[data-command=lockMode]').getByRole('switch').tap()
  await app.button('Send').tap()
  await expect(app.dialog).toContainText(/1 out of sight\s*Corridor 1.03\s*1 of them is .* change over to Cool/)
})

test('a tower is narrowed to its unlocked units, two are left out, and one that failed is tried again', async ({
  app,
}) => {
  await app.enter('marta')
  await app.go('pages/zef-device-batch/index')
  await app.button('Filter').tap()
  await app.button('Group').tap()
  await app.front.getByRole('checkbox', { name: /^Tower A/ }).tap()
  await app.front.getByRole('button', { name: /^OK/ }).tap()
  await app.button('Status').tap()
  await app.front.getByText('Lock state').tap()
  await app.front.getByRole('checkbox', { name: 'Unlocked' }).tap()
  await app.front.getByRole('button', { name: /^OK/ }).tap()
  await app.front.getByRole('checkbox', { name: 'Select All' }).tap()
  const chosen = app.front.locator('[data-chosen]')
  const all = await chosenOf(app)
  // Select All has to cover the filtered list only. The same account gets more than 380 without
  // filters, so a count below 196 shows that the filters took hold, and the lower bound that they
  // left enough.
  expect(all).toBeGreaterThan(100)
  expect(all).toBeLessThan(196)
  await app.front.locator('article').nth(1).tap()
  await app.front.locator('article').nth(3).tap()
  await expect(chosen).toContainText(String(all - 2))
  await app.front.getByRole('button', { name: 'OFF', exact: true }).tap()
  await expect(app.page.locator('[data-dialog]')).toContainText(String(all - 2))
  await app.page.locator('[data-dialog]').getByRole('button', { name: 'Switch off' }).tap()
  await app.front.locator('[data-task]').first().tap()
  await expect(app.front.getByText(`/${all - 2}`)).toBeVisible()
  await expect(app.front.getByText('Partial execution success')).toBeVisible()
  // Rows with a Retry button are the units that failed. The name is the first line of the row's
  // text and has to be read before the tap, which leaves this page for the unit's own control
  // page.
  const failed = app.front.locator('[data-nid]').filter({ has: app.page.getByRole('button', { name: 'Retry' }) })
  const [name = ''] = (await failed.first().locator('.grow').innerText()).split('\n')
  await app.button('Retry').first().tap()
  await expect(app.page.locator('.frame.front[data-page*="remote-control/control"]')).toContainText(name)
})
