/*
 * Plays two people in one browser: a manager adds a colleague for one tower, then the colleague
 * signs up, signs in and sees only that tower's devices. The test shares memory with the cloud,
 * which lets it cause a failure and read the mailed code.
 */
import { troubles } from '../cloud/core/serve'
import { mailbox } from '../cloud/people'
import { expect, test } from './app'

test('a new colleague is given one tower, chooses a password and sees exactly that', async ({ app }) => {
  const { page, front, button } = app
  await app.enter('marta')
  await app.go('pages/permission/index')
  await button('Add person').tap()
  await front.getByPlaceholder('Please enter a name').fill('Kim Night')
  await front.getByPlaceholder('Please enter the email address').fill('kim@velacor.example')
  await front.getByText('Please select a role').tap()
  await app.dialog.getByText('Floor colleague').tap()
  await app.dialog.getByRole('button', { name: 'OK' }).tap()
  await button('Next step').tap()
  await front.getByRole('checkbox', { name: 'Tower C' }).tap()
  // Set just before the tap, so that it strikes this one request; the dialog must appear all the
  // same.
  troubles.set('postManageStaffAdd', { lose: true, times: 1 }) // a second account would be refused
  await button('Done').tap()
  await expect(app.dialog).toContainText('signs up with kim@velacor.example')
  await app.dialog.getByRole('button', { name: 'OK' }).tap()
  await expect(front.getByText('Kim Night')).toBeVisible()

  await app.go('pages/user/setting/index')
  // The manager has to leave first, as the rest happens in the same page.
  await button('Logout').tap()
  await app.dialog.getByRole('button', { name: 'Logout' }).tap()
  await button('Sign up').tap()
  await front.getByPlaceholder('Please enter the email address').fill('kim@velacor.example')
  await front.getByRole('checkbox').tap()
  await button('Send code').tap()
  await expect(front.getByText('Enter verification code')).toBeVisible()
  // The keys go to whatever has the focus, so the code field must hold it already. The wait above
  // makes sure that the mail has been sent.
  await page.keyboard.type(mailbox.find(({ to }) => to === 'kim@velacor.example')!.code)
  await front.locator('input').nth(1).fill('Velacor#2027')
  await front.locator('input').first().fill('Velacor#2027')
  await front.getByRole('button', { name: 'Sign up' }).last().tap()

  await expect(button('Login')).toBeVisible() // the form before has fields too: wait for this one
  await front.locator('input').first().fill('kim@velacor.example')
  await front.locator('input').nth(1).fill('Velacor#2027')
  await front.getByRole('checkbox').tap()
  await button('Login').tap()
  await expect(front.getByText('Harbour Tower, Nordhafen')).toBeVisible()
  await app.go('pages/zef-device/index')
  // The word boundary keeps a number such as 112 from passing for 12.
  await expect(front.getByRole('tab', { name: /^All/ })).toHaveText(/\b12$/)
  await app.go('pages/user/index')
  await expect(front.getByText('Account permissions')).toHaveCount(0)
})
