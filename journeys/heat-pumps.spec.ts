/*
 * Drives the heat pump pages as one user in three journeys: a single unit is set and its card
 * compared, a batch is commanded and compared with the cloud's record, and a unit is moved after a
 * first refusal. Each journey starts with enter, which leaves the heat pump home on the screen.
 * What the page shows is read first and then held against the card, the task record or the new
 * partition.
 */
import { expect, test, type App } from './app'

async function enter(app: App) {
  // the home may tell of new faults at any moment
  await app.page.addLocatorHandler(app.dialog.getByText('The equipment has a fault code'), () =>
    app.dialog.getByRole('button', { name: 'Close' }).tap(),
  )
  // Signing in comes after the handler is registered, because Playwright runs it only ahead of
  // later actions and assertions.
  await app.enter('theo')
  await app.front.getByText('Commercial heat pump').first().tap()
  await expect(app.front).toContainText('Real-time status of the unit')
}

test('one heat pump is set to cool, and its card shows it once it has obeyed', async ({ app }) => {
  await enter(app)
  await app.page.getByRole('button', { name: 'Device', exact: true }).tap()
  // A locator is looked up again at each use, so this one still finds the card after the way to
  // the unit's page and back.
  const card = app.front.locator('[data-nid="n1007-h3"]')
  await card.locator('.name').tap()
  const before = await app.front
    .getByRole('slider', { name: 'Water supply set temperature' })
    .getAttribute('aria-valuenow')
  await app.front.locator('[data-command=modeSetting]').getByRole('radio', { name: 'Cool' }).tap()
  await app.button('Increase').tap()
  const set = await app.front
    .getByRole('slider', { name: 'Water supply set temperature' })
    .getAttribute('aria-valuenow')
  // Without this, a tap on Increase that did nothing would still let the card match at the end.
  expect(set).not.toBe(before)
  await app.button('Send').tap()
  await app.dialog.getByRole('button', { name: 'Send' }).tap()
  await app.dialog.getByRole('button', { name: 'Close' }).tap()
  // The command must have ended before the page is left, since the card is to show what the unit
  // has taken over.
  await expect(app.button('Send')).toHaveAttribute('aria-busy', 'false')
  await app.back()
  // The slider may give a whole number where the card has one decimal: "45" is expected as
  // "45.0℃".
  await expect(card.locator('.unit-set .fig')).toHaveText(`${Number(set).toFixed(1)}℃`)
})

test('the first heat pump chosen decides which others go with it, and exactly these are commanded', async ({ app }) => {
  await enter(app)
  await app.button('Batch control').tap()
  const cards = app.front.locator('.unit')
  await app.front.getByRole('tab', { name: /^Running/ }).tap()
  await app.listSettled()
  await cards.filter({ hasText: 'Water heater' }).first().locator('.tick').tap()
  // The water heater ticked before has fixed the type, so a unit of another type brings up the
  // question instead of joining.
  await cards.filter({ hasNotText: 'Water heater' }).first().locator('.name').tap()
  await expect(app.dialog).toContainText('Only units of one type can be controlled together')
  await app.dialog.getByRole('button', { name: 'Keep them' }).tap()
  await app.front.getByRole('checkbox', { name: 'Select All' }).tap()
  const chosen = app.front.locator('[data-chosen]')
  // Waits for the selection to grow, because innerText below reads once. "Selected 12 devices"
  // does not contain "Selected 1 device", so larger numbers pass.
  await expect(chosen).not.toContainText('Selected 1 device')
  const many = /\d+/.exec(await chosen.innerText())![0]

  await app.button('OFF').tap()
  await app.dialog.getByRole('button', { name: 'Switch off' }).tap()
  await app.dialog.getByRole('button', { name: 'View details' }).tap()
  await expect(app.front).toContainText(`/${many}`)
  const id = /tid=(\d+)/.exec(app.page.url())![1]
  const { data } = await app.call('GET', `apps-cloud-manager/v2/hp-app/control/taskRecordDetail?actionTaskId=${id}`)
  // An empty array vanishes in flatMap, so records with a dot in their id drop out and the rest
  // give one name each.
  const names = data.actionGroupRecordList.flatMap(
    ({ records }: { records: { devName: string; deviceNid: string }[] }) =>
      // a dot stands in the ids of the pumps behind them
      records.flatMap(({ devName, deviceNid }) => (deviceNid.includes('.') ? [] : devName)),
  )
  // slaves follow their master, and are named with it
  expect(names.filter((name: string) => !/-\d+$/.test(name))).toHaveLength(Number(many))
  // An empty list means that each commanded name begins with "Hot water", so no other type was
  // reached.
  expect(names.filter((name: string) => !/^Hot water/.test(name))).toEqual([])
})

test('a heat pump is moved to another partition, and a refusal can be tried again', async ({ app }) => {
  await enter(app)
  await app.go('pages/heatPumpDevice/features/index?nid=n1007-h3')
  await app.front.getByRole('tab', { name: 'Device info' }).tap()
  await app.front.getByRole('button', { name: 'Partition Roof' }).tap()
  await app.front.getByRole('button', { name: 'Boiler-house' }).tap()
  await app.front.getByRole('radio', { name: 'Circuit-2' }).tap()
  await app.button('OK').tap()
  await expect(app.dialog).toContainText('Roof')
  const refusal = { success: false, errorMsg: 'Somebody else moves it' }
  // Only the first request gets the refusal; with times at 1, the Retry goes through to the cloud.
  await app.page.route('**/migratePartition', (route) => route.fulfill({ json: refusal }), { times: 1 })
  await app.dialog.getByRole('button', { name: 'Move' }).tap()
  await expect(app.page.getByText('Somebody else moves it')).toBeVisible()
  await app.dialog.getByRole('button', { name: 'Retry' }).tap()
  await expect(app.page.getByText('Devices moved')).toBeVisible()
  await app.dialog.getByRole('button', { name: 'I got it!' }).tap()
  // Label and value stand in neighbouring elements, and their joined text has no space between
  // them.
  await expect(app.front).toContainText('Original locationCircuit-2')
})
