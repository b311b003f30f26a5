/*
 * Tests the app at the edge of the device: shortcuts opened by address, a browser that is too old,
 * and the packed app on a simulated phone. The phone records what the app asks of it, gives the
 * answers to permission questions and sends events of its own. The long journey runs on one phone
 * from start to end, so its records add up from step to step.
 */
import { AndroidPhone, BARS } from './androidPhone'
import { App, expect, test } from './app'

test('a shortcut of the home screen asks once, also for who must sign in first', async ({ app }) => {
  // The shortcut's id arrives before anybody is signed in and has to outlast the form.
  await app.page.goto(`${app.url}?quickControlId=1001000002`)
  await app.fillSignIn('marta')
  await expect(app.dialog).toContainText('Run this shortcut now?')
  await app.dialog.getByRole('button', { name: 'Cancel' }).tap()
  await expect(app.page.locator('.frame[data-page="pages/zef/index"]')).toBeVisible()
  await app.reload()
  // Waits for the loaded home; on a page still empty, the absence of the question would prove
  // nothing.
  await expect(app.button(/^Running \d/)).toBeVisible()
  await expect(app.dialog.getByText('Run this shortcut now?')).toHaveCount(0)
})

test('a browser that is too old says what to update', async ({ app }) => {
  // Runs before the page's own scripts, so it must come ahead of start for the app to miss the
  // method.
  await app.page.addInitScript(() => Reflect.deleteProperty(Array.prototype, 'toSorted'))
  await app.start()
  await expect(app.page.getByRole('heading', { name: 'This phone needs an update first' })).toBeVisible()
})

test('the packed app does on a phone what it does in a browser, with a cloud elsewhere', async ({ app: browser }) => {
  const { page } = browser
  const phone = new AndroidPhone(page, browser.url)
  await phone.switchOn('VG26A10007')
  // The fixture lends only its page and address; from here on the app is the one served by the
  // phone.
  const app = new App(page, phone.url)
  // Gives the options of every request of one kind since the phone was switched on. Counts
  // therefore grow: the settings are expected once for the microphone and twice after the
  // shortcut.
  const asked = (what: string) => phone.asked.filter((one) => one.what === what).map(({ options }) => options)
  const answer = (name: string) => app.dialog.getByRole('button', { name }).tap()
  await app.enter('marta')

  // the app follows the phone's dark mode, and so do the icons in the phone's bars
  await phone.tell('Phone.darkMode', { dark: true })
  await expect(page.locator(':root')).toHaveAttribute('data-theme', 'dark')
  // Two requests in all: one from the start in light colours, one from the change.
  expect(asked('SystemBars.setStyle').map(({ style }) => style)).toEqual(['LIGHT', 'DARK'])
  await phone.tell('Phone.darkMode', { dark: false })

  // a gateway is found by the code on it, once the user knows why the camera is wanted
  await app.go('pages/project-list/add-gateway?projectId=1001')
  await app.button('Scan the code').tap()
  await expect(app.dialog).toContainText('needs the camera')
  await answer('Continue')
  const gateway = app.front.getByRole('checkbox', { name: 'VG26A10007' })
  await gateway.tap()
  await expect(gateway).toBeChecked()

  // whoever refuses the microphone is led to the settings and can speak after all
  phone.says = 'denied'
  await app.go('pages/gpt-chat/index')
  await app.button('Speak').tap()
  await answer('Continue')
  await answer('Open settings')
  await expect.poll(() => asked('Phone.openSettings')).toHaveLength(1)
  // Stands for the switch in the settings; the page is not reloaded and must notice the new answer
  // by itself.
  phone.allowed.microphone = 'granted'
  // Puts the mouse on the button once it is at rest, since mouse.down presses wherever the pointer
  // is.
  await app.button('Hold to talk').hover()
  await page.mouse.down()
  await page.waitForTimeout(800)
  await page.mouse.up()
  await expect(app.front).toContainText('How many units are running?')
  await expect(app.front).toContainText('units in this project')

  // a shortcut goes to the home screen, and what the phone then opens leads to the question
  await app.go('pages/shortcuts-detail/index?mode=view&id=1001000002')
  await app.button('Management').tap()
  const toHome = page.getByRole('button', { name: 'Add to home screen' })
  // Measures from the button's upper edge to the foot of the screen: with a height of 800 and an
  // edge at 700 it is 100, which must exceed the bars and 40 pixels more.
  await expect
    .poll(async () => page.viewportSize()!.height - ((await toHome.boundingBox())?.y ?? 0), 'the lowest row is free')
    .toBeGreaterThan(BARS + 40)
  await toHome.tap()
  await expect(app.dialog.getByText('permission to create desktop shortcuts')).toBeVisible()
  await answer('Open settings')
  await expect.poll(() => asked('Phone.openSettings')).toHaveLength(2)
  await app.button('Management').tap()
  await toHome.tap()
  await expect.poll(() => asked('Phone.pin')).toHaveLength(1)
  const [{ address, picture } = {}] = asked('Phone.pin')
  // The picture may be given as a relative address, so it is resolved against the phone's before
  // it is fetched.
  expect((await page.request.get(new URL(String(picture), phone.url).href)).headers()['content-type']).toBe('image/png')
  await expect(app.dialog).toHaveCount(0)
  // Hands back the very address the app gave for the pin, so both halves of the shortcut are
  // tested together.
  await phone.tell('App.appUrlOpen', { url: address })
  await expect(app.dialog).toContainText('Run this shortcut now?')
  await answer('Run')
  await expect(app.toast).toContainText('Instruction issued')

  // whoever starts the app with it, and only for that, leaves it again with the answer
  await page.goto(`${phone.url}?quickControlId=1001000002`)
  await expect(app.dialog).toContainText('Control command: OFF')
  await answer('Run')
  await expect(app.dialog).toContainText('Instruction issued')
  await answer('Confirm')
  await expect.poll(() => asked('App.exitApp')).toHaveLength(1)
  // Two pages are opened in turn, so that the back key has one to return to.
  await app.go('pages/gpt-chat/index')
  await app.go('pages/shortcuts-detail/index?mode=view&id=1001000002')

  // the back key leads through the pages, and from the first one out of the app
  await phone.pressBack()
  await expect(app.page.locator('.frame[data-page="pages/gpt-chat/index"].front')).toBeVisible()
  // Clears what the app has stored, so that somebody else can sign in.
  await page.evaluate(() => localStorage.clear())
  await app.enter('lena')
  await app.go('pages/lift/service/index')
  await phone.pressBack()
  await expect(app.page.locator('.frame[data-page="pages/lift/index"].front')).toBeVisible()
  // The back key has been pressed twice so far and each time had a page to go to; only the next
  // press leaves the app.
  expect(asked('App.minimizeApp')).toEqual([])
  await phone.pressBack()
  await expect.poll(() => asked('App.minimizeApp')).toHaveLength(1)

  // a photo for a repair comes from the camera
  phone.says = 'granted'
  await app.fillLiftRepair()
  // Notes the capture attribute of a clicked file field, which the file chooser does not tell. It
  // has to listen before the field is opened.
  await page.evaluate(() =>
    document.addEventListener('click', ({ target }) => {
      if (target instanceof HTMLInputElement) Object.assign(window, { opens: target.getAttribute('capture') })
    }),
  )
  // Started before the taps and awaited after them, or the event could pass unheard.
  const chooser = page.waitForEvent('filechooser')
  await app.front.locator('label:has([type=file])').tap()
  await answer('Take a photo')
  // A screenshot serves as a real JPEG, which the decoding below needs.
  await (
    await chooser
  ).setFiles({ name: 'door.jpg', mimeType: 'image/jpeg', buffer: await page.screenshot({ type: 'jpeg' }) })
  expect(await page.evaluate('opens'), 'a field opens the camera only if it says so').toBe('environment')
  const photo = app.front.locator('.pictures img')
  await expect(photo).toBeVisible()
  expect(await photo.evaluate((img: HTMLImageElement) => img.decode().then(() => img.naturalWidth))).toBeGreaterThan(0)
  await app.button('Submit').tap()
  await answer('Close')
  phone.switchOff()
})
