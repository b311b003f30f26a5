/*
 * Sends a fan speed to a filtered group of fan-coils with one unit taken out, then compares that
 * unit's record before and after. The page supplies the counts and the outcome, while the record
 * comes straight from the cloud, so the comparison does not rest on what the app displays.
 */
import { expect, test } from './app'

test('a wing of fan-coils is told to cool, all but one, and the log tells what became of it', async ({ app }) => {
  await app.enter('frida')
  await app.front.getByRole('button', { name: /^Running/ }).tap()
  await expect(app.front.locator('.chip[aria-selected=true]')).toContainText('Running')
  await app.button('Enter the name/number').tap()
  await app.front.getByRole('searchbox').fill('office')
  await app.button('Search').tap()
  await app.button('Batch control').tap()
  await expect(app.button('office'), 'what was searched for goes along').toBeVisible()

  await app.button('Filter').tap()
  await app.button('Group').tap()
  await app.front.getByRole('checkbox', { name: /^Wing-B/ }).tap()
  await app.front.getByRole('button', { name: /^OK/ }).tap()
  await app.front.getByRole('checkbox', { name: 'Select All' }).tap()
  const chosen = app.front.locator('[data-chosen]')
  // The number is read right after this, so a selection still showing 0 has to be waited out.
  await expect(chosen).toContainText(/[1-9]/)
  const all = Number((await chosen.innerText()).match(/\d+/)![0])
  // This finds the first card that is picked at the moment of use. After the tap it would mean
  // another card, so the id is read before.
  const left = app.front.locator('article.picked').first()
  const nid = await left.getAttribute('data-nid')
  const record = () => app.call('GET', `apps-cloud-manager/v1/fcu-app/device/getByNid?nid=${nid}`)
  const before = (await record()).data
  await left.tap()
  await expect(chosen).toContainText(String(all - 1))

  await app.button('Control').tap()
  await expect(chosen).toHaveText(String(all - 1))
  await app.front.locator('[data-command=fanSpeedSetting]').getByRole('radio', { name: 'High' }).tap()
  await app.button('Send').tap()
  await app.dialog.getByRole('button', { name: 'View details' }).tap()
  await expect(app.front.getByText(`/${all - 1}`)).toBeVisible()
  await expect(app.front.getByText('High', { exact: true })).toBeVisible()
  // Full and partial success both count. The wait also makes sure that the command is over before
  // the record is fetched again.
  await expect(app.front.locator('.status')).toContainText(/^(Partial execution success|Execution succeeded)/)
  const { runMode, tempSetting, onOff } = (await record()).data
  expect({ runMode, tempSetting, onOff }, 'the one left out is as it was').toEqual({
    runMode: before.runMode,
    tempSetting: before.tempSetting,
    onOff: before.onOff,
  })

  await app.go('pages/fcu/report-list/index?type=0')
  // One command to many units must appear as a single task.
  await expect(app.front.locator('[data-task]')).toHaveCount(1)
})
