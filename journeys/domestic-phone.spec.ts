/*
 * Runs the domestic app on a simulated Android phone and checks what it asks of the phone: opening
 * a document, hiding the system bars, installing an update, sharing and calling. The phone keeps
 * the requests in `asked`, and `answered` holds replies that the journey sets itself.
 */
import { AndroidPhone } from './androidPhone'
import { App, expect, test } from './app'

test.use({ market: 'cn' })

test('the packed domestic app calls, shares, shows documents and brings its own update', async ({ app: browser }) => {
  const { page } = browser
  const phone = new AndroidPhone(page, browser.url, 'cn')
  await phone.switchOn('VG26A10007')
  // The page is the one from the fixture, but from here on it is driven at the phone's address.
  const app = new App(page, phone.url, 'cn')
  // Reads the record afresh at each call, which is why the checks poll it. The order of the
  // requests is kept.
  const asked = (what: string) => phone.asked.filter((one) => one.what === what).map(({ options }) => options)
  page.setDefaultTimeout(20_000)
  await app.enter('marta')

  await app.go('pages/policy-document/index')
  await app.button('浙江省电力需求响应实施细则').tap()
  await expect.poll(() => asked('Files.open')).toHaveLength(1)
  expect(asked('Files.open')[0]!.name).toMatch(/\.pdf$/)

  await app.go('pages/energyVIsual/fullIndex')
  await expect.poll(() => asked('SystemBars.hide')).toEqual([{ bar: 'StatusBar' }])
  await phone.pressBack()
  // The bars may be shown more than once, while hiding them is expected exactly once.
  await expect.poll(() => asked('SystemBars.show').length).toBeGreaterThan(0)

  // a build that everybody must have stays in front until it is installed
  phone.answered['use/getLatest'] = {
    success: true,
    data: { internalVersion: '999', externalVersion: '2.0', upgrade: '1', fileUrl: 'https://files.example/2.apk' },
  }
  await app.go('pages/user/index')
  await app.dialog.getByRole('button', { name: '立即更新' }).tap()
  await expect(app.dialog.getByRole('progressbar')).toBeVisible()
  await expect.poll(() => asked('Files.install')).toHaveLength(1)
  // Asking for the installation must not close the dialog: the button is there again afterwards.
  await expect(app.dialog.getByRole('button', { name: '立即更新' })).toBeVisible()

  // a report goes to the chat, and the hotline is called once the user has allowed calls
  delete phone.answered['use/getLatest']
  // Clears what marta's session left in storage before hanna enters. The prepared update answer is
  // removed first, or its dialog could stand in her way.
  await page.evaluate(() => localStorage.clear())
  await app.enter('hanna')
  await app.go('pages/water/healthReport/index')
  await app.front.getByRole('button', { name: /^1号冷水机组/ }).tap()
  await app.button('分享').tap()
  await app.dialog.getByRole('button', { name: '微信' }).tap()
  await expect.poll(() => asked('Phone.share')).toHaveLength(1)
  // Three lines are expected: a title, a period such as "2026-… ~ …", and an address.
  expect(asked('Phone.share')[0]!.text).toMatch(/^.+\n\d{4}-.+ ~ .+\nhttp/)

  await app.go('pages/auth/apply-wait')
  await app.front.getByRole('button', { name: /^\d+-/ }).tap()
  await app.dialog.getByRole('button', { name: '继续' }).tap()
  await expect.poll(() => asked('Phone.call')).toEqual([{ number: '4000000000' }])
  phone.switchOff()
})
