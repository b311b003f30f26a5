import { test as base, type Page, type TestInfo } from '@playwright/test'
import { settle } from '../cloud/building/commands'
import { chance } from '../cloud/core/clock'
import { answer, findRoute } from '../cloud/core/serve'
import { startCloud } from '../cloud/main'
import { findPerson, findSession } from '../cloud/people'
import { seed } from '../cloud/seed'
import { FORMS, plainly, refused, speak } from '../cloud/strict'
import { beginningOf, Clock } from './clock'
import { tapLikePeople } from './finger'

type Cloud = Awaited<ReturnType<typeof startCloud>>
type Market = 'en' | 'cn'

/**
 * Every worker has a cloud of its own, on free ports; each journey begins with a fresh building. It uses the overseas
 * build, unless its file says `test.use({ market: 'cn' })`.
 */
export const test = base.extend<{ begins: string; clock: Clock; app: App }, { market: Market; cloud: Cloud }>({
  market: ['en', { option: true, scope: 'worker' }],
  locale: ({ market }, use) => use(market === 'cn' ? 'zh-CN' : 'en-US'),
  cloud: [
    async ({ market }, use) => {
      const cloud = await startCloud({ dist: `${process.env.JOURNEYS_DIST}/${market}`, lang: market, controls: true })
      await use(cloud)
      await cloud.close()
    },
    { scope: 'worker' },
  ],
  // eslint-disable-next-line no-empty-pattern -- the runner wants the pattern
  begins: async ({}, use, journey) => use(beginningOf(journey)[0]),
  // eslint-disable-next-line no-empty-pattern
  timezoneId: async ({}, use, journey) => use(beginningOf(journey)[1]),
  clock: [
    async ({ context, begins }, use) => {
      const clock = new Clock(context)
      await clock.set(Date.parse(begins))
      await use(clock)
    },
    { auto: true },
  ],
  app: async ({ page, cloud, market }, use, journey) => {
    seed(market)
    speak(formOf(journey))
    const errors: string[] = []
    await tapLikePeople(page)
    page.on('pageerror', (error) => errors.push(error.message))
    await use(new App(page, cloud.url, market))
    base.expect(errors, 'errors in the page').toEqual([])
    base.expect(refused, 'what the cloud does not know').toEqual([])
  },
})
export const expect = test.expect

/** Each journey meets the cloud in one of its forms, by its title; `FORM=nulls` takes all of them through one. */
function formOf({ title, repeatEachIndex }: TestInfo) {
  const all = Object.values(FORMS)
  return (
    FORMS[process.env.FORM ?? ''] ??
    all[(Math.floor(chance(title, 'form') * all.length) + repeatEachIndex) % all.length]!
  )
}

/** What a person does with the app. */
export class App {
  constructor(
    readonly page: Page,
    readonly url: string,
    private readonly market: Market = 'en',
  ) {}

  /** the page in front */
  get front() {
    return this.page.locator('.frame.front')
  }
  get toast() {
    return this.page.locator('[data-toast]:not(.fade-leave-active)')
  }
  get dialog() {
    return this.page.locator('[role=dialog]')
  }
  button = (name: string | RegExp) => this.front.getByRole('button', { name, exact: true })

  /** a field whose value is chosen elsewhere: it is called by its label and that value */
  field = (label: string) => this.front.getByRole('button', { name: new RegExp(`^${label}:`) })

  async start() {
    await this.settled()
    await this.page.goto(this.url)
  }

  /** The history follows what is opened and closed with a delay. Nobody is quicker than that, but journeys are. */
  settled = () => this.page.waitForFunction(() => !document.querySelector('[data-history-lags]'))

  async reload() {
    await this.settled()
    await this.page.reload()
  }

  /** the phone's back key */
  async back() {
    await this.settled()
    await this.page.goBack()
  }

  async signIn(who: string, password?: string) {
    await this.start()
    await this.fillSignIn(who, password)
  }

  /** on the sign-in page */
  async fillSignIn(who: string, password = 'Velacor#2026') {
    const address = `${who}@velacor.example`
    await this.front
      .locator('input')
      .first()
      .fill(this.market === 'cn' ? findPerson(address)!.phone : address)
    await this.front.locator('input').nth(1).fill(password)
    await this.front.getByRole('checkbox').tap()
    await this.button(this.market === 'cn' ? '登录' : 'Login').tap()
  }

  /** signs in and waits for the first page */
  async enter(who: string) {
    await this.signIn(who)
    await expect(this.page.locator('.frame:not([data-page*="login"], [data-page*="landing"])')).toBeVisible()
    await expect(this.page.locator('.frame')).toHaveCount(1)
  }

  /** fills in the order for the repair of a lift, without sending it */
  async fillLiftRepair() {
    await this.go('pages/repair/lift?liftName=Lobby%20lift%201')
    const inputs = this.front.locator('input')
    await inputs.nth(1).fill('Lena')
    await inputs.nth(2).fill('+4940123456')
    await inputs.nth(3).fill('Harbour Street 1')
    const pick = async (field: string, ...values: string[]) => {
      await this.field(field).tap()
      for (const name of values) await this.dialog.getByRole('radio', { name }).tap()
      await this.dialog.getByRole('button', { name: 'OK' }).tap()
      await expect(this.dialog).toHaveCount(0) // the next "OK" is that of the next sheet
    }
    await pick('Area', 'Germany', 'Berlin')
    await pick('Fault type', 'Door keeps reopening')
    await pick('Site service time')
  }

  /** types an address into the running app */
  async go(address: string) {
    // in one step, so that nothing comes between
    await this.page.waitForFunction((hash) => {
      if (document.querySelector('[data-history-lags]')) return false
      location.hash = hash
      return true
    }, `#/${address}`)
    await expect(this.page.locator(`.frame[data-page="${address.split('?')[0]}"].front`)).toBeVisible()
  }

  /** after another filter: the old rows take no taps, nor do the new ones while they move to the top */
  async listSettled() {
    await expect(this.front.locator('.stale')).toHaveCount(0)
    await expect(this.front.locator('.cards > div')).not.toHaveCSS('pointer-events', 'none')
  }

  /**
   * Asks the cloud as the person who is signed in. It goes past the network, so that nothing which the app asks at the
   * same time is answered plainly, too.
   */
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- a journey reads many records
  async call(method: string, address: string, body?: object): Promise<any> {
    const token = await this.page.evaluate(() => JSON.parse(localStorage.getItem('Sso-Session') ?? '""') as string)
    const [session, person] = findSession(token, 'main')!
    const { pathname, searchParams } = new URL(address, this.url)
    const ask = { ...Object.fromEntries(searchParams), ...body }
    settle()
    const told = await plainly(() =>
      answer(findRoute(method, pathname)!, ask, { centre: 'main', language: 'en', session, person }),
    )
    return JSON.parse(JSON.stringify(told))
  }
}
