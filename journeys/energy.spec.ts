/*
 * Turns the groups of wasted energy into daily switch-off schedules and checks that leaving out
 * one unit and one whole group carries through. The counts read at the start are the measure for
 * the confirmation, the number of schedules and the units in them.
 */
import { expect, test } from './app'

test('wasted energy becomes schedules that switch off exactly the units that were named', async ({ app }) => {
  await app.enter('marta')
  await app.go('pages/zef-energy-waste/index?mode=off')
  await app.button('Create schedule').tap()

  const rows = app.front.getByRole('checkbox')
  // Reading text does not wait for figures to load, so a digit is awaited first.
  await expect(rows.nth(1)).toContainText(/\d/)
  const many = async (at: number) => Number((await rows.nth(at).innerText()).match(/\d+/)![0])
  // With 5 units in the first of 4 rows, 4 units and 3 schedules are expected below.
  const [first, all] = [await many(0), await rows.count()]
  await app.front.getByRole('button', { name: 'Expand' }).first().tap()
  await app.dialog.getByRole('checkbox').first().tap()
  await app.dialog.getByRole('button', { name: 'OK' }).tap()
  await expect(rows.first()).toContainText(String(first - 1))
  await rows.last().tap()

  await app.button('Send').tap()
  await expect(app.dialog).toContainText(`Switch off ${first - 1} indoor units every day`)
  await expect(app.dialog.getByRole('listitem')).toHaveCount(all - 1)
  // A double click must not create the schedules twice, which the count in the list below would
  // reveal.
  await app.dialog.getByRole('button', { name: 'Send' }).dblclick()
  await app.dialog.getByRole('button', { name: 'View Details' }).tap()

  await expect(app.front.getByText(/^Smart switch-off/)).toHaveCount(all - 1)
  // Anchored at both ends, so that 4 does not also match 14.
  const devices = app.front.getByRole('definition').filter({ hasText: new RegExp(`^${first - 1}$`) })
  await expect(devices.first()).toBeVisible()
  await app.back()
  await expect(app.front).toContainText('Smart schedule has been enabled')
})
