/*
 * Tests how units get chosen and commanded: through the steps of a new shortcut, by a finger drawn
 * over cards, and in a building that has no devices until a gateway is added. The shortcut is
 * followed to the cloud's task log, which tells the units reached. The finger is a mouse moved in
 * small steps, as a single jump would skip the cards between.
 */
import { expect, test } from './app'

test('a saved command goes to the units that were chosen for it, and to no other', async ({ app }) => {
  await app.enter('marta')
  await app.go('pages/shortcuts/index')
  await app.button('Shortcuts').tap()
  // This name is taken already, so the first Next step has to fail.
  await app.front.getByPlaceholder('Please enter a name').fill('Weekend')
  await app.button('Next step').tap()
  await expect(app.front.getByRole('alert'), 'two shortcuts never have one name').toBeVisible()
  await app.front.getByPlaceholder('Please enter a name').fill('Late shift')
  await app.button('Next step').tap()

  // two units of the first floor; a third is chosen and removed again
  await app.front.getByRole('button', { name: /^Tower A/ }).tap()
  // The space after the 1 keeps out floors such as 10 or 11.
  await app.front.getByRole('button', { name: /^Floor 1 / }).tap()
  const units = app.front.getByRole('checkbox')
  for (const name of ['Meeting room 1.02', 'Corridor 1.03', 'Open space 1.04'])
    await units.filter({ hasText: name }).tap()
  await expect(app.front.locator('[data-chosen]')).toHaveText('3')
  // Ticks in this view mark units for removal instead of choosing them, so the one ticked here is
  // the one that goes.
  await app.button('View all').tap()
  await app.button('Management').tap()
  await app.front.getByRole('checkbox', { name: 'Open space 1.04' }).tap()
  await app.button('Remove').tap()
  await app.page.locator('[data-dialog]').getByRole('button', { name: 'Remove' }).tap()
  await app.button('Back').tap()
  await expect(app.front.locator('[data-chosen]')).toHaveText('2')
  await app.button('Next step').tap()

  await app.front.locator('[data-command=runMode]').getByRole('radio', { name: 'Heat' }).tap()
  await app.button('Previous').tap() // keeps what was chosen
  await expect(app.front.locator('[data-chosen]')).toHaveText('2')
  await app.button('Next step').tap()
  await app.button('Done').tap()
  await app.page.getByRole('button', { name: 'View details' }).tap()
  await expect(app.front.locator('[data-units]')).toHaveText('2')
  await expect(app.front).toContainText(/ON\s*Heat/)

  await app.go('pages/zef/index')
  await app.button('Late shift').tap()
  await expect(app.dialog).toContainText(/Number of controlled devices.*2/)
  await app.dialog.getByRole('button', { name: 'Run' }).tap()
  await expect(app.toast).toContainText('Instruction issued')
  // The log's first entry is taken as the run just made, and its id leads to the units.
  const log = await app.call('GET', 'apps-cloud-manager/v1/zef-app/page-schedule-task?projectId=1001&type=2&pageSize=9')
  const { data } = await app.call('GET', `apps-cloud-manager/v1/zef-app/actionTaskDetail?taskId=${log.data[0].id}`)
  const commanded = data.actionGroupRecordList.flatMap(({ records }: { records: { deviceNid: string }[] }) => records)
  // Compares ids and order, so a third unit, a missing one or a repeated one would fail.
  expect(commanded.map(({ deviceNid }: { deviceNid: string }) => deviceNid)).toEqual(['n1001-2', 'n1001-3'])
})

test('a finger moved over the cards chooses them, and takes them back when it returns', async ({ app }) => {
  await app.enter('marta')
  await app.go('pages/remote-control/index')
  const cards = app.front.locator('article')
  const chosen = app.front.locator('[data-chosen]')
  const to = async (index: number) => {
    // boundingBox does not wait for a card to come to rest, which is why the test first waits for
    // one to show and hovers over another.
    const box = (await cards.nth(index).boundingBox())!
    await app.page.mouse.move(box.x + box.width / 2, box.y + box.height / 2, { steps: 5 })
  }
  await expect(cards.nth(5)).toBeVisible()
  await cards.first().hover() // waits until the page has slid in
  await app.page.mouse.down()
  await to(1)
  // From the first card to the fourth, all passed cards count: 4. Back at the second, the third
  // and fourth are given up and 2 remain.
  await to(3)
  await expect(chosen).toContainText('4')
  await to(1)
  await app.page.mouse.up()
  await expect(chosen).toContainText('2')
  // A tap on a chosen card takes it back, so 2 becomes 1.
  await cards.nth(1).tap()
  await expect(chosen).toContainText('1')

  // held at the foot of the screen, the finger makes the list scroll
  await to(2)
  await app.page.mouse.down()
  await to(3)
  await app.page.mouse.move(300, 800, { steps: 5 })
  // Waits for a number of at least 20, which a finger at rest reaches only if the list moves on
  // beneath it.
  await expect(chosen).toContainText(/[2-9]\d/)
  await app.page.mouse.up()
})

test('in an empty building everything leads to its gateway, which brings the devices', async ({ app }) => {
  await app.page.addLocatorHandler(app.page.getByRole('button', { name: 'No more reminders this month' }), (later) =>
    later.tap(),
  )
  await app.enter('marta')
  await app.go('pages/project-list/index')
  await app.front.getByText('Empty shell, Pier 4').tap()
  await expect(app.front).toContainText('There are no devices here yet')
  await app.go('pages/shortcuts-detail/create/index')
  // Two pages each have a button of this name: the first leads on to the second, and the second to
  // the search.
  await app.button('Add gateway').tap()
  await app.button('Add gateway').tap()
  await app.front.locator('input').fill('VG26A10009')
  await app.front.locator('input').press('Enter')
  await app.front.getByRole('checkbox', { name: 'VG26A10009' }).tap()
  // The gateway must be added before the page is left, or the list of devices could still be
  // empty.
  await expect(app.front.getByRole('checkbox', { name: 'VG26A10009' })).toBeChecked()
  // One step back for each of the two pages opened above, to the shortcut that was begun.
  for (let i = 0; i < 2; i++) await app.back()
  await app.front.locator('input').first().fill('Night')
  await app.button('Next step').tap()
  // Nothing is chosen yet, hence the 0; the entry itself shows that the gateway has brought its
  // devices.
  await expect(app.front).toContainText(/Ungrouped \(0\/\d+\)/)
})
