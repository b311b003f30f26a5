import { asked } from '../cloud/asked'
import type { Page } from '@playwright/test'
import { expect, test, type App } from './app'

/** The paths that the app requests until it is `ready`, without the page itself. */
async function requestsOf(app: App, page: Page, ready: () => Promise<unknown>): Promise<string[]> {
  const asked = new Set<string>()
  const note = (request: { url(): string }) => asked.add(new URL(request.url()).pathname)
  page.on('request', note)
  await page.goto(app.url)
  await ready()
  page.off('request', note)
  return [...asked].filter((path) => path !== '/' && !path.startsWith('/v2/')) // usage events may get lost
}

/** starts the app once for each of the addresses, whose first request fails */
async function startWithout(
  app: App,
  page: Page,
  paths: readonly string[],
  ready: (path: string) => Promise<unknown>,
  before = async () => {},
) {
  for (const path of paths) {
    let failed = false
    await page.route(
      (url) => url.pathname === path,
      (route) => {
        if (failed) return route.fallback()
        failed = true
        return route.abort()
      },
    )
    await before()
    await page.goto('about:blank')
    await page.goto(app.url)
    await ready(path)
    await expect.poll(() => failed, path).toBe(true) // some requests come only once the app is idle
    await page.unrouteAll()
  }
}

test('the sign-in page comes, whichever of its first requests fails', async ({ app, page }) => {
  const form = async (path = 'nothing') => {
    await expect(app.button('Login'), path).toBeVisible()
    // with its look: the button is as wide as the form
    await expect(async () =>
      expect((await app.button('Login').boundingBox())!.width, path).toBeGreaterThan(300),
    ).toPass()
  }
  const paths = await requestsOf(app, page, form)
  expect(paths.filter((path) => path.startsWith('/assets/')).length).toBeGreaterThan(2)
  await startWithout(app, page, paths, form, () => page.evaluate(() => localStorage.clear()))
})

test('the home comes with its figures, whichever of the first requests fails', async ({ app, page }) => {
  test.slow()
  await app.enter('marta')
  const figures = async (path = 'nothing') => {
    const running = app.button(/^Running \d/)
    const retry = app.button('Retry').first()
    await expect(running.or(retry).first(), path).toBeVisible()
    if (await retry.isVisible()) {
      await retry.tap()
    }
    await expect(running, path).toBeVisible()
    await expect(retry, path).toBeHidden()
  }
  const paths = await requestsOf(app, page, figures)
  // dictionaries are asked for once a day
  await startWithout(app, page, paths, figures, () => page.evaluate(() => localStorage.removeItem('stelvane-dicts')))
})

test('whoever has the app open stays in their building, until they have read that they work elsewhere', async ({
  app,
}) => {
  const name = app.front.locator('.project')
  await app.enter('marta')
  await expect(name).toContainText('Harbour Tower')
  // the same person on another phone
  await asked('saveLastProject', { projectId: '1002', mode: '129' }, 'marta')
  await app.reload()
  await expect(app.toast).toContainText('“Kontorhaus 7” was chosen elsewhere')
  await expect(name).toContainText('Harbour Tower')

  await asked('changeTenant', { tenantId: 't2' }, 'marta')
  await expect(app.dialog).toContainText('You are now working for')
  await expect(name).toContainText('Harbour Tower')
  await app.reload() // it comes again: nobody has read it
  await app.dialog.getByRole('button', { name: 'Switch project' }).tap()
  await expect(name).toContainText('Branch')
})
