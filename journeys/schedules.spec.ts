/*
 * Makes, runs, copies and deletes schedules through the pages. The first test reads the units'
 * power from the cloud before and after the night, so the effect is proved and not just the
 * display. The second keeps a copy waiting while the schedule that blocks it is removed.
 */
import { expect, test, type App } from './app'

/** The menu closes by itself after some seconds, which a busy machine may need for the next tap. */
async function manage({ button, front }: App, what: string) {
  const entry = front.getByRole('menuitem', { name: what })
  // Both steps are repeated together: a menu that closed in between is opened again, while one
  // still open is left alone, as another tap could close it. The short timeout of the tap hands
  // over to the next try.
  await expect(async () => {
    if (!(await entry.isVisible())) await button('Management').tap()
    await entry.tap({ timeout: 3000 })
  }).toPass()
}

test('a schedule switches off one floor at night and leaves the others alone, then goes again', async ({
  app,
  clock,
}) => {
  const { page, front } = app
  // Only one sheet is open at a time, so this locator and done serve them all.
  const sheet = page.locator('.sheet')
  const done = () => sheet.getByRole('button', { name: 'OK' }).tap()
  await app.enter('marta')
  await app.go('pages/zef-schedule/index')
  await app.button('New schedule').tap()
  await app.button('Next step').tap()
  // The empty form is refused with an alert each for the name, the dates and the repetition, which
  // are filled in next.
  await expect(front.getByRole('alert')).toHaveCount(3)

  await front.getByRole('textbox').fill('First floor, nights')
  await app.field('Select date').tap()
  await sheet.getByRole('radio', { name: /^End date/ }).tap()
  await sheet.getByRole('spinbutton').first().press('ArrowUp') // next year
  await done()
  await app.field('Repeat').tap()
  const ok = sheet.getByRole('button', { name: 'OK' })
  await ok.tap({ trial: true }) // once the sheet has come to rest
  // The place is taken at rest and compared after each choice, as options of different length
  // could otherwise shift the button.
  const place = await ok.boundingBox()
  for (const name of [/^Statutory working days/, 'User-defined', 'Every day']) {
    await sheet.getByRole('radio', { name }).tap()
    expect(await ok.boundingBox(), 'nothing else comes under the thumb').toEqual(place)
  }
  await done()
  await app.button('Next step').tap()

  await front.getByRole('button', { name: /^Tower A/ }).tap()
  // Exact, because "Floor 1" would also match a name such as "Floor 10".
  await front.getByRole('checkbox', { name: 'Floor 1', exact: true }).tap()
  await app.button('Next step').tap()
  await app.button('Add device commands').tap()
  await front.getByRole('button', { name: /^Device ON\/OFF/ }).tap()
  await sheet.getByRole('radio', { name: 'OFF' }).tap()
  await sheet.getByRole('spinbutton').first().press('Home') // 00:00
  await done()
  await app.button('Save the command').tap()
  await expect(front).toContainText('00:00')
  await app.button('Done').tap()
  await app.dialog.getByRole('button', { name: 'View Details' }).tap()
  await expect(front).toContainText('Selected devices 20')

  // Reads one unit of the first floor and four from elsewhere; Promise.all keeps them in the order
  // of the list.
  const power = () =>
    Promise.all(
      ['n1001-2', 'n1001-22', 'n1001-23', 'n1001-24', 'n1001-25'].map(async (nid) => {
        const { data } = await app.call('GET', `apps-cloud-manager/v1/zef-app/device/getByNid?nid=${nid}`)
        return data.onOff.value
      }),
    )
  const [first, ...upstairs] = await power()
  // The first unit must be on, or switching it off would show nothing; one of the others must be
  // on too, or leaving them alone would show nothing.
  expect([first, upstairs.includes('1')]).toEqual(['1', true])
  await clock.untilNight()
  // The others are compared with their own values from before, whether on or off.
  expect(await power()).toEqual(['0', ...upstairs])

  await manage(app, 'Delete')
  await app.dialog.getByRole('button', { name: 'Delete' }).tap()
  await expect(app.toast).toHaveText('Schedule deleted')
  await front.getByRole('tab', { name: 'Month' }).tap() // nothing may be scheduled today
  await expect(front).toContainText('Working hours')
  // Comes after the other schedule is visible, since an empty list would lack the name as well.
  await expect(front).not.toContainText('First floor, nights')
})

test('a copy that collides waits while the schedule in its way is looked at and deleted', async ({ app }) => {
  const { front } = app
  await app.enter('marta')
  await app.go('pages/zef-schedule/index')
  await front.getByRole('tab', { name: 'Month' }).tap() // nothing may be scheduled today
  await app.button('Working hours').tap()
  await manage(app, 'Copy')
  await front.getByRole('textbox').fill('Office hours')
  await app.button('Next step').tap()
  // The copy brings along its 40 units, so nothing is chosen here.
  await expect(front.locator('[data-chosen]')).toHaveText('40')
  await app.button('Next step').tap()
  await app.button('Done').tap()
  // The copy is not saved yet: the dialog names the schedule in its way.
  await expect(app.dialog).toContainText('Working hours')
  await app.dialog.getByRole('button', { name: 'View Details' }).first().tap()
  await manage(app, 'Delete')
  await app.dialog.getByRole('button', { name: 'Delete' }).tap()
  // Deleting leads back to the waiting copy, which is sent again without filling anything in.
  await app.button('Done').tap()
  await expect(app.dialog).toContainText('Office hours')
})
