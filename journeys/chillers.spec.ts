/*
 * Takes jule from the guide through one chiller's control page to the operation log. The state
 * read before switching decides every later expectation, so the journey works whether the chiller
 * runs or rests at the start.
 */
import { expect, test } from './app'

test('somebody sees the guide, finds a chiller, switches it after being asked, and reads so in the log', async ({
  app,
}) => {
  await app.enter('jule')
  await app.front.locator('.slides').evaluate((slides) => slides.scrollTo(slides.scrollWidth, 0))
  await app.button('I got it!').tap()

  await app.front.getByRole('button', { name: 'Chiller 1', exact: false }).first().tap()
  await expect(app.front.getByRole('heading', { level: 1 })).toHaveText('Chiller 1')
  await app.button('Control').tap()
  // may only switch it
  const power = app.button('Device on/off')
  const before = await power.getAttribute('aria-pressed')
  // For example, 'true' means that the dialog offers Switch off, the button ends at 'false', the
  // page behind says Off and the log says Switch off.
  const runs = before === 'true' // it rests at weekends
  // Reading the attribute above has waited for the controls, so a count of zero is not just a page
  // that is still empty.
  await expect(app.button('Alarm reset')).toHaveCount(0)

  await power.tap()
  await app.dialog.getByRole('button', { name: 'Cancel' }).tap()
  // Cancelling must leave the state alone before the same tap is confirmed.
  await expect(power).toHaveAttribute('aria-pressed', before!)
  await power.tap()
  await app.dialog.getByRole('button', { name: runs ? 'Switch off' : 'Switch on' }).tap()
  await expect(app.dialog).toContainText('The command was executed successfully')
  await app.dialog.getByRole('button', { name: 'OK' }).tap()
  await expect(power).toHaveAttribute('aria-pressed', String(!runs))

  await app.back()
  await expect(app.front.getByText(runs ? 'Off' : 'Running', { exact: true }).first()).toBeVisible()
  await app.back()
  await app.page.getByRole('button', { name: 'Me', exact: true }).tap()
  await app.button('Operation logs').tap()
  await app.front.locator('[data-task]').first().tap()
  await expect(app.front).toContainText(runs ? 'Switch off' : 'Switch on')
  await expect(app.front).toContainText('Chiller 1')
})
