/*
 * Walks through signing in, losing a session, changing accounts, guest use and a new agreement,
 * and judges each by the page in front and by what stays in localStorage. The session lives there
 * too, so tests end one by clearing or overwriting it. The last two tests also reach into the
 * cloud's own records: one compares buildings, the other withdraws a consent.
 */
import { buildingOf, knownBuildings } from '../cloud/building/units'
import { people } from '../cloud/people'
import { sites } from '../cloud/projects'
import { expect, test } from './app'

test('each account lands where it belongs', async ({ app }) => {
  for (const [who, page] of [
    ['marta', 'pages/zef/index'],
    ['theo', 'pages/water/select-type/index'],
    ['pavel', 'pages/zef/index'],
    ['rosa', 'pages/guide/water/step1'],
    ['emil', 'pages/zef/index'],
    ['chenyu', 'pages/zef/index'],
    ['lena', 'pages/lift/index'],
    ['frida', 'pages/fcu/home/index'],
    ['otto', 'pages/heatPump/index'],
  ] as const) {
    await app.signIn(who)
    await expect(app.page.locator(`.frame[data-page="${page}"]`), who).toBeVisible()
    // All accounts share one page, so the stored session has to go before the next one signs in.
    await app.page.evaluate(() => localStorage.clear())
  }
})

test('a wrong password says so and loses nothing; a lost session leads back once', async ({ app }) => {
  await app.signIn('marta', 'wrong')
  await expect(app.toast).toHaveText('The account or the password is wrong.')
  await expect(app.front.locator('input').first()).toHaveValue('marta@velacor.example')
  await app.front.locator('input').nth(1).fill('Velacor#2026')
  await app.button('Login').tap()
  await expect(app.page.locator('.frame[data-page="pages/zef/index"]')).toBeVisible()

  // The inner quotes keep the stored value valid JSON, so this is a session that exists but no
  // longer holds. The page asked for may never come, hence the swallowed rejection; the single
  // frame below proves that sign-in was not stacked on top.
  await app.page.evaluate(() => localStorage.setItem('Sso-Session', '"over"'))
  await app.go('pages/zef-device/index').catch(() => undefined)
  await expect(app.page.locator('.frame')).toHaveCount(1)
  await expect(app.front.locator('input').first()).toBeVisible()
})

test('the next person on the same phone starts with nothing of the last one', async ({ app }) => {
  await app.enter('pavel')
  await app.page.evaluate(() => localStorage.setItem('Sso-Session', '"over"'))
  await app.reload()
  await expect(app.button('Login')).toBeVisible()
  await app.enter('theo') // has no project yet
  await expect(app.front).toContainText('Welcome to Velacor')
  const left = await app.page.evaluate(() => [
    localStorage.getItem('project_info'),
    localStorage.getItem('device_type'),
  ])
  // The test removes nothing itself after the session ends, so only the app can have cleared what
  // belonged to pavel.
  expect(left).toEqual([null, null])
  await app.front.getByRole('button', { name: /^VRF/ }).tap()
  await expect(app.front).toContainText('Harbour Tower')
})

test('who looks around without an account switches nobody else’s machines', async ({ app }) => {
  await app.start()
  await app.button('Virtual experience').tap()
  await app.dialog.getByRole('button', { name: 'Agree', exact: true }).tap() // nobody has ticked the box
  await app.front.getByRole('button', { name: /^VRF/ }).tap()
  await expect(app.front).toContainText('Demo office building')
  buildingOf(sites.get('1001')!) // creates a customer's building, which has the same shortcut
  const running = () =>
    [...knownBuildings()].map(
      ({ units }) => [...units.values()].filter(({ settings }) => settings.onOff === '1').length,
    )
  const before = running()
  // Compares by position, so every building has to exist before `before` is taken: a later one
  // would meet undefined and count as changed. With [12, 380] before and [0, 380] now, only the
  // first name is returned.
  const changed = () => [...knownBuildings()].flatMap(({ site }, i) => (running()[i] === before[i] ? [] : site.name))
  await app.front.getByRole('button', { name: 'All devices off' }).tap()
  await app.dialog.getByRole('button', { name: 'Run' }).tap()
  await expect.poll(changed).toEqual(['Demo office building'])

  await app.go('pages/user/setting/index')
  await expect(app.front).toContainText('Language')
  await expect(app.front).not.toContainText('Account and Security')
})

test('the newest agreement is asked for, and declining signs out', async ({ app }) => {
  await app.enter('clara') // the tick on the sign-in page accepts today's version
  people.get('u10')!.agreed.clear() // tomorrow there is another
  await app.reload()
  await expect(app.dialog).toContainText('Privacy Agreement')
  await app.dialog.getByRole('button', { name: 'Not now' }).tap()
  await expect(app.button('Login')).toBeVisible()
  const left = await app.page.evaluate(() => Object.keys(localStorage).sort())
  // These four keys may stay after signing out, but need not be there; any other key fails the
  // test and is named.
  expect(left.filter((key) => !['LANG', 'stelvane-dicts', 'theme', 'currentServiceCenter'].includes(key))).toEqual([])
})
