/*
 * Has otto create a daily schedule that switches off two running heat pumps, then moves the clock
 * past midnight and asks the cloud what still runs. The two are renamed in between, so the
 * schedule has to hold on to the devices and not to their names. The pumps that were not chosen
 * serve as the comparison.
 */
import { expect, test } from './app'

test('a schedule switches off the heat pumps that were chosen, and no others', async ({ app, clock }) => {
  const { page, front } = app
  const sheet = page.locator('.sheet')
  const done = () => sheet.getByRole('button', { name: 'OK' }).tap()
  await app.enter('otto')
  // The project is known to the page only after entering, so this cannot come earlier.
  const projectId = await page.evaluate(() => JSON.parse(localStorage.getItem('project_info')!).id as string)
  // Asks the cloud for units of status '1' and keeps those under master control. The filter runs
  // after the limit, so the result comes from the first 40 rows.
  const running = async () => {
    const ask = { projectId, masterType: 'heatingUnit', status: '1', pageIndex: 1, pageSize: 40 }
    const { data } = await app.call('POST', 'apps-cloud-manager/v1/hp-app/device/pageMaster', ask)
    return data.filter(({ isMasterControl }: { isMasterControl: boolean }) => isMasterControl) as {
      name: string
      nid: string
    }[]
  }
  const [first, second, ...others] = (await running()).map(({ name }) => name)
  // Without a third running pump the last check would have nothing to compare with.
  expect(others.length).toBeGreaterThan(0)
  // away from the home page, where dialogs tell of new faults
  await app.go('pages/heatPump-schedule/index')
  // Playwright calls this when the dialog turns up before an action, so a fault reported midway
  // does not block the steps below.
  await page.addLocatorHandler(app.dialog.getByText('The equipment has a fault code'), () =>
    app.dialog.getByRole('button', { name: 'Close' }).tap(),
  )

  await app.button('New schedule').tap()
  await front.getByRole('textbox').fill('Night rest')
  await app.field('Schedule type').tap()
  await done()
  await app.field('Effective time').tap()
  await sheet.getByRole('radio', { name: /^Customize/ }).tap()
  await sheet.getByRole('radio', { name: /^End date/ }).tap()
  await sheet.getByRole('spinbutton').first().press('ArrowUp') // next year
  await done()
  await app.field('Repeat mode').tap()
  await sheet.getByRole('radio', { name: /^Every day/ }).tap()
  await done()
  await app.field('Unit type').tap()
  await sheet.getByRole('radio', { name: 'Heat pump' }).tap()
  await done()
  await app.field('Control Devices').tap()
  for (const name of [first!, second!]) {
    await front.locator('.search').tap()
    await front.getByRole('searchbox').fill(name)
    await app.button('Search').tap()
    // A tap before the list has settled could meet cards of the previous search.
    await app.listSettled()
    await front.locator('article').getByRole('button', { name, exact: true }).tap()
  }
  // The second search has taken the first pump off the list, yet it must remain chosen: two in
  // all, one of them out of sight.
  await expect(front.locator('[data-chosen]')).toHaveText('Selected 2 devices 1 out of sight')
  await app.button('OK').tap()

  await app.button('Add device commands').tap()
  await front.getByRole('button', { name: /^Device ON\/OFF/ }).tap()
  await sheet.getByRole('radio', { name: 'OFF', exact: true }).tap()
  await sheet.getByRole('spinbutton').first().press('Home') // 00:00
  await done()
  await app.button('Done').tap()
  await expect(front).toContainText('00:00')
  await app.button('OK').tap()
  await expect(front.locator('article').first()).toContainText('Night rest')
  // Accepts both "00:00 OFF" and "00:00 (GMT+01:00) OFF", as the zone may or may not be shown.
  await expect(front.locator('article').first()).toContainText(/00:00 (\(GMT\S+\) )?OFF/)

  // whatever they are called by then
  const list = await running()
  // The ids have to be looked up under the old names, before the renaming below.
  const deviceNameList = [first, second].map((was, i) => ({
    nid: list.find(({ name }) => name === was)!.nid,
    deviceName: `Lobby ${i}`,
  }))
  await app.call('POST', 'apps-cloud-manager/v1/hp-app/device/batchUpdateDeviceName', { projectId, deviceNameList })
  // Proves that the new names are in force. Otherwise their absence after midnight would say
  // nothing.
  expect((await running()).map(({ name }) => name)).toContain('Lobby 1')

  // This leads to 00:20 where the machines stand, twenty minutes after the command is due.
  await clock.untilNight()
  const now = (await running()).map(({ name }) => name)
  expect(now).not.toContain('Lobby 0')
  expect(now).not.toContain('Lobby 1')
  // Some of the others may have stopped for reasons of their own, so one still running is enough.
  expect(now.filter((name) => others.includes(name)).length, 'the others go on').toBeGreaterThan(0)
})
