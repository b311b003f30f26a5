import { chromium, type CDPSession, type Page } from '@playwright/test'
import { PASSWORD } from '../cloud/seed'
import { findChromium } from './chromium.mjs'

/** A mid-range phone for measuring: 390 x 844, its processor slowed 4 times. */

const SLOWER = 4
export const FORM = '.frame input'
export const FIGURES = '.frame[data-page="pages/zef/index"] .fig'
export const FRONT = '.frame.front'

export const startBrowser = () =>
  chromium.launch({
    executablePath: findChromium(),
    args: ['--disable-quic', '--disable-component-update', '--disable-sync', '--disable-background-networking'],
  })
type Browser = Awaited<ReturnType<typeof startBrowser>>

export interface Phone {
  page: Page
  devtools: CDPSession
  /** sets how many times slower the processor is; 1 for all that is not measured */
  slow(times?: number): Promise<unknown>
  /** MB of scripts' memory, without what can be thrown away */
  heap(): Promise<number>
  close(): Promise<void>
}

export async function newPhone(browser: Browser): Promise<Phone> {
  const context = await browser.newContext({
    viewport: { width: 390, height: 844 },
    deviceScaleFactor: 2,
    isMobile: true,
    hasTouch: true,
    locale: 'en-US',
  })
  // the compiler names functions with a helper that the page does not have
  await context.addInitScript('window.__name = (fn) => fn')
  // watched from inside the page: Playwright's own waiting costs a slowed processor hundreds of milliseconds
  await context.addInitScript(
    (parts) => {
      const seen = (Object.assign(window, { seen: {} }) as unknown as { seen: Record<string, number> }).seen
      const look = () => {
        for (const part of parts) if (!seen[part] && document.querySelector(part)) seen[part] = performance.now()
        requestAnimationFrame(look)
      }
      requestAnimationFrame(look)
    },
    [FORM, FIGURES],
  )
  const page = await context.newPage()
  const devtools = await context.newCDPSession(page)
  const slow = (rate = SLOWER) => devtools.send('Emulation.setCPUThrottlingRate', { rate })
  await slow()
  await devtools.send('Network.enable')
  await devtools.send('Performance.enable')
  return {
    page,
    devtools,
    slow,
    async heap() {
      await devtools.send('HeapProfiler.collectGarbage')
      const { metrics } = await devtools.send('Performance.getMetrics')
      return (metrics.find(({ name }) => name === 'JSHeapUsedSize')?.value ?? 0) / 1e6
    },
    close: () => context.close(),
  }
}

/** milliseconds from the start of the page until a frame with this part was drawn */
export async function drawn(page: Page, part: string): Promise<number> {
  for (let tries = 0; tries < 100; tries++) {
    await page.waitForTimeout(300)
    const at = await page.evaluate((part) => (window as unknown as { seen: Record<string, number> }).seen[part], part)
    if (at) return at
  }
  throw new Error(`never drawn: ${part}`)
}

/** Fills the sign-in form and taps its button; gives when, on the clock of `drawn`. */
export async function signIn({ page, slow }: Phone, who: string): Promise<number> {
  await slow(1)
  await page.locator(FORM).first().fill(`${who}@velacor.example`)
  await page.locator(FORM).nth(1).fill(PASSWORD)
  await page.locator(`${FRONT} [role=checkbox], ${FRONT} input[type=checkbox]`).first().tap()
  await page.waitForTimeout(2500) // people take longer to type: the home has been loaded ahead by then
  await slow()
  return page.evaluate(() => {
    const at = performance.now()
    document.querySelector<HTMLElement>('.frame form .btn.wide')!.click()
    return at
  })
}

/** Signs in afresh, and waits for the first page. */
export async function enter(phone: Phone, url: string, who: string) {
  const { page, slow } = phone
  await slow(1)
  await page.goto(url)
  await page.evaluate(() => localStorage.clear())
  await page.goto('about:blank')
  await page.goto(url)
  await page.locator(FORM).first().waitFor()
  await signIn(phone, who)
  await slow(1)
  await page.locator('.frame:not([data-page*="login"], [data-page*="landing"])').first().waitFor()
  await page.waitForTimeout(1500)
  await slow()
}

/** ms from a tap until the page that it opens is painted; `tab` names one of the tab bar, else an address is opened */
export const changeTo = ({ page }: Phone, route: string, tab?: number): Promise<number> =>
  page.evaluate(
    async ([route, tab]) => {
      let start = performance.now()
      // counted from `popstate`: somebody who taps in the app does not wait for the browser to report an address
      addEventListener('popstate', () => (start = performance.now()), { capture: true, once: true })
      if (tab === undefined) location.hash = `#/${route}`
      else document.querySelectorAll<HTMLElement>('.tabbar .item')[tab]!.click()
      const there = () => document.querySelector('.frame.front')?.getAttribute('data-page') === route.split('?')[0]
      do await new Promise((done) => requestAnimationFrame(() => setTimeout(done)))
      while (!there() && performance.now() - start < 5000)
      return there() ? performance.now() - start : Infinity
    },
    [route, tab] as const,
  )

/** ms from the cloud's last answer to a tap until nothing on the page changes any more */
export const afterAnswer = ({ page }: Phone, selector: string): Promise<number> =>
  page.evaluate(async (selector) => {
    const front = document.querySelector('.frame.front')!
    const start = performance.now()
    let painted = start
    const watcher = new MutationObserver(() =>
      requestAnimationFrame(() => setTimeout(() => (painted = performance.now()))),
    )
    watcher.observe(front, { subtree: true, childList: true, characterData: true })
    const target = front.querySelector<HTMLElement>(selector)
    if (!target) throw new Error(`not on the page: ${selector}`)
    target.click()
    await new Promise((done) => setTimeout(done, 3000))
    watcher.disconnect()
    const answers = (performance.getEntriesByType('resource') as PerformanceResourceTiming[])
      .filter(({ name, startTime }) => startTime >= start && name.includes('/api/'))
      .map(({ responseEnd }) => responseEnd)
    if (!answers.length) throw new Error(`asks the cloud nothing: ${selector}`)
    return painted - Math.max(...answers)
  }, selector)

const sorted = (values: readonly number[]) => [...values].sort((a, b) => a - b)
export const median = (values: readonly number[]) => sorted(values)[values.length >> 1]!
export const percentile95 = (values: readonly number[]) => sorted(values)[Math.ceil(values.length * 0.95) - 1]!
