import { test as base, type Page } from '@playwright/test'
import { startCloud } from '../cloud/main'

type Cloud = Awaited<ReturnType<typeof startCloud>>

/** Every worker has a cloud of its own, on free ports; each journey begins with a fresh building. */
export const test = base.extend<{ app: App }, { cloud: Cloud }>({
  cloud: [
    // eslint-disable-next-line no-empty-pattern -- the runner wants the pattern
    async ({}, use) => {
      const cloud = await startCloud({ port: 0, dist: process.env.JOURNEYS_DIST!, lang: 'en', controls: true, quiet: true })
      await use(cloud)
      await cloud.close()
    },
    { scope: 'worker' },
  ],
  app: async ({ page, cloud }, use) => {
    const errors: string[] = []
    page.on('pageerror', (error) => errors.push(error.message))
    await use(new App(page, cloud.url))
    base.expect(errors, 'errors in the page').toEqual([])
  },
})
export const expect = test.expect

/** What a person does with the app. */
export class App {
  constructor(
    readonly page: Page,
    readonly url: string,
  ) {}

  /** the page in front */
  get front() {
    return this.page.locator('.frame:not([inert])')
  }
  get toast() {
    return this.page.locator('[data-toast]')
  }
  start = () => this.page.goto(this.url)
  /** types an address into the running app */
  go = (address: string) => this.page.evaluate((hash) => void (location.hash = hash), `#/${address}`)
}
