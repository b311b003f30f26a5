/*
 * Takes piet through the guide, into the fault, history and info tabs of one compressor, and back
 * to the list after renaming it. The name found on the faulty card ties the steps together: it is
 * the heading expected first, and its replacement must show both on the page and in the list.
 */
import { expect, test } from './app'

test('somebody is shown around, looks into a faulty compressor, draws its pressure and gives it a name', async ({
  app,
}) => {
  await app.enter('piet')
  // Slides that are not in front are inert, so this finds the one that can be used.
  const slide = app.front.locator('.slide:not([inert])')
  // The position in widths of a slide: 0, 1 and 2 at rest, about 0.5 halfway through a swipe. The
  // check below tolerates less than 0.05 either way.
  const place = () => app.front.locator('.slides').evaluate((slides) => slides.scrollLeft / slides.clientWidth)
  for (const [i, text] of ['project name', 'details', 'red bubble'].entries()) {
    await expect.poll(place).toBeCloseTo(i, 1) // it has come to rest
    await expect(slide).toContainText(text)
    await slide.getByRole('button').tap()
  }

  const card = app.front.locator('article', { hasText: 'Fault' }).first()
  const name = (await card.getByRole('heading').innerText()).trim()
  await card.getByRole('button').first().tap()
  await expect(app.front.getByRole('heading', { level: 1 })).toHaveText(name)

  const tab = (text: string) => app.front.getByRole('tab', { name: text }).tap()
  await tab('Fault alarms')
  const faults = app.front.getByRole('button', { name: /Alarm time/ })
  // The list must have an active fault on top before it is opened.
  await expect(faults.first()).toContainText('Active')
  await faults.first().tap()
  await expect(app.front).toContainText('Troubleshooting suggestions')
  await app.back()

  await tab('History')
  await app.button('Select parameters').last().tap()
  await app.front.getByRole('tab', { name: 'Compressed air' }).tap()
  await app.front.getByRole('checkbox', { name: 'Discharge pressure' }).tap()
  await app.button('Done').tap()
  await expect(app.button(/^Discharge pressure.*MPa/)).toBeVisible()
  await expect(app.front.locator('canvas')).toBeVisible()

  await tab('Device info')
  await app.front.getByRole('button', { name: 'Device name' }).tap()
  await app.dialog.getByRole('textbox').fill('Paint shop')
  await app.dialog.getByRole('button', { name: 'OK' }).tap()
  await expect(app.front.getByRole('heading', { level: 1 })).toHaveText('Paint shop')
  await app.back()
  await expect(app.front.getByRole('heading', { name: 'Paint shop' })).toBeVisible()
})
