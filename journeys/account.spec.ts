/*
 * Drives the running app through three flows: closing an account, switching on the after-sale
 * helper, and questioning the assistant. Each signs in through the `app` fixture, moves by address
 * and checks what the screen shows. The first also reaches into the local cloud, reading the sent
 * code from `mailbox` and arranging a failure through `troubles`, which works because the cloud's
 * modules are imported here directly.
 */
import { troubles } from '../cloud/core/serve'
import { mailbox } from '../cloud/people'
import { expect, test } from './app'

test('an account is closed only with the code that was sent for it', async ({ app }) => {
  await app.enter('frida')
  await app.go('pages/user/destory/index')
  await app.button('Next step').tap()
  await app.dialog.getByRole('button', { name: 'Agree', exact: true }).tap()
  await app.button('Next step').tap()
  await app.dialog.getByRole('button', { name: 'Continue deactivation' }).tap()
  const code = app.front.locator('input')
  await expect(code).toBeVisible()
  const sent = mailbox.find(({ purpose }) => purpose === 'USER_LOGOFF')!.code
  // The wrong code has to differ from the sent one, which could by chance be 123456; in that case
  // 654321 is typed.
  await code.fill(sent === '123456' ? '654321' : '123456')
  await expect(app.toast).toBeVisible()
  // Set after the wrong code has had its toast, so that it is in place when the right one is
  // typed.
  troubles.set('logoff', { lose: true, times: 1 })
  await code.fill(sent)
  await expect(app.toast).toHaveText('Account deactivated')
  await expect(app.button('Login')).toBeVisible()
  // `enter` would wait for a page beyond the login; this sign-in is meant to be refused.
  await app.signIn('frida')
  await expect(app.toast).toContainText(/wrong/)
})

test('the after-sale helper stays off until the user says OK to it', async ({ app }) => {
  const helper = app.front.getByRole('switch')
  const sheet = app.page.getByRole('dialog')
  await app.enter('marta')
  await app.go('pages/user/afterSaleHelper/index')
  await helper.tap()
  await app.dialog.getByRole('button', { name: 'Switch off' }).tap()
  await expect(helper).not.toBeChecked()

  // Setting the address that is already open changes nothing, so another page comes between.
  await app.go('pages/user/index')
  await app.go('pages/user/afterSaleHelper/index')
  await expect(sheet).toContainText('Confirm contact information')
  await app.page.touchscreen.tap(200, 100) // beside the sheet
  await app.front.getByRole('button', { name: /^Edit contact/ }).tap()
  await sheet.locator('input').last().fill('13912345678')
  await sheet.getByRole('button', { name: 'OK' }).tap()
  await expect(app.front).toContainText('13912345678')
  // Saving the contact does not switch the helper on by itself; that takes the tap that follows.
  await expect(helper).not.toBeChecked()
  await helper.tap()
  await expect(helper).toBeChecked()
})

test('the assistant answers about the project, also to a second question', async ({ app }) => {
  await app.enter('marta')
  await app.go('pages/gpt-chat/index')
  for (const [question, answer] of [
    ['How many units are there?', /There are \d+ units/],
    ['How much power do they take?', /The units take [\d.]+ kW/],
  ] as const) {
    await app.front.getByPlaceholder('Your question').fill(question)
    await app.page.keyboard.press('Enter')
    await expect(app.front.getByRole('log')).toContainText(answer)
    await app.button('Stop').tap()
  }
})
